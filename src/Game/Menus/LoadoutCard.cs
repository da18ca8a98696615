namespace Duskline.Game;

/// <summary>A gun that the soldier takes into the next fight. A tap leads to all his guns.</summary>
public sealed class LoadoutCard : Component
{
    /// <summary>Which of his guns; the card is hidden while he has none there.</summary>
    public int slot;

    /// <summary>All that one sees of the card.</summary>
    public SceneObject? face;
    public Text? title;
    public Text? level;
    public Image? picture;

    /// <summary>Shown while the player can pay for its next level.</summary>
    public SceneObject? upgrade;

    protected override void Awake() => Get<Button>().OrNull()?.OnClick.Add(OpenInventory);

    protected override void OnEnable()
    {
        face.OrNull()?.SetActive(false);
        Run(ShowWhenThere());
    }

    IEnumerator<Wait> ShowWhenThere()
    {
        yield return Wait.Until(static () => EquipmentManager.Instance.OrNull() is { currentGunInfos.Count: > 0 });
        if (!EquipmentManager.Instance!.GetSlottedGun(slot, out var gun))
            yield break;
        face.OrNull()?.SetActive(true);
        if (title.Alive())
            title.Text = KVR_ItemDatabaseConfig.Instance?.LocalizeItemName(gun!.Name, title) ?? gun!.Name;
        int reached = KVR_InventoryInstance.Instance.OrNull()?.DefaultInventory?.GetItemEntry(gun!.Name)?.currentLevel ?? 1;
        if (level.Alive())
            KVR_LocalizationManager.Instance.OrNull()?.GetLocalizedValueAndAddLocalizeComponent(
                "UI_GunLevel",
                level,
                new Dictionary<string, string> { ["level"] = reached.ToString() }
            );
        if (picture.Alive())
            picture.Sprite = gun!.Icon;
        upgrade.OrNull()?.SetActive(GameManager.Instance.OrNull()?.IsUpgradable(gun) == true);
    }

    static void OpenInventory() =>
        KVR_MainMenuButtonsController.Instance.OrNull()?.Buttons.GetValueOrDefault("M_Inventory").OrNull()?.ButtonClicked();
}
