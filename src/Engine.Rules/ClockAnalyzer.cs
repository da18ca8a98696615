using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

/// <summary>
/// TIME001: a delay or time-out without a clock. It would fire on any thread, and tests could not move it.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class ClockAnalyzer : DiagnosticAnalyzer
{
    static readonly DiagnosticDescriptor rule = new(
        "TIME001",
        "Delay without a clock",
        "{0} needs the game's clock as second argument, World.Clock (on other threads TimeProvider.System)",
        "Time",
        DiagnosticSeverity.Error,
        isEnabledByDefault: true
    );

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => ImmutableArray.Create(rule);

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterOperationAction(
            c => Check(c, ((IInvocationOperation)c.Operation).TargetMethod, "Task", "Delay"),
            OperationKind.Invocation
        );
        context.RegisterOperationAction(
            c =>
                Check(
                    c,
                    ((IObjectCreationOperation)c.Operation).Constructor,
                    "CancellationTokenSource",
                    ".ctor"
                ),
            OperationKind.ObjectCreation
        );
    }

    static void Check(OperationAnalysisContext context, IMethodSymbol? called, string type, string name)
    {
        bool isTimed =
            called is { Parameters.Length: > 0 }
            && called.Name == name
            && called.ContainingType.Name == type
            && called.ContainingAssembly.Name.StartsWith("System.", System.StringComparison.Ordinal)
            && called.Parameters.All(parameter => parameter.Type.Name != "TimeProvider");
        if (!isTimed)
            return;
        string written = name == ".ctor" ? $"new {type}" : $"{type}.{name}";
        context.ReportDiagnostic(Diagnostic.Create(rule, context.Operation.Syntax.GetLocation(), written));
    }
}
