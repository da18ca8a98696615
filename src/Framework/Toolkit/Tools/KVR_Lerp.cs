namespace Duskline.Framework;

/// <summary>Changes a number or moves an object over a while, when content asks.</summary>
public class KVR_Lerp : Component
{
    public float CurrentFloat;
    public float TargetFloat;
    public float LerpTime;
    public float Delay;
    public Ease Easy;
    public Loop Loop;

    /// <summary>How often; −1 is endless.</summary>
    public int LoopTime;
    public SceneObject? MoveThisObject;

    /// <summary>A place, or degrees for turning.</summary>
    public Vector3 TargetMovePosition;
    public SceneEvent Started = new();
    public SceneEvent<float> Moving = new();
    public SceneEvent Completed = new();
    public SceneEvent Pause = new();
    Tween? number;

    public void LerpFloat() =>
        number = Begin(Tween.Value(() => CurrentFloat, value => CurrentFloat = value, TargetFloat, LerpTime));

    // These three act on the number that was started last.

    public void PauseLerpFromID() => number?.Pause();

    public void RewindLerp() => number?.Rewind();

    public void RestartLerp() => number?.Restart();

    public void MoveObject() => Begin(Tween.Move(Moved, TargetMovePosition, LerpTime));

    public void LocalMoveObject() => Begin(Tween.MoveLocal(Moved, TargetMovePosition, LerpTime));

    public void RotateObject() => Begin(Tween.Turn(Moved, TargetMovePosition, LerpTime));

    public void LocalRotateObject() => Begin(Tween.TurnLocal(Moved, TargetMovePosition, LerpTime));

    SceneObject Moved => MoveThisObject.OrNull() ?? Object;

    Tween Begin(Tween tween) =>
        tween
            .Delay(Delay)
            .Ease(Easy)
            .Loops(LoopTime, Loop)
            .Link(this)
            .OnStart(Started.Raise)
            .OnUpdate(() => Moving.Raise(CurrentFloat))
            .OnPause(Pause.Raise)
            .OnComplete(Completed.Raise);

    public void SetMovePosition(Vector3 value) => TargetMovePosition = value;

    public void SetCurrenFloat(float value) => CurrentFloat = value;

    public void SetTargetFloat(float value) => TargetFloat = value;

    public void SetLerpTime(float value) => LerpTime = value;

    public void SetDelay(float value) => Delay = value;
}
