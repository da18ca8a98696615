namespace Duskline.Framework;

/// <summary>The movements by which everything on the canvas opens, closes and draws attention.</summary>
public static partial class KVR_UIAnimationHelper
{
    /// <summary>
    /// All movements that the options name, together. <paramref name="OnEnd"/> comes after each.
    /// </summary>
    public static void EasyAnimate(
        Rect rect,
        AnimationOptions options,
        AnimType animType,
        Action? OnEnd = null,
        Vector2 targetPos = default,
        CanvasGroup? group = null
    )
    {
        if (animType == AnimType.In)
            EasyAnimateIn(rect, options, OnEnd, targetPos, group);
        else
            EasyAnimateOut(rect, options, OnEnd, targetPos, group);
    }

    public static void EasyAnimateIn(
        Rect rect,
        AnimationOptions options,
        Action? OnEnd = null,
        Vector2 targetPos = default,
        CanvasGroup? group = null
    )
    {
        if (options.slide)
            SlideInTween(rect, targetPos, options, OnEnd);
        if (options.zoom)
            ZoomInTween(rect, options, OnEnd);
        if (options.fade && group.Alive())
            FadeInTween(group, options, OnEnd);
    }

    public static void EasyAnimateOut(
        Rect rect,
        AnimationOptions options,
        Action? OnEnd = null,
        Vector2 targetPos = default,
        CanvasGroup? group = null
    )
    {
        if (options.slide)
            SlideOutTween(rect, targetPos, options, OnEnd);
        if (options.zoom)
            ZoomOutTween(rect, options, OnEnd);
        if (options.fade && group.Alive())
            FadeOutTween(group, options, OnEnd);
    }

    /// <summary>From outside the screen to its place.</summary>
    public static Tween SlideInTween(Rect rect, Vector2 targetPos, AnimationOptions options, Action? OnEnd) =>
        Tween
            .MoveAnchored(rect, targetPos, options.time)
            .With(options)
            .From(-WayOut(options.direction))
            .OnComplete(OnEnd);

    public static Tween SlideInTween(Rect rect, AnimationOptions options, Action? OnEnd) =>
        SlideInTween(rect, default, options, OnEnd);

    /// <summary>Out of the screen; afterwards it rests at its place again.</summary>
    public static Tween SlideOutTween(Rect rect, Vector2 fromPos, AnimationOptions options, Action? OnEnd) =>
        Tween
            .MoveAnchored(rect, WayOut(options.direction), options.time)
            .With(options)
            .From(fromPos)
            .OnComplete(() =>
            {
                OnEnd.Raise();
                rect.OrNull()?.At = fromPos;
            });

    public static Tween SlideOutTween(Rect rect, AnimationOptions options, Action? OnEnd) =>
        SlideOutTween(rect, default, options, OnEnd);

    /// <summary>
    /// One whole screen in the direction. Panels without one leave upwards and come from below.
    /// </summary>
    static Vector2 WayOut(Direction direction) =>
        direction switch
        {
            Direction.RIGHT => new(Screen.Width, 0),
            Direction.DOWN => new(0, -Screen.Height),
            Direction.LEFT => new(-Screen.Width, 0),
            _ => new(0, Screen.Height),
        };

    /// <summary>Grows from nothing, or from a size, to its own or another one.</summary>
    public static Tween ZoomInTween(
        Rect rect,
        AnimationOptions options,
        Action? OnEnd,
        Vector3 to = default,
        Vector3 from = default
    ) => Zoom(rect, options, OnEnd, from, to == default ? Vector3.One : to);

    public static Tween ZoomOutTween(
        Rect rect,
        AnimationOptions options,
        Action? OnEnd,
        Vector3 to = default,
        Vector3 from = default
    ) => Zoom(rect, options, OnEnd, from == default ? Vector3.One : from, to);

    static Tween Zoom(Rect rect, AnimationOptions options, Action? OnEnd, Vector3 from, Vector3 to) =>
        Tween.Scale(rect.Object, to, options.time).With(options).From(from).OnComplete(OnEnd);

    /// <summary>Answers to taps only once it is there.</summary>
    public static Tween? FadeInTween(CanvasGroup? group, AnimationOptions options, Action? OnEnd)
    {
        if (!group.Alive())
        {
            OnEnd.Raise();
            return null;
        }
        (group.Blocks, group.Interactable) = (true, false);
        return Tween
            .Alpha(group, 1, options.time)
            .With(options)
            .From(0)
            .OnComplete(() =>
            {
                OnEnd.Raise();
                (group.Blocks, group.Interactable) = (true, true);
            });
    }

    public static Tween? FadeOutTween(CanvasGroup? group, AnimationOptions options, Action? OnEnd)
    {
        if (!group.Alive())
        {
            OnEnd.Raise();
            return null;
        }
        (group.Blocks, group.Interactable) = (false, false);
        return Tween.Alpha(group, 0, options.time).With(options).From(1).OnComplete(OnEnd);
    }

    static Tween With(this Tween tween, AnimationOptions options) =>
        tween.With(options.ease, options.delay, options.ignoreTimeScale);

    static Tween With(this Tween tween, Ease ease, float delay, bool realTime)
    {
        tween.Ease(ease).Delay(delay);
        return realTime ? tween.RealTime() : tween;
    }

    /// <summary>Strikes, shakes or resizes something to draw attention.</summary>
    public static Tween ScaleShakePunchAnimation(Rect rect, ScaleShakePunchAnimationOptions options)
    {
        var o = options;
        var tween = o.scaleType switch
        {
            ScaleType.PUNCH => Tween.PunchScale(rect.Object, o.scale, o.time, o.vibrato, o.elasticity),
            ScaleType.SHAKE => Tween.ShakeScale(
                rect.Object,
                new(o.strength),
                o.time,
                o.vibrato,
                o.randomness
            ),
            _ => Resize(rect.Object, o),
        };
        return tween.With(o.ease, o.delay, o.ignoreTimeScale);
    }

    static Tween Resize(SceneObject target, ScaleShakePunchAnimationOptions options)
    {
        if (options.animType == AnimType.Out)
        {
            var there = Tween.Scale(target, options.scale, options.time);
            return options.relative ? there.Relative() : there;
        }
        var size = target.LocalScale;
        var offset = options.scale with { Z = size.Z };
        return options.relative
            ? Tween.Scale(target, -offset, options.time).Relative().From(size + offset)
            : Tween.Scale(target, offset, options.time).From(size);
    }
}
