using System.ComponentModel;
using System.Diagnostics;

namespace Duskline.Engine;

/// <summary>Commands of the system, for what it offers in no other way. Any thread.</summary>
public static class SystemTool
{
    public static bool Has(string tool) =>
        (Environment.GetEnvironmentVariable("PATH") ?? "")
            .Split(Path.PathSeparator)
            .Any(folder => folder != "" && File.Exists(Path.Combine(folder, tool)));

    /// <summary>
    /// Waits until it is done. No shell reads the arguments, so they need no quoting; but everybody on this machine
    /// can read them: secrets go through the input.
    /// </summary>
    /// <returns>Exit code −1 if the tool could not run or was never done.</returns>
    public static (int Exit, string Output, string Complaint) Run(
        string tool,
        TimeSpan patience,
        string input,
        params string[] arguments
    )
    {
        try
        {
            var start = new ProcessStartInfo(tool, arguments)
            {
                RedirectStandardInput = true,
                RedirectStandardOutput = true,
                RedirectStandardError = true,
                CreateNoWindow = true,
            };
            using var process = Process.Start(start)!;
            var output = process.StandardOutput.ReadToEndAsync();
            var complaint = process.StandardError.ReadToEndAsync();
            process.StandardInput.Write(input);
            process.StandardInput.Close();
            if (!process.WaitForExit(patience))
            {
                process.Kill();
                return (-1, "", "no answer");
            }
            return (process.ExitCode, output.Result, complaint.Result);
        }
        catch (Exception failure) when (failure is Win32Exception or IOException)
        {
            return (-1, "", failure.Message);
        }
    }
}
