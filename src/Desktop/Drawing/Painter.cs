using System.Diagnostics;
using Duskline.Framework;
using quillmoor.bridge;
using Raylib_cs;

namespace Duskline.Desktop;

/// <summary>Fills the window each frame: first the world, then the canvas at full size.</summary>
public sealed class Painter(Quality? wanted) : IWorldSystem, IDisposable
{
    readonly Renderer renderer = new();
    readonly CanvasPainter canvas = new();
    readonly Sharpness sharpness = new();
    bool chosen;
    Quality? choice;
    int chosenFor;

    public bool OutlivesRestart => true;
    public Renderer Renderer => renderer;

    public void Attach(World world)
    {
        renderer.Show(world.System<PictureSystem>());
        world.On(Phase.Draw, Draw);
    }

    /// <summary>Nobody looks: the world goes on at full speed.</summary>
    public bool Rests { get; set; }

    /// <summary>The world is painted as finely as there is time for. Pictures for comparison shall not depend on that.</summary>
    public bool FollowsTime { get; init; }

    public FrameTimes? Times { get; set; }

    void Draw()
    {
        if (Rests)
            return;
        Times?.PartDone();
        long start = Stopwatch.GetTimestamp();
        Raylib.ClearBackground(new(17, 19, 29, 255));
        renderer.Draw((float)World.Clock.Now);
        var next = wanted ?? PictureSystem.Here.Quality;
        int size = next is null ? QualityChoice.SizeOfWindow : 0;
        // What lies behind a page costs nothing, so it says nothing about the machine.
        bool canJudge = renderer.HasWorld && (next is not null || PictureSystem.Here.Covers == 0);
        if (canJudge && (!chosen || choice != next || chosenFor != size))
        {
            (chosen, choice, chosenFor) = (true, next, size);
            QualityChoice.Make(renderer, choice);
            renderer.Rehearse();
            renderer.Draw((float)World.Clock.Now);
            start = 0; // this frame says nothing about the next ones
        }
        Times?.PartDone();
        canvas.Draw(World.Current.System<CanvasSystem>().Draw());
        Times?.PartDone();
        if (FollowsTime && start > 0 && !renderer.Now.Fine && renderer.PaintedWorld)
            Follow(start);
    }

    static bool IsAtHome => Here.Hub?.CurrentGameState == GameState.InMainMenu;

    /// <summary>
    /// The menu's street takes a machine without a graphics card as much as a fight, though hardly anything moves in it.
    /// </summary>
    public bool PaintsHomeSlowly => !renderer.Now.Fine && IsAtHome && PictureSystem.Here.Covers == 0;

    unsafe void Follow(long start)
    {
        Gl.Finish(); // showing the window waits for it anyway
        double took = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        if (sharpness.Next(renderer.Now.Scale, took, IsAtHome) is { } scale)
            renderer.Resize(scale);
    }

    public void Dispose() => canvas.Dispose();
}
