using Duskline.Framework;

namespace quillmoor.uimanager.runtime;

/// <summary>
/// Shorter forms of the calls that show windows, notices and hints, and those that name the template first.
/// </summary>
public sealed partial class KVR_UIManager
{
    public void SpawnPopupWithName(PopupInfo<string> info, PopupActions actions) =>
        SpawnPopupWithName(info, new PopupContent(), actions);

    public void SpawnPopupWithAssetReference(PopupInfo<AssetRef<Template>> info, PopupActions actions) =>
        SpawnPopupWithAssetReference(info, new PopupContent(), actions);

    public KVR_UIElement SpawnPopupWithPrefab(PopupInfo<SceneObject> info, Action? onClosed) =>
        SpawnPopupWithPrefab(info, new PopupContent(), onClosed);

    public void SpawnTextboxWithName(PopupInfo<string> info, float time) =>
        SpawnTextboxWithName(info, new PopupContent(), time);

    public void SpawnDefaultTextbox(string key, float time, LocalizationData localizationData) =>
        SpawnDefaultTextbox(key, time, null, localizationData);

    public void SpawnOnBoarding(
        AssetRef<Template> prefab,
        Vector3 worldPosition,
        Action? desiredAction,
        Rect? buttonRect = null,
        Action<KVR_UIElement>? onPopupSpawned = null,
        Action? onClosed = null,
        float angle = 0,
        LocalizationData? localizationData = null
    ) =>
        SpawnOnBoarding(
            worldPosition,
            desiredAction,
            buttonRect,
            onPopupSpawned,
            onClosed,
            angle,
            localizationData,
            prefab
        );

    public void SpawnOnBoarding(
        AssetRef<Template> prefab,
        Button buttonLogic,
        Action<KVR_UIElement>? onPopupSpawned = null,
        Action? onClosed = null,
        float angle = 0
    ) => SpawnOnBoarding(buttonLogic, onPopupSpawned, onClosed, angle, prefab);

    public bool TrySpawnOnBoarding(
        AssetRef<Template> prefab,
        Button button,
        string playerPrefsKey,
        Action<KVR_UIElement>? onPopupSpawned = null,
        Action? onClosed = null,
        float delay = 0,
        float angle = 0
    ) => TrySpawnOnBoarding(button, playerPrefsKey, onPopupSpawned, onClosed, delay, angle, prefab);

    public bool TrySpawnOnBoardingWithInfo(
        AssetRef<Template> prefab,
        Button button,
        string playerPrefsKey,
        List<string> localizationKeys,
        LocalizationData? localizationData = null,
        Vector2 infoLocalPosition = default,
        Action<KVR_UIElement>? onPopupSpawned = null,
        Action? onClosed = null,
        float delay = 0,
        float angle = 0
    ) =>
        TrySpawnOnBoardingWithInfo(
            button,
            playerPrefsKey,
            localizationKeys,
            localizationData,
            infoLocalPosition,
            onPopupSpawned,
            onClosed,
            delay,
            angle,
            prefab
        );

    public bool TrySpawnOnBoardingInfoStandalone(
        AssetRef<Template> prefab,
        string playerPrefsKey,
        List<string> localizationKeys,
        LocalizationData? localizationData = null,
        Vector3 worldPosition = default,
        Vector2 infoLocalPosition = default,
        Action<KVR_UIElement>? onPopupSpawned = null,
        Action? onClosed = null,
        float delay = 0
    ) =>
        TrySpawnOnBoardingInfoStandalone(
            playerPrefsKey,
            localizationKeys,
            localizationData,
            worldPosition,
            infoLocalPosition,
            onPopupSpawned,
            onClosed,
            delay,
            prefab
        );

    public bool TrySpawnExternalDragOnboarding(
        AssetRef<Template> prefab,
        string onboardingName,
        Vector2 from,
        Vector2 to,
        float time,
        Ease ease,
        List<string>? localizationKeys = null,
        LocalizationData? localizationData = null,
        Action<KVR_UIElement>? onPopupSpawned = null,
        Action? onClosed = null
    ) =>
        TrySpawnExternalDragOnboarding(
            onboardingName,
            from,
            to,
            time,
            ease,
            localizationKeys,
            localizationData,
            onPopupSpawned,
            onClosed,
            prefab
        );
}
