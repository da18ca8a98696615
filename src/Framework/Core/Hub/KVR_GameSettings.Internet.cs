using Duskline.Framework;

namespace quillmoor.bridge;

/// <summary>
/// The overlay that covers the game while a required connection is missing, and the asset service.
/// </summary>
public sealed partial class KVR_GameSettings
{
    SceneObject? internetCheckObject;
    bool isOverlayComing;

    IEnumerator<Wait> WatchInternet()
    {
        while (true)
        {
            yield return Wait.For(CheckInternet());
            yield return Wait.Seconds(GameSettingsManager?.internetCheckInterval ?? 20);
        }
    }

    IEnumerator<Wait> CheckInternet()
    {
        var address = GameSettingsManager?.internetCheckAddress ?? "";
        using var call = Web.Send(new WebRequest(address, WebMethod.Head) { TimeOut = 5 });
        yield return Wait.For(call);
        if (call.Succeeded)
        {
            World.Destroy(internetCheckObject);
            internetCheckObject = null;
            isOverlayComing = false;
            yield break;
        }
        Log.Warning("No internet connection detected.");
        // One at a time, also while the first is still loading: a second one would never go away.
        if (!internetCheckObject.Alive() && !isOverlayComing)
            ShowNoInternet();
    }

    void ShowNoInternet()
    {
        isOverlayComing = GameSettingsManager?.AR_NoInternetPrefab.IsSet ?? false;
        SpawnWithAddressable(
            GameSettingsManager?.AR_NoInternetPrefab ?? default,
            overlay =>
            {
                if (!isOverlayComing)
                {
                    World.Destroy(overlay); // the connection came back meanwhile
                    return;
                }
                isOverlayComing = false;
                internetCheckObject = overlay;
                overlay.SetActive(true);
            },
            () => isOverlayComing = false
        );
    }

    /// <summary>Makes a copy of a template and hands it over when it is ready.</summary>
    public void SpawnWithAddressable(AssetRef<Template> reference, Action<SceneObject>? onSpawned) =>
        SpawnWithAddressable(reference, onSpawned, null);

    static void SpawnWithAddressable(
        AssetRef<Template> reference,
        Action<SceneObject>? onSpawned,
        Action? onFailed
    )
    {
        if (!reference.IsSet)
        {
            DebugKVR.LogError("The no-internet overlay AR_NoInternetPrefab is not set", Category);
            return;
        }
        Assets.InstantiateAsync(reference).Completed += answer =>
        {
            if (answer.Result.Alive())
                onSpawned.Raise(answer.Result);
            else
            {
                DebugKVR.LogError(answer.Error ?? "Nothing was made", Category);
                onFailed.Raise();
            }
        };
    }

    static bool areAssetsReady;

    [LoadHook(When.BeforeFirstScene)]
    static void InitializeAddressables()
    {
        if (
            KVR_ConfigUtility.LoadConfig<KVR_GameSettingsManager>()
            is not { InitializeAddressableInStart: true }
        )
            return;
        // Loading the settings has opened the content: there is nothing more to wait for.
        Say("Initializing the asset service");
        areAssetsReady = true;
        Say("The asset service is ready");
    }
}
