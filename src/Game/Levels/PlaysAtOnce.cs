using quillmoor.uimanager.runtime;

namespace Duskline.Game;

/// <summary>For work on levels: play begins without menu and screens.</summary>
public sealed class PlaysAtOnce : Component
{
    public AssetRef<Template> Hud;

    protected override void Start() => Run(Begin());

    IEnumerator<Wait> Begin()
    {
        yield return Wait.Until(static () => GameManager.Instance.OrNull() is { enemyLevelManagerAssigned: true });
        var holder = World.New("Screens");
        holder.SetActive(false);
        var screens = holder.Add<KVR_GameScreenManager>();
        screens.enableStartScreen = false;
        holder.SetActive(true);
        KVR_UIManager.Instance!.SpawnPopupWithAssetReference(Hud, null, hud => screens.currentInGame = hud);
        GameManager.Instance!._playerManager.OrNull()?.PlaceCharacter();
        GameManager.Instance.Play();
    }
}
