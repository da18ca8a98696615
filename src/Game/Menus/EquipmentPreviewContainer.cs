using quillmoor.bridge.runtime;

namespace Duskline.Game;

/// <summary>The place on a preview's stage where the chosen thing stands.</summary>
public class EquipmentPreviewContainer : Component
{
    const float TurnTime = 0.2f;
    const float FirstTurn = 320;
    const string PreviewLayer = "Preview";

    public List<PerObjectPreview> perObjectPreviews = [];
    [State] public SceneObject? currentObj;
    AssetTask<SceneObject>? handle;

    protected override void OnDestroy() => Cleanup();

    /// <summary>Shows a thing in place of the former one.</summary>
    /// <param name="template">Nothing is shown for none.</param>
    /// <param name="onReady">Gets it when it stands.</param>
    public void Spawn(AssetRef<Template> template, Action<SceneObject>? onReady)
    {
        Cleanup();
        if (!template.IsSet)
            return;
        var request = handle = Assets.InstantiateAsync(template);
        request.Completed += made =>
        {
            if (handle != request || !this.Alive())
                made.Release();
            else if (made.Result.OrNull() is { } thing)
                Show(thing, onReady);
        };
    }

    void Show(SceneObject thing, Action<SceneObject>? onReady)
    {
        currentObj = thing;
        thing.SetParent(Object, keepWorld: false);
        if (GetPreviewOverride(thing.Name) is { } wanted)
        {
            Tweens.KillAll(thing);
            Smooth(Tween.MoveLocal(thing, wanted.Position, TurnTime));
            Smooth(Tween.TurnLocal(thing, Maths.FromEuler(wanted.Rotation), TurnTime));
            Smooth(Tween.Scale(thing, wanted.Scale, TurnTime));
        }
        else
        {
            thing.LocalPosition = Vector3.Zero;
            thing.LocalEuler = new(0, FirstTurn, 0);
            thing.LocalScale = Vector3.One;
            Smooth(Tween.TurnLocal(thing, Quaternion.Identity, TurnTime));
        }
        onReady.Raise(thing);
        KVR_Utility.ChangeLayerForEachChild(thing, Layers.Number(PreviewLayer));
    }

    static void Smooth(Tween tween) => tween.Ease(Ease.OutCubic).RealTime();

    public void Cleanup()
    {
        handle?.Release();
        handle = null;
        Assets.ReleaseInstance(currentObj);
        currentObj = null;
    }

    public PerObjectPreview? GetPreviewOverride(string objectName)
    {
        if (objectName == "")
            return null;
        foreach (var preview in perObjectPreviews)
            if (
                !string.IsNullOrEmpty(preview?.name)
                && objectName.Contains(preview.name, StringComparison.OrdinalIgnoreCase)
            )
                return preview;
        return null;
    }
}

/// <summary>The same on the soldier's stage.</summary>
public sealed class EquipmentCharcterContainer : EquipmentPreviewContainer;
