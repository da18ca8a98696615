using System.Reflection;

namespace Duskline.Framework;

/// <summary>A component that is told when its remote values are in.</summary>
public interface IKVRRemoteParameter
{
    void OnRemoteParametersReady(IReadOnlyDictionary<string, object?> values);
}

/// <summary>Fills the marked fields of any object with remote values, by the fields' names.</summary>
public static class KVR_RemoteParameterHelper
{
    public static List<FieldInfo> GetRemoteFields(object target) => [.. RemoteFields.Of(target.GetType())];

    public static void ApplyRemoteParameters(object target, IReadOnlyDictionary<string, object?> values)
    {
        var name = target.GetType().Name;
        var fields = RemoteFields.Of(target.GetType());
        Log.Info($"[RemoteParameter] {name}: Found {fields.Count} remote fields");
        foreach (var field in fields)
            if (!values.TryGetValue(field.Name, out var value))
                Log.Warning($"[RemoteParameter] {name}.{field.Name}: No remote value found");
            else if (Fill(target, field, value) is { } problem)
                Log.Error($"[RemoteParameter] Failed to apply {field.Name}: {problem}");
    }

    /// <summary>What went wrong; null when the field has its new value.</summary>
    internal static string? Fill(object target, FieldInfo field, object? value)
    {
        try
        {
            var converted = RemoteFields.ConvertTo(field.FieldType, value);
            var before = field.GetValue(target);
            field.SetValue(target, converted);
            Log.Info($"[RemoteParameter] {target.GetType().Name}.{field.Name}: {before} → {converted} ✓");
            return null;
        }
        catch (Exception e)
        {
            return e.Message;
        }
    }

    /// <summary>Fills the component's marked fields now, or as soon as remote values are in.</summary>
    public static void RegisterForRemoteParameters(Component component)
    {
        var name = component.GetType().Name;
        if (!KVR_RemoteManager.Instance.Alive())
        {
            Log.Error(
                $"[RemoteParameter] {name}: no KVR_RemoteManager found; the scene needs one",
                component
            );
            return;
        }
        if (KVR_RemoteManager.Instance.isRemoteConfigReady)
        {
            Log.Info($"[RemoteParameter] {name}: Remote config already loaded, applying now...");
            Apply(KVR_RemoteManager.Instance.remoteConfigValues);
            return;
        }
        Log.Info($"[RemoteParameter] {name}: Waiting for remote config...");
        KVR_RemoteManager.onRemoteConfigCompleteEvent += Apply;

        void Apply(IReadOnlyDictionary<string, object?> values)
        {
            if (!component.Alive())
                return;
            ApplyRemoteParameters(component, values);
            if (component is IKVRRemoteParameter told)
                told.OnRemoteParametersReady(values);
        }
    }
}
