using System.Diagnostics;
using Duskline.Engine;

namespace Duskline.Benchmarks;

/// <summary>One line a figure, all of them in under a minute.</summary>
static class Quick
{
    const int Samples = 25;
    const int SingleCalls = 5000;
    const double SampleMicroseconds = 10_000;
    const int MostHalfSeconds = 8;
    const double MostMicroseconds = 2_000_000;

    public static void Run(string filter)
    {
        Log.Exchange([new Mistakes()]);
        Console.WriteLine($"{"", -56}{"median", 12}{"goal", 12}{"bytes", 10}");
        foreach (var figure in Figure.All())
            if (figure.Name.Contains(filter, StringComparison.OrdinalIgnoreCase))
                Print(figure);
    }

    /// <summary>A game that tells its start-up would bury the figures.</summary>
    sealed class Mistakes : ILogSink
    {
        public void Write(LogLevel level, string text, object? context, string? category)
        {
            if (level == LogLevel.Error)
                Console.Error.WriteLine(text);
        }
    }

    static void Print(Figure figure)
    {
        figure.PrepareInNewWorld();
        var (time, bytes) = Measure(figure);
        figure.CleanUp();
        bool good = time <= figure.GoalMicroseconds && bytes <= figure.GoalBytes;
        string verdict = good ? "" : "   TOO MUCH";
        Console.WriteLine(
            $"{figure.Name, -56}{Time(time), 12}{Time(figure.GoalMicroseconds), 12}{bytes, 10:0}{verdict}"
        );
    }

    static (double Microseconds, double Bytes) Measure(Figure figure)
    {
        double each = WarmUp(figure);
        // Single slow calls only show when each is measured by itself.
        bool single = figure.Share > 0.5;
        int count = single ? 1 : Math.Max(1, (int)(SampleMicroseconds / each));
        int samples = Math.Clamp((int)(MostMicroseconds / (each * count)), 3, single ? SingleCalls : Samples);

        var times = new double[samples];
        GC.Collect();
        long allocated = GC.GetAllocatedBytesForCurrentThread();
        for (int sample = 0; sample < samples; sample++)
        {
            double start = ProcessorClock.Microseconds;
            for (int i = 0; i < count; i++)
                figure.Run();
            times[sample] = (ProcessorClock.Microseconds - start) / count;
        }
        allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
        Array.Sort(times);
        // A handful of bytes in thousands of calls is not the figure's own.
        return (times[(int)(samples * figure.Share)], Math.Round(allocated / (double)(samples * count)));
    }

    /// <summary>
    /// Runs until the compiler has brought out its best version; tells what a call took at the end.
    /// </summary>
    static double WarmUp(Figure figure)
    {
        double before = double.PositiveInfinity;
        for (int half = 1; ; half++)
        {
            var time = Stopwatch.StartNew();
            int calls = 0;
            while (time.ElapsedMilliseconds < 500 || calls < 2)
            {
                figure.Run();
                calls++;
            }
            double each = time.Elapsed.TotalMicroseconds / calls;
            if (half > 1 && each > before * 0.9 || half == MostHalfSeconds)
                return each;
            before = each;
        }
    }

    static string Time(double microseconds) =>
        microseconds < 1000 ? $"{microseconds:0.0} µs" : $"{microseconds / 1000:0.0} ms";
}
