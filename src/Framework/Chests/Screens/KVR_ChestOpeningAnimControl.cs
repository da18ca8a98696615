namespace quillmoor.chestsytem.runtime;

/// <summary>
/// Moves the chest on the opening screen. Its clips report back: the drop ends with
/// <see cref="SetCanClick"/>, the opening with <see cref="ChestOpened"/>.
/// </summary>
public sealed class KVR_ChestOpeningAnimControl : Component
{
    public Animator? animator;

    // Triggers of the animator.
    public string dropChestAnimName = "Drop";
    public string clickChestAnimName = "Turn";
    public string openChestAnimName = "Open";

    /// <summary>For each rarity, the commonest first. None: <see cref="animator"/> serves them all.</summary>
    public List<Animator> looks = [];

    [State]
    public KVR_ChestSystem? chestSystem;

    [State]
    public List<Content> chestContent = [];

    [State]
    public SceneObject? chestTransform;

    public SceneEvent DropEvent = new();
    public SceneEvent DropTouchEvent = new();
    public SceneEvent TurnEvent = new();
    public SceneEvent ReadyToOpenEvent = new();
    public SceneEvent OpenEvent = new();
    public SceneEvent ChestCoverOpenEvent = new();

    public void Initialize(
        KVR_ChestSystem chestSystem,
        List<Content> chestContent,
        SceneObject? chestTransform
    )
    {
        this.chestSystem = chestSystem;
        this.chestContent = chestContent;
        this.chestTransform = chestTransform;
    }

    /// <summary>Shows the chest of this rarity and no other.</summary>
    public void Show(KVR_ChestsManager.Rarity rarity)
    {
        if (looks.Count == 0)
            return;
        animator = looks[Math.Clamp((int)rarity, 0, looks.Count - 1)];
        foreach (var look in looks)
            look.Object.SetActive(look == animator);
    }

    public void DropChest() => Play(DropEvent, dropChestAnimName);

    /// <summary>It has touched the ground.</summary>
    public void DropTouchGroundChest() => DropTouchEvent.Raise();

    /// <summary>It lies still: the player may tap it.</summary>
    public void SetCanClick() => chestSystem.OrNull()?.SetCanClick();

    public void TurnChestAround() => Play(TurnEvent, clickChestAnimName);

    public void ChestReadyToOpen() => ReadyToOpenEvent.Raise();

    public void OpenChest() => Play(OpenEvent, openChestAnimName);

    /// <summary>The lid springs open.</summary>
    public void ChestCoverOpenFunc() => ChestCoverOpenEvent.Raise();

    public void ChestOpened() => chestSystem.OrNull()?.ChestOpenAnimCompleted();

    void Play(SceneEvent moment, string trigger)
    {
        moment.Raise();
        animator.OrNull()?.SetTrigger(trigger);
    }
}
