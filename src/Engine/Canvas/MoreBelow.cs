namespace Duskline.Engine;

/// <summary>Seen while a list goes on below its lower edge.</summary>
public sealed class MoreBelow : Component
{
    /// <summary>So little more is hardly worth a sign.</summary>
    const float Little = 40;

    [Main]
    public ScrollView List = null!;

    protected internal override void LateUpdate()
    {
        if (List.Alive() && Get<CanvasGroup>() is { } group)
            group.Alpha = Math.Clamp((List.Range - List.Offset) / Little, 0, 1);
    }
}
