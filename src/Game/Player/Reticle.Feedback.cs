namespace Duskline.Game;

/// <summary>What the crosshair tells: each shot, each hit, and how long the reload takes.</summary>
public sealed partial class Reticle
{
    static readonly Color headshot = new(1, 0, 0);
    static readonly Vector2[] outwards = [new(-1, 0), new(0, 1), new(1, 0), new(0, -1)];

    /// <summary>One mark of the crosshair while it is kicked outwards.</summary>
    public sealed class AnimInfo
    {
        public Tween? tween;
        public Tween? onCompleteTween;

        /// <summary>Kicks in a row.</summary>
        public int strength = 1;
    }

    /// <summary>Left, up, right, down.</summary>
    public List<Graphic> images = [];
    public CanvasGroup? hitmarkerCanvasGroup;
    public List<Graphic> hitmarkerImages = [];
    public SceneObject? reloadImageParent;
    public Image? reloadImage;

    /// <summary>How far a shot kicks a mark, and how far many can.</summary>
    public float shootMoveDistance = 10;
    public float shootMaxMoveDistance = 100;
    public float punchDuration = 0.2f;
    public float punchReturnDuration = 0.2f;
    public float hitMarkerOpenDuration = 0.2f;
    public float hitMarkerCloseDuration = 0.2f;
    readonly List<Vector3> originalPositions = [];
    readonly Dictionary<int, AnimInfo> moveTweens = [];
    public Color killColor = Color.White;
    const float KillSize = 1.3f;
    bool isKill;
    Tween? alphaTween;
    Tween? reloadTween;

    /// <summary>Before the first shot: when the crosshair wakes, its marks are not laid out yet.</summary>
    void NoteMarks()
    {
        if (originalPositions.Count > 0)
            return;
        foreach (var mark in images)
            originalPositions.Add(mark.Object.LocalPosition);
    }

    public void SetColor(Color newColor)
    {
        if (images is [{ } first, ..] && first.Color == newColor)
            return;
        foreach (var mark in images)
            mark.Color = newColor;
    }

    /// <summary>Each shot drives the marks apart; many drive them further.</summary>
    public void Shooting()
    {
        NoteMarks();
        for (int i = 0; i < images.Count && i < outwards.Length; i++)
            Kick(i);
    }

    void Kick(int index)
    {
        if (!moveTweens.TryGetValue(index, out var kick))
            moveTweens[index] = kick = new() { strength = 0 };
        kick.tween?.Kill();
        kick.onCompleteTween?.Kill();
        kick.strength++;
        float distance = Math.Min(shootMoveDistance * kick.strength, shootMaxMoveDistance);
        var (mark, rest) = (images[index].Object, originalPositions[index]);
        var back = kick.onCompleteTween = Tween
            .MoveLocal(mark, rest, punchReturnDuration)
            .Ease(Ease.OutQuad)
            .Paused()
            .OnComplete(() => kick.strength = 0);
        kick.tween = Tween
            .MoveLocal(mark, rest + new Vector3(outwards[index] * distance, 0), punchDuration)
            .Ease(Ease.OutQuad)
            .OnComplete(() => back.Play());
    }

    /// <summary>The next hit is somebody's last.</summary>
    public void Kill() => isKill = true;

    /// <summary>
    /// A cross at the crosshair: white for a hit, red for one in the head, larger for the last one.
    /// </summary>
    public void Hit(bool isHeadshot)
    {
        bool kills = isKill;
        isKill = false;
        alphaTween?.Kill();
        if (hitmarkerCanvasGroup.OrNull() is not { } group)
            return;
        foreach (var mark in hitmarkerImages)
            mark.Color =
                isHeadshot ? headshot
                : kills ? killColor
                : Color.White;
        group.Object.LocalScale = new(kills ? KillSize : 1);
        alphaTween = Tween
            .Alpha(group, 1, hitMarkerOpenDuration)
            .From(0)
            .Ease(Ease.OutQuad)
            .OnComplete(() => Tween.Alpha(group, 0, hitMarkerCloseDuration).Ease(Ease.OutQuad));
    }

    /// <summary>A ring that closes as the magazine goes in.</summary>
    public void Reload(float reloadTime)
    {
        reloadTween?.Kill();
        if (reloadImage.OrNull() is not { } ring)
            return;
        reloadImageParent.OrNull()?.SetActive(true);
        ring.Fill = 0;
        reloadTween = Tween
            .Value(() => ring.Fill, value => ring.Fill = value, 1, reloadTime)
            .Ease(Ease.Linear)
            .OnComplete(() => reloadImageParent.OrNull()?.SetActive(false));
    }
}
