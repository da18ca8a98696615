using Raylib_cs;

namespace Duskline.Desktop;

/// <summary>Fills the window each frame: first the world, then the canvas at full size.</summary>
public sealed class Painter(Quality? wanted) : IWorldSystem, IDisposable
{
    readonly Renderer renderer = new();
    readonly CanvasPainter canvas = new();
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

    public FrameTimes? Times { get; set; }

    void Draw()
    {
        if (Rests)
            return;
        Times?.PartDone();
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
        }
        Times?.PartDone();
        canvas.Draw(World.Current.System<CanvasSystem>().Draw());
        Times?.PartDone();
    }

    public void Dispose() => canvas.Dispose();
}
