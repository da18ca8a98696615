namespace Duskline.Game;

/// <summary>The bright line that shows where a shot went. Its first child is the bullet itself.</summary>
public sealed class Bullet : Component
{
    /// <summary>Metres a second.</summary>
    [Authored] float _moveSpeed = 200;

    /// <summary>How long it stays after it has arrived, for its trail to fade.</summary>
    public float DisableTime = 0.5f;
    [State] public Vector3 TargetPosition;

    public void MoveBulletToTarget(Action? onMoveComplete = null)
    {
        Get<Trail>().OrNull()?.Clear();
        Tween
            .Move(Object, TargetPosition, _moveSpeed)
            .BySpeed()
            .OnComplete(() =>
            {
                onMoveComplete.Raise();
                if (Object.Active)
                    Run(GoBack());
            });
    }

    IEnumerator<Wait> GoBack()
    {
        if (Object.Children is [var bullet, ..])
            bullet.SetActive(false);
        yield return Wait.Seconds(DisableTime);
        if (Object.Children is [var same, ..])
            same.SetActive(true);
        Get<Trail>().OrNull()?.Clear();
        Object.SetActive(false);
    }
}
