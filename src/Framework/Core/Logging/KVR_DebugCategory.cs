namespace Duskline.Framework;

/// <summary>Kinds of log messages, in the order by which a category's minimum level is judged.</summary>
public enum LogType
{
    Error,
    Assert,
    Warning,
    Log,
    Exception,
}

/// <summary>One subject of the log that can be switched off or thinned out.</summary>
public sealed class KVR_DebugCategory
{
    public string Name = "";
    public bool Enabled = true;
    public LogType MinLogLevel = LogType.Error;
    public Color Color = new(1, 1, 1, 1);

    public void SetEnabled(bool isEnabled) => Enabled = isEnabled;

    public void SetMinLogLevel(LogType logLevel) => MinLogLevel = logLevel;

    /// <summary>
    /// A higher minimum level drops errors first: it follows the order of the kinds, not their weight.
    /// </summary>
    public bool ShouldLog(LogType logType) =>
        Enabled
        && (
            logType == LogType.Exception
            || logType is >= LogType.Error and <= LogType.Log && MinLogLevel <= logType
        );
}
