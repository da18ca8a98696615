using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Duskline.Engine.Tests;

/// <summary>What the test program does when it is started as the writer that gets killed.</summary>
static class KilledWriter
{
    const string Argument = "--write-until-killed";

    /// <summary>Long enough for a write to be cut off in the middle.</summary>
    public static string Text(int count) => new((char)('a' + count % 26), 200_000 + count % 1000);

    /// <summary>This very program, whether it runs by itself or through <c>dotnet</c>.</summary>
    public static Process Start(string folder, int first)
    {
        var program = Environment.ProcessPath!;
        string[] library =
            Path.GetFileNameWithoutExtension(program) == "dotnet"
                ? [typeof(KilledWriter).Assembly.Location]
                : [];
        string[] arguments = [.. library, Argument, folder, $"{first}"];
        var start = new ProcessStartInfo(program, arguments) { RedirectStandardOutput = true };
        start.Environment["DOTNET_EnableDiagnostics"] = "0"; // a killed program leaves their pipes behind
        return Process.Start(start)!;
    }

    [ModuleInitializer]
    internal static void Run()
    {
        if (Environment.GetCommandLineArgs() is not [_, Argument, var folder, var first])
            return;
        Files.Use(new DiskStore(folder));
        for (int count = int.Parse(first); ; count++)
        {
            Prefs.SetInt("count", count);
            Prefs.SetText("text", Text(count));
            Prefs.Save();
            Console.WriteLine(count);
        }
    }
}
