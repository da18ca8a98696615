using System.Collections.Immutable;
using System.Text.RegularExpressions;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Duskline.Engine.Tests;

/// <summary>
/// Lines that a rule must refuse end in its name, one for each mistake; all others must pass.
/// </summary>
public class RuleTests
{
    [Fact]
    public Task Null_tests_that_cannot_see_destroyed_objects_are_refused() =>
        Check(
            new LifeAnalyzer(),
            """
            interface IDamageable { void Hit(); }
            interface IPlain { void Do(); }
            class Door : Component, System.IDisposable { public void Dispose() { } }

            class Enemy : Component, IDamageable
            {
                Enemy? enemy, next;
                IDamageable? target;
                IPlain? plain;
                System.Action? callback;
                System.IDisposable? hold;
                SceneObject? cached;

                public void Hit() { }

                void Lies()
                {
                    enemy?.Hit(); // LIFE001
                    if (enemy == null) return; // LIFE001
                    if (null != enemy) return; // LIFE001
                    if (enemy is null) return; // LIFE001
                    if (enemy is not null) return; // LIFE001
                    if (enemy is { } e) e.Hit(); // LIFE001
                    if (enemy is Enemy f) f.Hit(); // LIFE001
                    var other = enemy ?? new Enemy(); // LIFE001
                    cached ??= World.New("x"); // LIFE001
                    target?.Hit(); // LIFE001
                    if (target == null) return; // LIFE001
                    enemy!.next?.next?.Hit(); // LIFE001 LIFE001
                }

                bool LiesToo<T>(T? any) where T : Component => any == null; // LIFE001

                void Honest()
                {
                    if (enemy.Alive()) enemy.Hit();
                    enemy.OrNull()?.Hit();
                    target.OrNull()?.Hit();
                    Get<Enemy>()?.Hit();
                    if (Object.Get<Enemy>() is { } found) found.Hit();
                    enemy.OrNull()?.next.OrNull()?.Hit();
                    callback?.Invoke();
                    plain?.Do();
                    hold?.Dispose();
                    var other = enemy.OrNull() ?? Object.Add<Enemy>();
                    if (enemy == other) return;
                    if (!cached.Alive()) cached = World.New("x");
                }
            }
            """
        );

    [Fact]
    public Task Delays_and_time_outs_need_a_clock() =>
        Check(
            new ClockAnalyzer(),
            """
            class Waiting : Component
            {
                async Task Wait(CancellationToken token)
                {
                    await Task.Delay(100); // TIME001
                    await Task.Delay(TimeSpan.FromSeconds(1), token); // TIME001
                    await Task.Delay(TimeSpan.FromSeconds(1), Clock, token);
                    using var limit = new CancellationTokenSource(100); // TIME001
                    using CancellationTokenSource same = new(TimeSpan.FromSeconds(1)); // TIME001
                    using var right = new CancellationTokenSource(TimeSpan.FromSeconds(1), Clock);
                    using var never = new CancellationTokenSource();
                }
            }
            """
        );

    static async Task Check(DiagnosticAnalyzer rule, string code)
    {
        const string usings =
            "using Duskline.Engine; using System; using System.Threading; using System.Threading.Tasks; ";
        var platform = ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator);
        var compilation = CSharpCompilation.Create(
            "Sample",
            [
                CSharpSyntaxTree.ParseText(
                    usings + code,
                    cancellationToken: TestContext.Current.CancellationToken
                ),
            ],
            platform.Select(path => MetadataReference.CreateFromFile(path)),
            new CSharpCompilationOptions(
                OutputKind.DynamicallyLinkedLibrary,
                nullableContextOptions: NullableContextOptions.Enable
            )
        );
        var errors = compilation.GetDiagnostics().Where(found => found.Severity == DiagnosticSeverity.Error);
        Assert.Empty(errors);

        var found = await compilation.WithAnalyzers([rule]).GetAnalyzerDiagnosticsAsync();
        Assert.Equal(Expected(code), Found(found));
    }

    static List<string> Expected(string code) =>
        [
            .. code.Split('\n')
                .SelectMany(
                    (line, index) =>
                        Regex.Matches(line, @"(?<=//.*)\w+\d{3}").Select(name => $"{index + 1}: {name}")
                ),
        ];

    static List<string> Found(ImmutableArray<Diagnostic> found) =>
        [
            .. found
                .Select(one => (Line: one.Location.GetLineSpan().StartLinePosition.Line + 1, one.Id))
                .OrderBy(one => one.Line)
                .Select(one => $"{one.Line}: {one.Id}"),
        ];
}
