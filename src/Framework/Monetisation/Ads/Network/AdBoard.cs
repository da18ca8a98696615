namespace Duskline.Framework;

/// <summary>
/// Shows a banner or a medium rectangle beside the game, at its place or in the room kept free for it.
/// </summary>
public sealed class AdBoard : Component
{
    /// <summary>As large as the adverts that it is made for.</summary>
    public Rect? Frame;
    public RawImage? Picture;
    public Button? Link;

    AdClip? clip;
    SceneObject? page;
    Rect? room;

    internal event Action? Clicked;

    protected override void Awake() => Link.OrNull()?.OnClick.Add(Follow);

    /// <param name="shown">The advert.</param>
    /// <param name="options">Say where it stands, and on which colour.</param>
    /// <param name="usual">Its place when the options name none.</param>
    internal void Show(AdClip shown, BannerAdOptions? options, BannerAdOptions.BannerPosition usual)
    {
        Clear();
        clip = shown;
        (Frame!.Anchor, Frame.At) = (AnchorOf(options?.PositionOr(usual) ?? usual), default);
        if (Frame.Get<Box>() is { } ground)
            ground.Color = options is { customBackgroundColor: true } ? options.backgroundColor : Color.Black;
        Picture!.Enabled = clip.Picture is not null;
        Picture.Texture = clip.Picture;
        if (clip.Picture is null)
            page = Assets.Load<Template>(clip.Page.Key)?.Instantiate(Picture.Object);
        Link!.Enabled = clip.Link != "";
        Object.SetActive(true);
    }

    /// <summary>Stays over this rectangle, wherever it moves; none = at its own place.</summary>
    internal void StayOver(Rect? place) => room = place;

    static Anchor AnchorOf(BannerAdOptions.BannerPosition position) =>
        position switch
        {
            BannerAdOptions.BannerPosition.TopLeft => Anchor.TopLeft,
            BannerAdOptions.BannerPosition.TopCenter => Anchor.Top,
            BannerAdOptions.BannerPosition.TopRight => Anchor.TopRight,
            BannerAdOptions.BannerPosition.Centered => Anchor.Center,
            BannerAdOptions.BannerPosition.CenterLeft => Anchor.Left,
            BannerAdOptions.BannerPosition.CenterRight => Anchor.Right,
            BannerAdOptions.BannerPosition.BottomLeft => Anchor.BottomLeft,
            BannerAdOptions.BannerPosition.BottomRight => Anchor.BottomRight,
            _ => Anchor.Bottom,
        };

    protected override void LateUpdate()
    {
        if (room.Alive() && room.Object.Active)
            Frame!.Object.Position = Frame.Object.Position + room.Centre - Frame.Centre;
    }

    internal void Hide()
    {
        Object.SetActive(false);
        Clear();
    }

    void Clear()
    {
        if (page.Alive())
            World.Destroy(page);
        clip?.Picture?.Release();
        clip = null;
    }

    void Follow()
    {
        if (clip is null || clip.Link == "" || !Device.OpenLink(clip.Link))
            return;
        AdAddress.Call(clip, AdClip.Click);
        Clicked.Raise();
    }

    protected override void OnDestroy() => Clear();
}
