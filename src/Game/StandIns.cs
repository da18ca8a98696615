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
    public sealed class Reticle : Component { }
    public sealed class AnimOptions { public float Delay, Duration; public Ease Ease; }
    public sealed class Targetable : Component { }
    public sealed class CharacterReferences : Component
    {
        public SceneObject? head, body, rightHand, leftHand, helmetsParent;
        public AimController? aimController; public ArmIK? armIK; public AimIK? aimIK; public LookAtIK? lookAtIk; public Animator? animator;
    }
    public sealed class CharacterAssigner : Component { public bool assigned; public CharacterReferences? characterReferences; }
    public sealed class CameraFollower : Component { public float ySmoothTime, CacheYSmoothTime; }
    public sealed class PlayerManager : Component
    {
        public static event Action? SlowMotionStartEvent, SlowMotionFinishEvent, PlayerGunAssignEvent, DoorKickEvent;
        public bool LastBulletMoving, _canShootable; public SceneObject? playerGo; public CharacterAssigner? characterAssigner; public int _TotalKills;
        public float hitPauseDragTarget = 30, hitPauseAngularDragTarget = 100; public AnimOptions hitPauseInAnim = new(), hitPauseInGunAnim = new();
        public void OutFromSlowMotion() { } public void SlowMotionFinish() { } public void GetDamageFromEnemy(SceneObject shooter, float damage) { }
        public GunType currentGunType; public bool IsPlayerSpawned, isLastBulletFired, isInTrigger, isMovingToNextPoint, isThirstCritical; public int _playerTriggerIndex, _lastPlayerTriggerIndex, _TotalKillsInLevel;
        public Action<PlayerTrigger>? OnEnteredTriggerAction; public SceneObject? StartPoint, HostagePoint; public Camera? _mainCamera; public CameraBrain? _cameraBrain; public VirtualCamera? PlayerFollowCamera;
        public KVR_Health? _health; public Collider? _playerCollider; public Animator? _animator; public PathFollower? _agent; public CameraFollower? _cameraFollower; public Gun? CurrentGun; public PlayerTrigger? CurrentPlayerTrigger;
        public void PlaceCharacter() { } public void PlayPressed() { } public void GoNextPoint() { } public void Revive() { } public void Reload() { } public void SetPressing(bool b) { } public void CancelZoomOut() { } public void ZoomOutDelay() { }
        public void StartStatusDrain() { } public void StopStatusDrain() { } public void ActivateCameraNoise(bool b) { } public void AssignCurrentFpsCamFunc(VirtualCamera? c) { } public void SetIsInTrigger(bool b) { } public void LevelCompleted() { }
        public void DoSomethingAfterCheckpoint(Action a) { } public void ForceToCheckPoint(Vector3 p) { } public void UpdateKillInfoUI() { }
    }
}
