namespace Duskline.Engine;

/// <summary>Key stores that are reached through a command of the system.</summary>
abstract class ToolKeys : IKeyStore
{
    /// <summary>Long enough for the player to unlock the store.</summary>
    static readonly TimeSpan patience = TimeSpan.FromSeconds(60);

    protected const string Service = "Duskline";

    public abstract KeyAnswer Read(string name);
    public abstract bool Write(string name, string text);
    public abstract bool Delete(string name);

    public bool Rename(string name, string newName)
    {
        var answer = Read(name);
        return answer.State == KeyState.Absent
            || answer.Text is { } text && Write(newName, text) && Delete(name);
    }

    protected static (int Exit, string Output, string Complaint) Run(
        string tool,
        string input,
        params string[] arguments
    ) => SystemTool.Run(tool, patience, input, arguments);
}

/// <summary>The desktop's keyring.</summary>
sealed class LinuxKeys : ToolKeys
{
    const string Tool = "secret-tool";

    public override KeyAnswer Read(string name)
    {
        var (exit, output, complaint) = Run(Tool, "", "lookup", "service", Service, "name", name);
        return exit == 0 ? new(KeyState.Found, output)
            : exit == 1 && complaint == "" && !IsListed(name) ? new(KeyState.Absent)
            : new(KeyState.Unavailable);
    }

    /// <summary>
    /// Also true while the keyring is locked. Without asking here, a player who waves its question for the password
    /// away would pass for one who has no key yet: the tool answers the same.
    /// </summary>
    static bool IsListed(string name)
    {
        var (exit, output, complaint) = Run(Tool, "", "search", "service", Service, "name", name);
        return exit != 0 || output + complaint != "";
    }

    public override bool Write(string name, string text) =>
        Run(Tool, text, "store", $"--label={Service}", "service", Service, "name", name).Exit == 0;

    public override bool Delete(string name) =>
        Run(Tool, "", "clear", "service", Service, "name", name).Exit == 0;
}

/// <summary>The keychain.</summary>
sealed class MacKeys : ToolKeys
{
    const string Tool = "security";
    const int NotFound = 44;

    public override KeyAnswer Read(string name)
    {
        var (exit, output, _) = Run(Tool, "", "find-generic-password", "-s", Service, "-a", name, "-w");
        return exit switch
        {
            0 => new(KeyState.Found, FromHex(output.TrimEnd('\n'))),
            NotFound => new(KeyState.Absent),
            _ => new(KeyState.Unavailable),
        };
    }

    /// <summary>As hexadecimal digits, which need no quoting in the tool's own command line.</summary>
    public override bool Write(string name, string text)
    {
        var secret = System.Convert.ToHexString(System.Text.Encoding.UTF8.GetBytes(text));
        Run(Tool, $"add-generic-password -U -s {Service} -a \"{name}\" -w {secret}\n", "-i");
        return Read(name).Text == text;
    }

    public override bool Delete(string name) =>
        Run(Tool, "", "delete-generic-password", "-s", Service, "-a", name).Exit is 0 or NotFound;

    static string FromHex(string digits) =>
        System.Text.Encoding.UTF8.GetString(System.Convert.FromHexString(digits));
}
