namespace Duskline.Engine;

/// <summary>What shapes the canvas: when one comes or goes, the canvas is put together anew.</summary>
public abstract class CanvasPart : Component
{
    protected internal override void OnEnable() => World.System<CanvasSystem>().Rebuild();

    protected internal override void OnDisable() => World.System<CanvasSystem>().Rebuild();
}
