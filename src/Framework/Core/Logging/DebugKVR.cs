using PlatformLog = Duskline.Engine.Log;

namespace Duskline.Framework;

/// <summary>The log of all packages. Every message names its category, which can be switched off.</summary>
public static class DebugKVR
{
    const string General = "General";

    // Load hooks log before any asset is there, and a game without a logger asset must still run.
    static KVR_LoggerConfig spare = new();

    [OnReset]
    static void Forget() => spare = new();

    public static KVR_LoggerConfig config => KVR_LoggerConfig.Instance ?? spare;

    public static void Log(string message, string category = General, EngineObject? context = null) =>
        Write(LogType.Log, LogLevel.Info, message, category, context);

    public static void LogWarning(string message, string category = General, EngineObject? context = null) =>
        Write(LogType.Warning, LogLevel.Warning, message, category, context);

    public static void LogError(string message, string category = General, EngineObject? context = null) =>
        Write(LogType.Error, LogLevel.Error, message, category, context);

    public static void LogException(
        Exception exception,
        string category = General,
        EngineObject? context = null
    )
    {
        if (Passes(LogType.Exception, category))
            PlatformLog.Exception(exception, context);
    }

    static void Write(LogType type, LogLevel level, string message, string category, EngineObject? context)
    {
        if (Passes(type, category))
            PlatformLog.Write(level, Format(message, category), context, category);
    }

    internal static bool Passes(LogType type, string category)
    {
        var settings = config;
        return (App.IsDevelopment || !settings.DisableLogsInRelease)
            && settings.GlobalDebugEnabled
            && settings.GetCategory(category).ShouldLog(type);
    }

    static string Format(string message, string category)
    {
        var settings = config;
        if (settings.ShowTimestamp)
            message = FormattableString.Invariant($"[{World.Clock.GetLocalNow():HH:mm:ss.fff}] {message}");
        if (settings.ShowCategory)
            message = $"[{category}] {message}";
        if (settings.ColorizeOutput && App.InTool)
            message = $"<color=#{settings.GetCategory(category).Color.ToHex()}>{message}</color>";
        return message;
    }
}
