namespace Duskline.Game;

/// <summary>
/// Gives the soldier a gun and a crosshair where nobody looks after his backpack: on a practice range.
/// </summary>
public sealed class ArmsHim : Component
{
    public Template? gun;
    public Reticle? crosshair;

    protected override void Awake() => Run(Arm());

    IEnumerator<Wait> Arm()
    {
        yield return Wait.Until(static () => EquipmentManager.Instance.Alive());
        EquipmentManager.Instance!.Reticle = crosshair;
        while (true)
        {
            yield return Wait.Until(static () =>
                Player.OrNull()?.characterAssigner.OrNull() is { assigned: true }
            );
            var player = Player!;
            var held = World
                .Clone(gun!, player.characterAssigner!.characterReferences!.rightHand)
                .Get<Gun>()!;
            held.Initialize(null, null);
            player.GunEquipped(held);
            // He gets a new figure at each start.
            yield return Wait.Until(() => !held.Alive());
        }
    }

    static PlayerManager? Player => GameManager.Instance.OrNull()?._playerManager;
}
