namespace Duskline.Game;

/// <summary>Loot that waits in the air until the player shoots it.</summary>
public sealed partial class InGameShootable : MagneticAttractable
{
    public SceneObject? goParent;
    public Outline? outline;
    [State] public SpawnableItem? currentItem;
    [State] public int amountToAdd = 1;
    [State] public bool isShot;

    /// <summary>It was hit: it flies to the player and is his.</summary>
    public void StartCollecting() => isShot = true;

    public void OnShot() => StartCollecting();
}
