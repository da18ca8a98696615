namespace Duskline.Game;

/// <summary>Where the parts of a person's body are.</summary>
public sealed class CharacterReferences : Component
{
    public SceneObject? head;
    public SceneObject? body;
    public SceneObject? rightHand;
    public SceneObject? leftHand;
    public SceneObject? helmetsParent;
    public AimController? aimController;
    public ArmIK? armIK;
    public AimIK? aimIK;
    public LookAtIK? lookAtIk;
    public Animator? animator;
}
