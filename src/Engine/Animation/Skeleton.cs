namespace Duskline.Engine;

/// <summary>All bones that any clip of a model moves, parents first, in their rest pose.</summary>
sealed class Skeleton
{
    public readonly ModelNode[] Bones;

    /// <summary>Bones that clips also move from their place.</summary>
    public readonly int[] Placed;
    readonly ModelNode[] nodes;

    public Skeleton(Model clips)
    {
        nodes = clips.Nodes;
        var turned = new HashSet<string>();
        var placed = new HashSet<string>();
        foreach (var clip in clips.Clips)
        foreach (var track in clip.Tracks)
        {
            turned.Add(track.Bone);
            if (track.Positions.Length > 0)
                placed.Add(track.Bone);
        }
        Bones = [.. nodes.Where(n => n.Parent >= 0 && turned.Contains(n.Name))];
        Placed = [.. Enumerable.Range(0, Bones.Length).Where(i => placed.Contains(Bones[i].Name))];
    }

    public BonePose Rest()
    {
        var pose = new BonePose(Bones.Length, Placed.Length);
        for (int i = 0; i < Bones.Length; i++)
            pose.Turns[i] = Bones[i].Rotation;
        for (int i = 0; i < Placed.Length; i++)
            pose.Places[i] = Bones[Placed[i]].Position;
        return pose;
    }

    public bool IsTop(string node) => Array.Exists(nodes, n => n.Parent < 0 && n.Name == node);

    public int Find(string bone) => Array.FindIndex(Bones, b => b.Name == bone);

    /// <summary>These bones and all below them; none named = all.</summary>
    public BoneMask Mask(List<string> tops)
    {
        bool Inside(ModelNode node) =>
            tops.Count == 0 || tops.Contains(node.Name) || node.Parent >= 0 && Inside(nodes[node.Parent]);
        int[] turned = [.. Enumerable.Range(0, Bones.Length).Where(i => Inside(Bones[i]))];
        return new(turned, [.. Enumerable.Range(0, Placed.Length).Where(i => Inside(Bones[Placed[i]]))]);
    }
}
