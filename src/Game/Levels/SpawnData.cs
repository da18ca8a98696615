namespace Duskline.Game;

/// <summary>One soldier who comes when the player reaches a stop.</summary>
public class SpawnData
{
    [AssetKey(typeof(Template))] public string prefabName = "";
    public EnemyCostumizer.ReadyEnemyCharacter ReadyEnemyCharacter;

    /// <summary>Where he appears. Without it he comes from beside his cover.</summary>
    public SceneObject? SpawnPoint;

    /// <summary>Where he runs.</summary>
    public SceneObject? CoverPoint;
    public float SpawnDelay = 0.5f;
    public bool Right;
    public bool Left;
    public bool Crouch;

    // For tools that build levels.

    public virtual void CreateCoverPoint(
        SceneObject root,
        Template? template,
        int index,
        string initialGhostPoseName,
        bool isEnemy,
        string forceName = ""
    )
    {
        if (CoverPoint.Alive())
            return;
        CoverPoint = CreatePoint(root, template, "CoverPoint", index, isEnemy, forceName);
        CoverPoint.LocalEuler = new(0, isEnemy ? 180 : 0, 0);
    }

    public virtual void CreateSpawnPoint(
        SceneObject root,
        Template? template,
        int index,
        bool isEnemy,
        string forceName = ""
    )
    {
        if (SpawnPoint.Alive())
            return;
        SpawnPoint = CreatePoint(root, template, "SpawnPoint", index, isEnemy, forceName);
        SpawnPoint.LocalEuler = default;
    }

    public virtual void CreateGameObjects(
        SceneObject root,
        Template? spawnPointTemplate,
        Template? coverPointTemplate,
        int index,
        string initialGhostPoseName,
        bool isEnemy,
        string forceName = ""
    )
    {
        CreateSpawnPoint(root, spawnPointTemplate, index, isEnemy, forceName);
        CreateCoverPoint(root, coverPointTemplate, index, initialGhostPoseName, isEnemy, forceName);
    }

    static SceneObject CreatePoint(
        SceneObject root,
        Template? template,
        string kind,
        int index,
        bool isEnemy,
        string forceName
    )
    {
        var point = template is null ? World.New(kind) : World.Clone(template, root);
        point.Name = $"{kind}: {(isEnemy ? "Enemy" : "Friendly")} {index}";
        if (forceName != "")
            point.Name += $"({forceName})";
        point.LocalPosition = default;
        if (!isEnemy)
            point.GetInChildren<MaterialChanger>(inactive: true).OrNull()?.Change(0);
        return point;
    }
}

/// <summary>An enemy or an ally who comes once.</summary>
public class EnemySpawnerData : SpawnData
{
    /// <summary>Shot at before anybody else. A soldier shoots back.</summary>
    public SceneObject? manualTarget;
}

/// <summary>Allies who keep coming to the same place.</summary>
public class EnemyWaveSpawnData : SpawnData
{
    public float SpawnInterval = 5;
}

/// <summary>A place that one of a wave holds at a time.</summary>
public sealed class WaveCoverPoint : Component
{
    /// <summary>An enemy of a wave ducks here.</summary>
    public bool Crouch;

    [State] public bool isOccupied;

    /// <summary>Somebody is on his way.</summary>
    [State] public bool willBeOccupied;

    public void Queued() => willBeOccupied = true;

    public void UnQueued() => willBeOccupied = false;

    public void Occupy() => isOccupied = true;

    public void Unoccupy() => isOccupied = willBeOccupied = false;
}
