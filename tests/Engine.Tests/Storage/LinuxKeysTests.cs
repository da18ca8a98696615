/*
 * Checks that LinuxKeys tells a missing key from a keyring that cannot be opened. The constructor
 * writes a small shell script named secret-tool, which keeps each key as a file in a temporary
 * folder, and puts that folder first in PATH. Empty files named "locked" and "refused" switch the
 * script into its failing modes. PATH belongs to the whole process, so Dispose puts the old value
 * back.
 */
using System.Runtime.Versioning;

namespace Duskline.Engine.Tests;

/// <summary>With a stand-in for the keyring's command, so that nobody's real keyring is touched.</summary>
[SupportedOSPlatform("linux")]
public class LinuxKeysTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("duskline-keys-").FullName;
    readonly string path = Environment.GetEnvironmentVariable("PATH")!;

    public LinuxKeysTests()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "only Linux has this command");
        var tool = Path.Combine(folder, "secret-tool");
        // The script finds the key's name by position, sixth argument for store and fifth for the
        // rest, so it depends on the order in which LinuxKeys passes them.
        File.WriteAllText(
            tool,
            $"""
            #!/bin/sh
            cd {folder}
            [ -e locked ] && echo "Cannot unlock" >&2 && exit 1
            case $1 in
              store) cat > "$6" ;;
              lookup) [ -e "$5" ] && [ ! -e refused ] && cat "$5" || exit 1 ;;
              search) [ ! -e "$5" ] || echo "[/1]" ;;
              clear) rm -f "$5" ;;
            esac
            """
        );
        File.SetUnixFileMode(tool, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        Environment.SetEnvironmentVariable("PATH", $"{folder}:{path}");
    }

    public void Dispose()
    {
        Environment.SetEnvironmentVariable("PATH", path);
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public void Locked_keyring_is_not_taken_for_an_empty_one()
    {
        var keys = new LinuxKeys();
        Assert.Equal(KeyState.Absent, keys.Read("Save").State);
        // Space, quotes and the final line break must all come back unchanged.
        Assert.True(keys.Write("Save", "se cret\"'\n"));
        Assert.Equal(new KeyAnswer(KeyState.Found, "se cret\"'\n"), keys.Read("Save"));

        File.WriteAllText(Path.Combine(folder, "locked"), "");
        Assert.Equal(KeyState.Unavailable, keys.Read("Save").State);
        Assert.False(keys.Write("Save", "new"));
        File.Delete(Path.Combine(folder, "locked"));

        // Asked for the password he pressed "Cancel": the tool answers as if there were no such key.
        File.WriteAllText(Path.Combine(folder, "refused"), "");
        // With "refused", lookup exits with 1 just as for a missing key; search still prints an
        // entry for "Save" but nothing for "Other".
        Assert.Equal(KeyState.Unavailable, keys.Read("Save").State);
        Assert.Equal(KeyState.Absent, keys.Read("Other").State);
        File.Delete(Path.Combine(folder, "refused"));

        Assert.True(keys.Delete("Save"));
        Assert.Equal(KeyState.Absent, keys.Read("Save").State);
    }
}
