namespace Duskline.Engine;

/// <summary>
/// The ends of a scarf: they hang, fly behind him while he runs, and lie down with him. Their bones follow one another
/// from the neck on.
/// </summary>
public sealed class LooseEnds : BoneSolver
{
    /// <summary>What has them; nothing moves while he wears something else.</summary>
    public SceneObject? Worn;
    public SceneObject[] Bones = [];

    /// <summary>Metres of each bone.</summary>
    public float Length = 0.21f;

    const float Weight = 9.8f;

    /// <summary>How the air holds them back, a second: cloth is light.</summary>
    const float Air = 4.5f;

    /// <summary>They lie on his back, not in it, and not in the ground.</summary>
    const float Back = 0.17f,
        Thick = 0.03f;
    const float LongestStep = 0.05f;

    Vector3[] ends = [],
        speeds = [];
    Quaternion[] rest = [];
    bool flying;

    internal override int Rank => 4;

    protected internal override void Awake()
    {
        ends = new Vector3[Bones.Length];
        speeds = new Vector3[Bones.Length];
        rest = Array.ConvertAll(Bones, bone => bone.LocalRotation);
    }

    internal override void Solve()
    {
        if (!Worn.Alive() || !Worn.Active || Bones.Length == 0)
        {
            flying = false;
            return;
        }
        float seconds = Math.Min(Clock.Delta, LongestStep);
        var back = Bones[0].Parent!;
        for (int i = 0; i < Bones.Length; i++)
        {
            var bone = Bones[i];
            bone.LocalRotation = rest[i];
            var root = bone.Position;
            if (!flying)
                (ends[i], speeds[i]) = (root + bone.Up * Length, default);
            // While the game stands still, too: the animator has just put them back to rest.
            if (seconds > 0)
                Fall(i, root, back, seconds);
            bone.Rotation = Maths.FromTo(bone.Up, ends[i] - root) * bone.Rotation;
        }
        flying = true;
    }

    void Fall(int i, Vector3 root, SceneObject back, float seconds)
    {
        var before = ends[i];
        speeds[i] = (speeds[i] - new Vector3(0, Weight * seconds, 0)) * MathF.Exp(-Air * seconds);
        var end = Held(root, before + speeds[i] * seconds);
        float inside = Vector3.Dot(end - back.Position, back.Forward) + Back;
        if (inside > 0)
            end -= back.Forward * inside;
        end.Y = Math.Max(end.Y, Object.Position.Y + Thick);
        ends[i] = Held(root, end);
        speeds[i] = (ends[i] - before) / seconds;
    }

    Vector3 Held(Vector3 root, Vector3 end) => root + Maths.Normalize(end - root) * Length;
}
