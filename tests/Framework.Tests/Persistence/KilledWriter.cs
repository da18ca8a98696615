using System.Diagnostics;
using System.Globalization;
using System.Runtime.CompilerServices;

namespace Duskline.Framework.Tests;

/// <summary>
/// This test program started a second time, as a game that sets and deletes values until it is killed.
/// First it tells what it found: the number that all entries hold, or what is wrong.
/// </summary>
static class KilledWriter
{
    const string Marker = "DUSKLINE_WRITE_UNTIL_KILLED";
    const int Entries = 30;

    [ModuleInitializer]
    internal static void TakeOver()
    {
        if (Environment.GetEnvironmentVariable(Marker) is { Length: > 0 } folder)
            Write(folder);
    }

    static void Write(string folder)
    {
        Files.Use(new DiskStore(folder));
        PlayerPrefsKVR.securityConfig = new() { SaveJson = true };
        int number = PlayerPrefsKVR.GetInt("n0", 0);
        for (int i = 0; i < Entries; i++)
            // Killed between two entries, the later ones may hold the number before.
            if (PlayerPrefsKVR.GetInt("n" + i, 0) is var read && read != number && read != number - 1)
                Say($"n{i} is {read}, not {number}");
        if (PlayerPrefsKVR.GetInt("goods", 0) is var goods && PlayerPrefsKVR.GetInt("given", 0) != goods)
            Say("what belongs together was torn apart");
        if (PlayerPrefsKVR.HasKey($"old{number - 2}"))
            Say("a deleted value is back");
        if (PlayerPrefsKVR.WasProgressDamaged)
            Say("damaged");
        Say($"found {number}");
        while (true)
        {
            number++;
            for (int i = 0; i < Entries; i++)
                PlayerPrefsKVR.SetInt("n" + i, number);
            PlayerPrefsKVR.SetInt($"old{number}", 1);
            PlayerPrefsKVR.DeleteKey($"old{number - 1}");
            PlayerPrefsKVR.Together(() =>
            {
                PlayerPrefsKVR.SetInt("goods", number);
                // The writer in the background comes by while it waits.
                if (number % 4 == 0)
                    Thread.Sleep(200);
                PlayerPrefsKVR.SetInt("given", number);
            });
            PlayerPrefsKVR.Save();
            Say($"saved {number}");
        }
    }

    static void Say(string line)
    {
        Console.Out.WriteLine(line);
        Console.Out.Flush();
    }

    /// <summary>
    /// Starts it, kills it after so many saves and a moment more, and returns all that it said.
    /// </summary>
    public static List<string> RunAndKill(string folder, int saves, int microseconds)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!)
        {
            RedirectStandardOutput = true,
            UseShellExecute = false,
        };
        if (Path.GetFileNameWithoutExtension(Environment.ProcessPath) == "dotnet")
            start.ArgumentList.Add(typeof(KilledWriter).Assembly.Location);
        start.Environment[Marker] = folder;
        start.Environment["DOTNET_TieredPGO"] = "0";
        start.Environment["DOTNET_EnableDiagnostics"] = "0"; // a killed program leaves their pipes behind
        using var process = Process.Start(start)!;
        var lines = new List<string>();
        while (lines.Count <= saves && process.StandardOutput.ReadLine() is { } line)
            lines.Add(line);
        var wait = Stopwatch.StartNew();
        while (wait.Elapsed.TotalMicroseconds < microseconds)
            Thread.SpinWait(20);
        process.Kill();
        while (process.StandardOutput.ReadLine() is { } line)
            lines.Add(line);
        process.WaitForExit();
        return lines;
    }

    public static int NumberIn(string line) => int.Parse(line.Split(' ')[^1], CultureInfo.InvariantCulture);
}
