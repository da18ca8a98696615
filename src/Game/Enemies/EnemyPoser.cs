namespace Duskline.Game;

/// <summary>A posture under a name.</summary>
public sealed class PoseData
{
    public string poseName = "";
    public List<BonePoseData> bones = [];
}

/// <summary>Where one bone stands in a noted posture.</summary>
public sealed class BonePoseData
{
    public string boneName = "";
    public Vector3 localPosition;
    public Quaternion localRotation = Quaternion.Identity;
    public Vector3 localScale = Vector3.One;
}

/// <summary>Notes postures of a figure and puts it, or another with the same bones, back into them.</summary>
public sealed class EnemyPoser : Component
{
    public List<SceneObject?> enemyBones = [];
    public string recordPoseName = "";
    public List<PoseData> poses = [];
    public string testPoseName = "";

    public void RecordPoseFromInspector() => RecordPose(recordPoseName);

    public bool TestApplyPoseFromInspector() => ApplyPose(testPoseName);

    public void ClearPoseLibrary() => poses.Clear();

    public PoseData? GetPoseByName(string poseName) => poses.Find(pose => pose.poseName == poseName);

    public void RecordPose(string poseName)
    {
        if (!CanStart("Record", poseName))
            return;
        var pose = GetPoseByName(poseName);
        if (pose is null)
            poses.Add(pose = new() { poseName = poseName });
        pose.bones.Clear();
        foreach (var (name, bone) in NamedBones("Record"))
            pose.bones.Add(
                new()
                {
                    boneName = name,
                    localPosition = bone.LocalPosition,
                    localRotation = bone.LocalRotation,
                    localScale = bone.LocalScale,
                }
            );
    }

    public bool ApplyPose(string poseName)
    {
        if (!CanStart("Apply", poseName))
            return false;
        var pose = GetPoseByName(poseName);
        if (pose is not { bones.Count: > 0 })
        {
            Warn($"Apply failed: pose '{poseName}' {(pose is null ? "was not found" : "has no bones")}.");
            return false;
        }
        var bones = NamedBones("Apply");
        foreach (var noted in pose.bones)
            if (bones.TryGetValue(noted.boneName, out var bone))
            {
                bone.LocalPosition = noted.localPosition;
                bone.LocalRotation = noted.localRotation;
                bone.LocalScale = noted.localScale;
            }
        return true;
    }

    bool CanStart(string what, string poseName)
    {
        if (string.IsNullOrWhiteSpace(poseName))
            Warn($"{what} failed: pose name is empty.");
        else if (enemyBones.Count == 0)
            Warn($"{what} failed: enemyBones list is empty.");
        else
            return true;
        return false;
    }

    OrderedDictionary<string, SceneObject> NamedBones(string what)
    {
        var named = new OrderedDictionary<string, SceneObject>(StringComparer.Ordinal);
        for (int i = 0; i < enemyBones.Count; i++)
            if (enemyBones[i].OrNull() is not { } bone)
                Warn($"{what} skipped null bone at index {i}.");
            else if (!named.TryAdd(bone.Name, bone))
                Warn($"Duplicate bone name '{bone.Name}' in enemyBones. First occurrence is used.");
        return named;
    }

    void Warn(string text) => Log.Warning($"[EnemyPoser] {text}", this);
}
