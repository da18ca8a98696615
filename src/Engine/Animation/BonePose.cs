namespace Duskline.Engine;

/// <summary>
/// The turns of a skeleton's bones at one moment, and the places of those few that also move (the pelvis).
/// </summary>
sealed class BonePose(int bones, int placed)
{
    public readonly Quaternion[] Turns = new Quaternion[bones];
    public readonly Vector3[] Places = new Vector3[placed];

    public void Set(BonePose other)
    {
        other.Turns.CopyTo(Turns, 0);
        other.Places.CopyTo(Places, 0);
    }

    /// <summary>Moves these bones towards another pose.</summary>
    public void Blend(BonePose to, float share, BoneMask mask)
    {
        if (share <= 0)
            return;
        foreach (int i in mask.Turned)
            Turns[i] = Quaternion.Lerp(Turns[i], to.Turns[i], share);
        foreach (int i in mask.Placed)
            Places[i] = Vector3.Lerp(Places[i], to.Places[i], share);
    }

    /// <summary>Adds the way from one pose to another on top of this one.</summary>
    public void Add(BonePose from, BonePose to, float share, BoneMask mask)
    {
        if (share <= 0)
            return;
        foreach (int i in mask.Turned)
        {
            var turn = Quaternion.Conjugate(from.Turns[i]) * to.Turns[i];
            Turns[i] *= Quaternion.Lerp(Quaternion.Identity, turn, share);
        }
        foreach (int i in mask.Placed)
            Places[i] += (to.Places[i] - from.Places[i]) * share;
    }
}

/// <summary>The bones that a layer moves, as numbers in a <see cref="BonePose"/>.</summary>
sealed record BoneMask(int[] Turned, int[] Placed);
