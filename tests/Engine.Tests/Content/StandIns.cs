/*
 * Gives the example files the component and asset classes they name, so that tests can load and
 * check them. Nearly everything here is plain data that content fills by field name and type; an
 * initial value stays where a file writes nothing. Names of classes, fields and enum members are
 * part of the format, so renaming one means changing the example files and the expected messages
 * as well.
 */
namespace Duskline.Engine.Tests.Content;

// Small copies of the game's classes, with the fields that the example files set.

sealed class KVR_UIElement : Component
{
    public enum Closing
    {
        Destroy,
        Disable,
    }

    public sealed class Opening
    {
        /// <summary>
        /// False until written; the HUD test expects true, so that value has to come from the file,
        /// as does its time of 0.2 instead of 1.
        /// </summary>
        public bool fade;
        public float time = 1;
        public bool zoom = true;
    }

    /// <summary>
    /// Destroy is the first member and so the default; a screen that is to be kept must say
    /// Disable.
    /// </summary>
    public Closing closeAction;
    public Opening OpenAnimation = new();
    public List<TextBase> texts = [];
    public List<Button> buttons = [];
    /// <summary>
    /// Found by position and may hold null: the HUD has objects at 0 and 4 with gaps between.
    /// </summary>
    public List<SceneObject> gameObjects = [];
    public List<Slider> sliders = [];
}

sealed class AutoAssigner : Component
{
    public EnemyController? enemyController;
    public SceneObject? Rifle,
        CoverPoint;
}

sealed class KVR_Diffuculty : Asset
{
    /// <summary>
    /// A whole number; a word such as "hard" is reported as a mistake.
    /// </summary>
    public int GameDifficulty;
}

sealed class KVR_Health : Component
{
    public KVR_Diffuculty? Difficulty;
    public bool ResetOnStart;
    /// <summary>
    /// Carries no value, so an authored call on it must write the arguments it needs, as in
    /// Lamp.SetActive(true).
    /// </summary>
    public SceneEvent AfterInitialized = new();
}

sealed class GoPointAndShot : Component
{
    public float Speed,
        ShotTime;
}

sealed class EnemyController : Component
{
    /// <summary>
    /// [Authored] opens a private field to content. The read-only properties below let tests see
    /// the result.
    /// </summary>
    [Authored]
    PathFollower? _agent;

    [Authored]
    Layers _HitEffectMask;

    /// <summary>
    /// Content that points to an object here gets that object's Collider; an object without one is
    /// a mistake.
    /// </summary>
    public List<Collider> Ragdoll = [];
    public KVR_AudioPlay? DeadSound;
    public SceneEvent<int> EnemyDeadEvent = new();

    /// <summary>
    /// [State] keeps content out: a file that sets this field is told that play fills it.
    /// </summary>
    [State]
    public bool isDead;

    public PathFollower? Agent => _agent;
    public Layers Mask => _HitEffectMask;
}

sealed class KVR_AudioPlay : Asset
{
    public List<Noise> clips = [];
    public float[] volume = [1, 1],
        pitch = [1, 1];
    public bool _3DAudios;
    public float _MinDistance;
}

sealed class Noise : Asset;

sealed class Gun : Component
{
    public int magazineSize;
    public float fireRate;
    public SceneObject? muzzle,
        grip_L;
}

sealed class PlayerTrigger : Component
{
    public sealed class SpawnData
    {
        /// <summary>
        /// Holds the template's key as text, such as "people/soldier", and not the loaded template.
        /// </summary>
        [AssetKey(typeof(Template))]
        public string prefabName = "";
        public string ReadyEnemyCharacter = "";
        public SceneObject? SpawnPoint,
            CoverPoint;
        public float SpawnDelay;
        public bool Crouch;
    }

    public bool ExtraEnemiesSpawn,
        DisableDeadList,
        Cover,
        Left,
        Chest;
    public float CameraXPosition;
    public SceneObject? MovePoint,
        CameraPivotPoint;
    public VirtualCamera? RifleCamera;
    public List<SpawnData> _enemySpawnerDatas = [];
}

sealed class EnemyLevelManager : Component;

sealed class Environment : Component
{
    public enum Way
    {
        /// <summary>
        /// First member, so a spawn point that names no direction gets Back.
        /// </summary>
        Back,
        Front,
    }

    public sealed class SpawnPoint
    {
        public SceneObject? Point;
        public Way Direction;
    }

    public SceneObject? PlayerSpawnPosition;
    public EnemyLevelManager? EnemyLevelManager;
    public SpawnPoint[] spawnPoints = [];
}

sealed class EnvironmentManager : Component
{
    /// <summary>
    /// A struct: reading an item of levelList gives a copy, so a change has to be stored back into
    /// the list. ID is null until it is filled.
    /// </summary>
    public struct Level
    {
        public string ID;
        public AssetRef<Template> EnvironmentPrefabRef;
    }

    public SceneObject? startPoint;
    public List<Level> levelList = [];
}

sealed class GunItem : Asset
{
    public enum Group
    {
        /// <summary>
        /// First member, so an item without a written category counts as Money.
        /// </summary>
        Money,
        Other,
    }

    public sealed class Stat
    {
        public float StartingValue,
            MaxValue;
    }

    public Sprite? Icon;
    public Group Category;
    public string OtherCategory = "",
        GunType = "";
    public bool unlockedByDefault;
    public Template? prefab;
    public Dictionary<string, Stat> Stats = [];
}

sealed class InitializationProfile : Asset
{
    public sealed class Step
    {
        public string _id = "",
            _scriptTypeName = "";
        public bool _isCritical;
        public float _timeoutSeconds;
    }

    public int _maxParallelism;
    public List<Step> _steps = [];
}
