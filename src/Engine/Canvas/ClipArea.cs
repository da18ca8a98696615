namespace Duskline.Engine;

/// <summary>Cuts off what its children draw outside this rectangle.</summary>
public sealed class ClipArea : CanvasPart;
