/*
 * Passes the finished values to scene listeners, event subscribers and registered components, and
 * takes in those who want them. HandOut is the last step of FetchAllRemoteConfigs, after
 * remoteConfigValues is built. The flag isRemoteConfigReady separates two ways to register: before
 * it is set, an asset or component waits for the hand-out; afterwards it gets the values during
 * the call that registers it.
 */
using Duskline.Framework;

namespace quillmoor.remotemanager.runtime;

/// <summary>Who gets the values, and when.</summary>
public sealed partial class KVR_RemoteManager
{
    void HandOut()
    {
        onRemoteConfigComplete.Raise(remoteConfigValues);
        // One by one: a subscriber that fails must not keep the values from the others.
        foreach (var subscriber in Delegate.EnumerateInvocationList(onRemoteConfigCompleteEvent))
            try
            {
                subscriber(remoteConfigValues);
            }
            catch (Exception e)
            {
                Config.DebugLogException(e);
            }
        // Also reaches a component that a subscriber above has just registered: the flag was still
        // false then, and its new handler wasn't in the list being enumerated.
        ApplyRemoteValuesToAllBehaviours();
        isRemoteConfigReady = true;

        if (KVR_GameSettings.Instance.Alive())
            KVR_GameSettings.Instance.SetIsRemoteConfigInitialized(true);
        else
            Config.DebugLog(
                "It is required to have KVR_GameSettings in the scene to set remote config initialized state "
                    + "but It could work without it."
            );
        // Tells whether any provider answered. Even with a count of 0, the local values have been
        // handed out above.
        if (remoteConfigs.Count > 0)
            Config.DebugLog(
                $"{Who} FetchAllRemoteConfigs Remote configs fetched and merged: {remoteConfigs.Count}"
            );
        else
            Config.DebugLogError(
                $"{Who} FetchAllRemoteConfigs No remote configs fetched. Is the right provider selected?"
            );
    }

    void ApplyRemoteValuesToAllBehaviours()
    {
        Config.DebugLog(
            $"[RemoteParameter] Applying remote values to {registeredBehaviours.Count} registered behaviours"
        );
        // A copy, because a component may register or unregister others while it applies its
        // values. Destroyed ones can still be in the list and are passed over.
        foreach (var behaviour in registeredBehaviours.ToArray())
            if (behaviour.Alive())
            {
                Config.DebugLog($"[RemoteParameter] Applying to {behaviour.GetType().Name}");
                behaviour.ApplyRemoteValues(remoteConfigValues);
            }
    }

    void AutoRegisterParameterAssets()
    {
        // The whole tree includes the folders that are asked first; each asset is registered once.
        var known = new HashSet<KVR_RemoteParameterAsset>();
        foreach (var folder in (string[])["Config", "Settings", "Data", ""])
        foreach (var asset in Assets.All<KVR_RemoteParameterAsset>(folder))
            if (known.Add(asset))
            {
                Config.DebugLog($"[RemoteParameter] Auto-registering {asset.Name}");
                RegisterParameterAsset(asset);
            }
    }

    /// <summary>
    /// Doesn't look for an earlier subscription, so an asset should be registered once;
    /// AutoRegisterParameterAssets sees to that with its set.
    /// </summary>
    public void RegisterParameterAsset(KVR_RemoteParameterAsset? asset)
    {
        if (asset is null)
            return;
        onRemoteConfigCompleteEvent += asset.ApplyRemoteParameters;
        // An asset that comes late has missed the event, so it is served here; its subscription
        // still counts for a later hand-out.
        if (isRemoteConfigReady)
            asset.ApplyRemoteParameters(remoteConfigValues);
    }

    /// <summary>The component gets its values now, or as soon as they are in.</summary>
    public void RegisterBehaviour(KVR_RemoteParameterBehaviour? behaviour)
    {
        // A second registration is ignored, or the component would get a second handler on the
        // event.
        if (!behaviour.Alive() || registeredBehaviours.Contains(behaviour))
            return;
        registeredBehaviours.Add(behaviour);
        var name = behaviour.GetType().Name;
        if (isRemoteConfigReady)
        {
            Config.DebugLog($"[RemoteParameter] Applying remote values to {name} (remote already loaded)");
            behaviour.ApplyRemoteValues(remoteConfigValues);
            // No handler is needed here: a later hand-out finds the component through
            // registeredBehaviours.
            return;
        }
        Config.DebugLog($"[RemoteParameter] Registered {name}, waiting for remote config...");
        onRemoteConfigCompleteEvent += values =>
        {
            // Asked when the values arrive, not at registration, since the component may have been
            // destroyed while it waited.
            if (behaviour.Alive())
                behaviour.ApplyRemoteValues(values);
        };
    }

    public void UnregisterBehaviour(KVR_RemoteParameterBehaviour behaviour) =>
        registeredBehaviours.Remove(behaviour);
}
