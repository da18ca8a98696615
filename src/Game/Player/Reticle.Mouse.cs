namespace Duskline.Game;

/// <summary>
/// The crosshair in the hand of a mouse: it moves at once and exactly as far as the hand, in cover as well as out of it,
/// and is helped only where it nearly lies on somebody already.
/// </summary>
public sealed partial class Reticle
{
    /// <summary>Whatever lies nearer is his own cover.</summary>
    const float OwnCover = 5;

    /// <summary>Where the point lies instead: on the cover it would swing away as he leans out.</summary>
    const float BeyondCover = 20;

    /// <summary>Help reaches so far, as a share of the screen's height.</summary>
    const float HelpReach = 1 / 8f;
    Vector2 pushed;

    /// <summary>The hand has led it somewhere; before, it waits in the middle while the view comes to rest.</summary>
    bool isLed;

    /// <summary>The step itself comes when the view stands.</summary>
    void Push(Vector2 delta)
    {
        // As far as the pointer goes in the menu.
        pushed += delta * (Screen.Width / multiUpdateSensitivity);
        CheckIsMoving(true);
        if (!Pressing)
            CheckIsMoving(false);
    }

    /// <summary>
    /// It stays on what he aims at while the view swings out or kicks, and moves against that as far as the hand.
    /// </summary>
    void FollowMouse(Camera eye, SceneObject aim)
    {
        var point = eye.WorldToScreen(aim.Position);
        var place = (isLed && point.Z > 0 ? new(point.X, point.Y) : Place) + pushed;
        isLed |= pushed != default;
        Place = Inside(place);
        if (!isLed || pushed != default || Place != place)
            aim.Position = PointBeyondCover(eye);
        pushed = default;
    }

    Vector3 PointBeyondCover(Camera eye)
    {
        var point = PointBelow(eye, Place);
        return Vector3.Distance(point, eye.Object.Position) < OwnCover
            ? eye.ScreenToRay(Place).At(BeyondCover)
            : point;
    }

    /// <summary>In cover, while the hand rests, it glides onto somebody whom it lies beside.</summary>
    void HelpMouse(PlayerManager player, SceneObject soldier, Camera eye)
    {
        if (
            player.IsZoomedIn
            || ColorBelow(player, eye) != Color.White // or it would pull him from the head to the chest
            || !reticleWorldEquivalent.Alive()
            || FindTarget(player, soldier, eye, Screen.Height * HelpReach).OrNull() is not { } target
        )
            return;
        var aim = target.projectileTarget!.Position;
        var goal = eye.WorldToScreen(aim);
        var place = Maths.Lerp(Object.Position, goal, Clock.Delta * moveSpeed);
        isLed = true;
        reticleWorldEquivalent.Position = eye.ScreenToRay(new(place.X, place.Y))
            .At(Vector3.Distance(aim, eye.Object.Position));
    }
}
