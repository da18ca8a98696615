using Duskline.Framework;

namespace quillmoor.gametools.runtime;

/// <summary>
/// What the level map writes at each chapter. After the last entry come the first ones again.
/// </summary>
public sealed class MissionInfoDataCenter : KVR_Config
{
    /// <summary>
    /// Names of the texts that every entry has; the first is replaced by the chapter's number.
    /// </summary>
    public List<string> FieldNames = [];

    /// <summary>Names of the pictures that every entry has.</summary>
    public List<string> SpriteKeys = [];
    public List<MissionInfoDataBase> missionInfoDataBase = [];

    /// <summary>
    /// Gives an entry the slots that are new since it was written, and takes away those that are gone.
    /// </summary>
    public void SyncLevelData(MissionInfoDataBase entry)
    {
        foreach (var name in FieldNames)
            if (!entry.M_Names.Exists(text => text.Name == name))
                entry.M_Names.Add(new() { Name = name });
        entry.M_Names.RemoveAll(text => !FieldNames.Contains(text.Name));
        foreach (var name in SpriteKeys)
            if (!entry.M_Sprites.Exists(picture => picture.Name == name))
                entry.M_Sprites.Add(new() { Name = name });
        entry.M_Sprites.RemoveAll(picture => !SpriteKeys.Contains(picture.Name));
    }
}

/// <summary>One chapter.</summary>
public sealed class MissionInfoDataBase
{
    public bool IsMissionStarted;
    public bool IsMissionCompleted = true;
    public int TakenStart;
    public int LevelNumber;
    public List<Texts> M_Names = [];
    public List<M_Sprites> M_Sprites = [];
}

/// <summary>A text by the name of its slot.</summary>
public sealed class Texts
{
    public string Name = "";
    public string Value = "";
}

/// <summary>A picture by the name of its slot.</summary>
public sealed class M_Sprites
{
    public string Name = "";
    public Sprite? Value;
}
