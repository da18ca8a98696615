/*
 * Asks the providers for the values of all parameter lists and works out which value is in force
 * for each parameter. InitializeProviders has to run before FetchAllRemoteConfigs, which asks only
 * providers that are registered. The answers are merged by name into remoteConfigs;
 * UpdateRemoteParameters then walks the local lists, takes the remote or the local value for each
 * entry, and HandOut passes the result on. Because the local lists lead, a remote name that none
 * of them declares never gets into remoteConfigValues.
 */
using Duskline.Framework;

namespace quillmoor.remotemanager.runtime;

/// <summary>Asking the providers, merging their answers, and building the values in force.</summary>
public sealed partial class KVR_RemoteManager
{
    public void RegisterProvider(IRemoteConfigProvider provider)
    {
        // Only the same object is turned away here. Of two providers with one ProviderName,
        // FindProvider returns the one registered first.
        if (!providers.Contains(provider))
            providers.Add(provider);
    }

    /// <summary>One provider of each kind that the lists name, started one after another.</summary>
    public async Task InitializeProviders(
        IReadOnlyDictionary<List<KVR_MyValues>, KVR_MyValues.MYProvider> lists,
        CancellationToken token
    )
    {
        // A provider registered beforehand is kept in place of a new one. For a kind that Make
        // doesn't know, such as AdMediation, nothing is added.
        foreach (var kind in lists.Values)
            if (FindProvider(kind) is null && Make(kind) is { } made)
                RegisterProvider(made);
        Config.DebugLog($"{Who} InitializeProviders Providers registered: {providers.Count}");
        // Goes over a copy, since the list may grow during an await and a changed list can't be
        // enumerated further. If one provider throws, the later ones aren't started and the fetch
        // doesn't begin.
        foreach (var provider in providers.ToArray())
        {
            token.ThrowIfCancellationRequested();
            await provider.Initialize();
        }
        Config.DebugLog($"{Who} InitializeProviders Providers Initialized: {providers.Count}");
    }

    /// <summary>
    /// Works only while ProviderName equals the enum member's name letter for letter, as nameof
    /// ensures in the providers made here.
    /// </summary>
    IRemoteConfigProvider? FindProvider(KVR_MyValues.MYProvider kind) =>
        providers.Find(provider => provider.ProviderName == kind.ToString());

    static IRemoteConfigProvider? Make(KVR_MyValues.MYProvider kind) =>
        kind switch
        {
            KVR_MyValues.MYProvider.Cloud => new CloudRemoteConfigProvider(),
            KVR_MyValues.MYProvider.EngineServices => new EngineServicesRemoteConfigProvider(),
            KVR_MyValues.MYProvider.Analytics => new AnalyticsRemoteConfigProvider(),
            _ => null,
        };

    public async Task FetchAllRemoteConfigs(
        IReadOnlyDictionary<List<KVR_MyValues>, KVR_MyValues.MYProvider> lists,
        CancellationToken token
    )
    {
        // Answers of an earlier run must not pass for answers of this one.
        remoteConfigs.Clear();
        var pending = new List<Task<List<KVR_MyValues>>>();
        foreach (var (list, kind) in lists)
        {
            token.ThrowIfCancellationRequested();
            if (FindProvider(kind) is { } provider)
                pending.Add(provider.FetchRemoteConfigs(list));
        }
        Config.DebugLog(
            $"{Who} FetchAllRemoteConfigs Fetching remote configs from {pending.Count} providers"
        );
        // Not the end: WhenAll gives an empty array for no tasks, and the local values are still
        // built and handed out.
        if (pending.Count == 0)
            Config.DebugLogWarning(
                $"{Who} FetchAllRemoteConfigs No matching providers found for parameters."
            );
        token.ThrowIfCancellationRequested();
        // The answers come in the order of pending, not of arrival, so a slow provider doesn't
        // change which of two equal names wins. If one fetch fails, the await throws and nothing
        // is handed out.
        var answers = await Task.WhenAll(pending);
        Config.DebugLog(
            $"{Who} FetchAllRemoteConfigs Remote configs fetched from {answers.Length} providers"
        );
        foreach (var answer in answers)
        {
            token.ThrowIfCancellationRequested();
            foreach (var value in answer)
                Merge(value);
        }
        UpdateRemoteParameters();
        HandOut();
    }

    /// <summary>Of two answers to one name the later one counts.</summary>
    void Merge(KVR_MyValues value)
    {
        // Names match whatever their case: "Speed" after "speed" replaces it, and one entry
        // remains.
        int at = remoteConfigs.FindIndex(known => IsSameName(known, value));
        if (at < 0)
            remoteConfigs.Add(value);
        else
            remoteConfigs[at] = value;
    }

    static bool IsSameName(KVR_MyValues a, KVR_MyValues b) =>
        string.Equals(a.Name, b.Name, StringComparison.OrdinalIgnoreCase);

    void UpdateRemoteParameters()
    {
        remoteConfigValues.Clear();
        foreach (var list in _RemoteParametersList)
        {
            list.RemoteParameters.Clear();
            foreach (var parameter in list.parameters)
            {
                var value = ValueInForce(parameter);
                // The key keeps the local spelling, and case counts in this dictionary. If two
                // lists declare the same name, the later list sets the value; a parameter without
                // a name goes under "".
                remoteConfigValues[parameter.Name ?? ""] = value;
                list.RemoteParameters.Add(
                    new()
                    {
                        Name = parameter.Name,
                        Value = NumberText.Of(value),
                        Type = parameter.Type,
                    }
                );
            }
        }
    }

    /// <summary>
    /// The result is of the declared type only if a remote value was converted. A remote "25"
    /// becomes a value of that type, while a local "10" is returned as text, so readers have to
    /// expect both.
    /// </summary>
    object? ValueInForce(KVR_MyValues local)
    {
        if (remoteConfigs.Find(value => IsSameName(value, local)) is not { } remote)
        {
            Config.DebugLog(
                $"KVR_RemoteManager Retained local default for {local.Name} = {local.Value} (type: {local.Type})"
            );
            return local.Value;
        }
        // The answers stay in remoteConfigs for inspection, but none of them takes effect.
        if (disableRemoteConfig)
            return local.Value;
        try
        {
            var value = KVR_Utility.ConvertStringToType(remote.Value ?? local.Value, local.Type);
            Config.DebugLog(
                $"KVR_RemoteManager Applied remote override: {local.Name} = {value} (type: {local.Type})"
            );
            return value;
        }
        catch (ArgumentException e)
        {
            Config.DebugLogError(
                $"KVR_RemoteManager Failed to convert remote value for {local.Name}: {e.Message}. "
                    + "Falling back to local."
            );
            // One value that can't be converted costs only its own parameter the remote setting;
            // the loop goes on with the others.
            return local.Value;
        }
    }
}
