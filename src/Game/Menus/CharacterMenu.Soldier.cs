using quillmoor.bridge.runtime;
using quillmoor.gametools.runtime;

namespace Duskline.Game;

/// <summary>His figure on its stage, with the first gun in his hands.</summary>
public sealed partial class CharacterMenu
{
    void ShowSoldier(KVR_UIElement view)
    {
        ReleasePreview();
        if (KVR_ObjectPreviewManager.Instance.OrNull()?.CreatePreview(Stage) is not { } preview)
            return;
        currentPreviewInstance = preview;
        preview.OnModelLoaded += ModelLoaded;
        if (view.ObjectAt(12) is { } place)
        {
            place.SetActive(true);
            if (place.Get<RawImage>() is { } image)
                image.Texture = preview.Texture;
            place.Get<Turntable>()?.Follow(preview);
        }
        view.PostCloseAction.Add(() =>
        {
            if (currentPreviewInstance == preview)
                ReleasePreview();
        });

        void ModelLoaded(KVR_ObjectPreviewInstance loaded)
        {
            loaded.OnModelLoaded -= ModelLoaded;
            if (currentPreviewInstance != preview)
                return;
            currentPreviewContainer = EquipmentMenu.FindContainer(loaded.SpawnedObject!, Character);
            currentPreviewContainer.Spawn(playerPrefab, ArmSoldier);
        }
    }

    void ArmSoldier(SceneObject soldier)
    {
        if (
            EquipmentManager.Instance.OrNull()?.GetSlottedGun(0, out var item) != true
            || soldier.GetInChildren<CharacterReferences>(inactive: true) is not { } rig
            || rig.rightHand.OrNull() is not { } hand
        )
            return;
        gunRequest = Assets.InstantiateAsync(item!.prefab, hand);
        gunRequest.Completed += made =>
        {
            if (made.Result.OrNull() is not { } thing || thing.Get<Gun>() is not { } gun)
                return;
            KVR_Utility.ChangeLayerForEachChild(thing, Layers.Number("Preview"));
            gun.SetLocalTransform();
            if (rig.armIK.OrNull() is { } arm)
                arm.Target = gun.grip_L;
            if (item.GunType is GunType.Rifle or GunType.Sniper)
                rig.animator.OrNull()
                    ?.SetTrigger(item.GunType == GunType.Rifle ? "IdleStartPose1" : "IdleStartPose2");
        };
    }

    void ReleasePreview()
    {
        gunRequest?.Release();
        gunRequest = null;
        currentPreviewContainer.OrNull()?.Cleanup();
        currentPreviewContainer = null;
        KVR_ObjectPreviewManager.Instance.OrNull()?.ReleasePreview(currentPreviewInstance);
        currentPreviewInstance = null;
    }
}
