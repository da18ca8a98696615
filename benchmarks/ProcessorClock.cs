using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Duskline.Benchmarks;

/// <summary>
/// Counts only the time in which this thread had a processor, where the system tells it: other programs then
/// hardly change a figure.
/// </summary>
static partial class ProcessorClock
{
    const int ThisThread = 3;

    [StructLayout(LayoutKind.Sequential)]
    struct Moment
    {
        public nint Seconds;
        public nint Nanoseconds;
    }

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int Read(int clock, out Moment moment);

    public static double Microseconds =>
        OperatingSystem.IsLinux() && Read(ThisThread, out var moment) == 0
            ? moment.Seconds * 1e6 + moment.Nanoseconds / 1e3
            : Stopwatch.GetTimestamp() * 1e6 / Stopwatch.Frequency;
}
