// Stand-ins for classes that are still being written, with what levels call of them.
// Whoever lands the real one deletes its line here in the same commit.
#pragma warning disable CS0067, CS0649, CA1822
namespace Duskline.Game
{
    public sealed class KVR_GameScreenManager : Component { public static KVR_GameScreenManager? Instance; public KVR_UIElement? currentInGame, currentMainMenu; }
    public sealed class KVR_MainMenuButton : Component { public KVR_UIElement? GetSpawnedWindow() => null; }
    public sealed class KVR_MainMenuButtonsController : Component { public static KVR_MainMenuButtonsController? Instance; public Dictionary<string, KVR_MainMenuButton> Buttons = []; }
    public sealed class InventoryMenu : Component { public void Initialize(string s) { } public void OpenTab(string s) { } public NotebookList? notebookList; }
    public sealed class NotebookList : Component { public void OpenLatestNote() { } }
    public sealed class NoteBookManager : Component { public static NoteBookManager? Instance; public bool HasAnyNoteToUnlock() => false; public void UnlockNewTextFromOrder() { } }
    public sealed class KVR_InventoryUIManager : Component { public void ShowCurrencyUI(string s) { } public void HideCurrencyUI(string s) { } }
    public sealed class InventoryBridge : Component { public static InventoryBridge? Instance; public KVR_InventoryUIManager? inventoryUIManager; public KVR_InventoryManager? inventoryManager; public KVR_LevelUpManager? levelUpManager; }
    public sealed class GunItem : KVR_StatItem { }
    public sealed class Gun : Component { public GunItem? GunItem; }
    public sealed class Reticle : Component { }
    public sealed class EquipmentManager : Component { public static EquipmentManager? Instance; public Reticle? Reticle; public List<Gun> currentGunInfos = []; public void SpawnSlottedGuns() { } public void AddTemporaryBullets() { } public void SpawnAndSetupTempGun(GunItem g) { } }
    public sealed class GoPointAndShot : Component { public bool LeftCover, RightCover, Crouch, Standing; }
    public sealed class AutoAssigner : Component { public SceneObject? CoverPoint; }
    public sealed class EnemyCostumizer : Component { public enum ReadyEnemyCharacter { None } public ReadyEnemyCharacter readyEnemyCharacter; public void ChangeCharacter() { } }
    public sealed class EnemyController : Component
    {
        public static bool DisableAllEnemyDamage;
        public bool _isDead; public KVR_Health? _health; public Animator? _animator; public PathFollower? _agent; public GoPointAndShot? _goPointAndShot; public AutoAssigner? _autoAssigner;
        public (int, int) spawnerTriggerInfo; public SceneEvent EnemyDeadEvent = new(), EnemyDestroyedEvent = new();
        public void GetDamage(Vector3 d, Vector3 p, float a) { } public void Initilize(EnemyLevelManager m) { } public void AssignManualTarget(SceneObject o) { } public void OnDestinationReached(Action a) { } public void DestroyThis() { }
    }
    public sealed class EnemyLevelManager : Component
    {
        public List<PlayerTrigger> _playerTrigger = []; public List<EnemyController> _allEnemyList = [];
        public bool IsLastChestTrigger(PlayerTrigger? t) => false; public void AddHostage(HostageController h) { } public void RemoveHostage(HostageController h) { } public void SetOutlineWidths(float w) { }
    }
    public sealed class CameraFollower : Component { public float ySmoothTime, CacheYSmoothTime; }
    public sealed class PlayerManager : Component
    {
        public enum GunType { Pistol, Rifle, Sniper }
        public static event Action? SlowMotionStartEvent, SlowMotionFinishEvent;
        public GunType currentGunType; public bool IsPlayerSpawned, isLastBulletFired, isInTrigger, isMovingToNextPoint, isThirstCritical; public int _playerTriggerIndex, _lastPlayerTriggerIndex, _TotalKillsInLevel;
        public Action<PlayerTrigger>? OnEnteredTriggerAction; public SceneObject? StartPoint, HostagePoint; public Camera? _mainCamera; public CameraBrain? _cameraBrain; public VirtualCamera? PlayerFollowCamera;
        public KVR_Health? _health; public Collider? _playerCollider; public Animator? _animator; public PathFollower? _agent; public CameraFollower? _cameraFollower; public Gun? CurrentGun; public PlayerTrigger? CurrentPlayerTrigger;
        public void PlaceCharacter() { } public void PlayPressed() { } public void GoNextPoint() { } public void Revive() { } public void Reload() { } public void SetPressing(bool b) { } public void CancelZoomOut() { } public void ZoomOutDelay() { }
        public void StartStatusDrain() { } public void StopStatusDrain() { } public void ActivateCameraNoise(bool b) { } public void AssignCurrentFpsCamFunc(VirtualCamera? c) { } public void SetIsInTrigger(bool b) { } public void LevelCompleted() { }
        public void DoSomethingAfterCheckpoint(Action a) { } public void ForceToCheckPoint(Vector3 p) { } public void UpdateKillInfoUI() { }
    }
}
