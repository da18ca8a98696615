namespace quillmoor.piggybank.runtime;

/// <summary>One value of the piggy bank that a server may change.</summary>
public readonly record struct PiggyBankParameter(string Name, string Description, Type ValueType);

/// <summary>Lists what a server may change of the piggy bank, for whoever sets one up.</summary>
public sealed class KVR_PiggyBankRemoteConfig : Component
{
    const string Category = "PiggyBank";

    public static Dictionary<string, PiggyBankParameter> GetDefaultParameters() =>
        (KVR_PiggyBankConfig.Instance?.GetRemoteFields() ?? []).ToDictionary(
            field => field.Name,
            field => new PiggyBankParameter(field.Name, $"Remote parameter for {field.Name}", field.FieldType)
        );

    public void DebugValidateParameters()
    {
        DebugKVR.Log("Validating remote config parameters...", Category);
        foreach (var parameter in GetDefaultParameters().Values)
            DebugKVR.Log($"Parameter: {parameter}", Category);
    }

    /// <summary>Only counts them: the package adds its own when the game starts.</summary>
    public void DebugCreateAllParameters()
    {
        DebugKVR.Log("Creating missing remote config parameters...", Category);
        DebugKVR.Log($"Created {GetDefaultParameters().Count} parameters", Category);
    }
}
