namespace Duskline.Framework;

/// <summary>
/// Marks the object it lies on: while that one is ahead but outside the picture, an icon at the edge says where.
/// </summary>
public sealed class KVR_OffScreenIndicator : Component
{
    public Sprite? icon;
    public Color iconColor = new(1, 1, 1);
    public bool showIndicator = true;

    /// <summary>Added to the icon's place, in canvas units.</summary>
    public Vector2 iconOffset;

    protected override void OnEnable() => KVR_OffScreenIndicatorManager.Instance.OrNull()?.objs.Add(this);

    protected override void OnDisable() =>
        KVR_OffScreenIndicatorManager.Instance.OrNull()?.RemoveIndicator(this);

    public void SetShowIndicator(bool newShowIndicator)
    {
        showIndicator = newShowIndicator;
        if (!newShowIndicator)
            KVR_OffScreenIndicatorManager.Instance.OrNull()?.Hide(this);
    }
}
