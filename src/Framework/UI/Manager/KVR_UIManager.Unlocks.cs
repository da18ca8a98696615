using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>
/// Shows what the player has just earned, one thing after the other: its picture jumps from a screen of its
/// own to the place where it lives from now on.
/// </summary>
public sealed partial class KVR_UIManager
{
    public bool showUnlockScreenInEditor;

    /// <summary>Text 0 is the name, node 0 the place of what was earned.</summary>
    public AssetRef<Template> unlockScreenPrefab;

    /// <summary>Shows a mere picture as its image 0.</summary>
    public AssetRef<Template> defaultUnlockablePrefab;

    /// <summary>Where it lands.</summary>
    public AssetRef<Template> unlockableReachedVFX;
    public bool autoCloseUnlockScreen;
    public float autoCloseUnlockScreenTime = 3;
    public float unlockableMoveDelay;
    public float unlockablJumpPower = 500;
    public int unlockableNumberOfJumps = 1;
    public float unlockableMoveDuration = 0.65f;
    public Ease unlockableMoveEase = Ease.OutQuad;
    public float unlockableScaleDelay;
    public float unlockableScaleDuration = 0.2f;
    public Ease unlockableScaleEase = Ease.InBack;

    readonly Queue<UnlockQueueItem> unlockQueue = [];
    bool isUnlocking;

    /// <summary>What flies to its place, or waits for that.</summary>
    KVR_UIElement? unlocked;

    sealed record UnlockQueueItem(
        string Name,
        AssetRef<Template> Unlockable,
        Sprite? Sprite,
        SceneObject MoveTarget,
        SceneObject? Parent,
        Action<KVR_UIElement>? OnUnlockScreenSpawned,
        Action<KVR_UIElement>? OnUnlockableMoveEnded
    )
    {
        public bool WasShown => PlayerPrefsKVR.GetBool(UnlockKey(Name), false);
    }

    static string UnlockKey(string name) => $"KVRU_{name}_Unlocked";

    /// <summary>He has found it by himself: <see cref="Unlock"/> has no news for him.</summary>
    public static void NoteUnlockSeen(string name) => PlayerPrefsKVR.SetBool(UnlockKey(name), true);

    /// <summary>Once ever for each name.</summary>
    public void Unlock(
        string name,
        Sprite? unlockableSprite,
        SceneObject moveTarget,
        SceneObject? parent = null,
        Action<KVR_UIElement>? onUnlockScreenSpawned = null,
        Action<KVR_UIElement>? onUnlockableMoveEnded = null
    ) =>
        Unlock(
            new(
                name,
                defaultUnlockablePrefab,
                unlockableSprite,
                moveTarget,
                parent,
                onUnlockScreenSpawned,
                onUnlockableMoveEnded
            )
        );

    public void Unlock(
        string name,
        AssetRef<Template> unlockablePrefab,
        SceneObject moveTarget,
        SceneObject? parent = null,
        Action<KVR_UIElement>? onUnlockScreenSpawned = null,
        Action<KVR_UIElement>? onUnlockableMoveEnded = null
    ) =>
        Unlock(
            new(
                name, unlockablePrefab, null, moveTarget, parent, onUnlockScreenSpawned, onUnlockableMoveEnded
            )
        );

    void Unlock(UnlockQueueItem item)
    {
        if (
            !showUnlockScreenInEditor
            && Here.Hub?.GameSettingsManager?.EditorMode == true
        )
            return;
        if (item.WasShown)
            return;
        unlockQueue.Enqueue(item);
        if (unlockQueue.Count == 1)
            Run(ProcessUnlockQueue());
    }

    /// <summary>One after the other, and never over a fight.</summary>
    IEnumerator<Wait> ProcessUnlockQueue()
    {
        while (unlockQueue.Count > 0)
        {
            yield return Wait.Until(() => !isUnlocking && IsMenuFree);
            if (!unlockQueue.TryDequeue(out var item) || item.WasShown)
                continue;
            isUnlocking = true;
            ShowUnlockScreen(item);
        }
    }

    void ShowUnlockScreen(UnlockQueueItem item) =>
        SpawnPopup(
            new(unlockScreenPrefab.Key, item.Parent),
            new([item.Name]),
            default,
            screen => SpawnUnlockable(item, screen),
            new(defaultValue: item.Name),
            () => isUnlocking = false
        );

    void SpawnUnlockable(UnlockQueueItem item, KVR_UIElement screen) =>
        SpawnPopup(
            new(item.Unlockable.Key, screen.transforms[0]),
            new(null, item.Sprite is null ? null : [item.Sprite]),
            default,
            unlockable =>
            {
                unlocked = unlockable;
                // A quick tap may have closed the screen while this was loading.
                if (!screen.Alive() || screen.isClosing)
                {
                    Fly(item, screen, unlockable);
                    return;
                }
                screen.PreCloseAction.Add(() => Fly(item, screen, unlockable));
                if (autoCloseUnlockScreen)
                    CloseByItself(screen);
                screen.UIElements.Add(unlockable);
                item.OnUnlockScreenSpawned.Raise(screen);
            },
            null,
            () =>
            {
                screen.ForceClose();
                isUnlocking = false;
            }
        );

    /// <summary>It has landed, or went with whatever it hung on: the next one may come.</summary>
    void ForgetUnlocked(KVR_UIElement ui)
    {
        if (ui == unlocked)
            (isUnlocking, unlocked) = (false, null);
    }

    void CloseByItself(KVR_UIElement screen)
    {
        foreach (var button in screen.closeButtons)
        {
            button.OnClick.Remove(screen.ForceClose);
            button.Object.SetActive(false);
        }
        screen.DestroyTimer(autoCloseUnlockScreenTime);
    }

    void Fly(UnlockQueueItem item, KVR_UIElement screen, KVR_UIElement unlockable)
    {
        if (unlockable.Get<Rect>() is not { } rect)
            return;
        unlockable.SetTransform(defaultPopupParent.OrNull());
        unlockable.AddCanvasComponent(screen.GetOrder() + 1); // over the screen that fades
        var way = WayTo(item.MoveTarget, unlockable.Object);
        Tween
            .JumpAnchored(
                rect,
                rect.At + way,
                unlockablJumpPower,
                unlockableNumberOfJumps,
                unlockableMoveDuration
            )
            .Ease(unlockableMoveEase)
            .Delay(unlockableMoveDelay)
            .RealTime()
            .OnComplete(() => Land(item, unlockable));
    }

    Vector2 WayTo(SceneObject target, SceneObject from)
    {
        if (!target.Alive())
            return default;
        var place = target.Position;
        if (target.Get<Rect>() is { } rect)
            place = rect.Centre;
        else if (mainCamera is { } camera)
            place = camera.WorldToScreen(place);
        var (there, here) = (place, from.Position);
        if (from.Parent.OrNull() is { } parent)
            (there, here) = (parent.ToLocal(there), parent.ToLocal(here));
        return new(there.X - here.X, there.Y - here.Y);
    }

    void Land(UnlockQueueItem item, KVR_UIElement unlockable)
    {
        item.OnUnlockableMoveEnded.Raise(unlockable);
        NoteUnlockSeen(item.Name);
        var home = unlockable.Object;
        Tween
            .Scale(home, 0, unlockableScaleDuration)
            .Ease(unlockableScaleEase)
            .Delay(unlockableScaleDelay)
            .RealTime()
            .OnComplete(() => World.Destroy(home));
        if (unlockableReachedVFX.IsSet)
            Assets.InstantiateAsync(unlockableReachedVFX, home.Parent, (home.Position, Quaternion.Identity));
    }
}
