using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Reports;
using BenchmarkDotNet.Running;
using Duskline.Benchmarks;

// dotnet run -c Release --project benchmarks -- quick [part of a name]
if (args is ["quick", .. var rest])
{
    Quick.Run(string.Join(' ', rest));
    return;
}
var wholeNames = SummaryStyle.Default.WithMaxParameterColumnWidth(60);
BenchmarkRunner.Run<Thorough>(DefaultConfig.Instance.WithSummaryStyle(wholeNames), args);
