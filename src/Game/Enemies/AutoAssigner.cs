namespace Duskline.Game;

/// <summary>On a soldier's root: leads to his rig, his guns and the places he uses.</summary>
public sealed class AutoAssigner : Component
{
    public EnemyController? enemyController;
    public CharacterReferences? characterReferences;
    public Gun? Rifle;
    public Gun? Pistol;
    public List<SceneObject> patrolPoints = [];
    public List<SceneObject> ShotPoints = [];

    /// <summary>Where he fights from. Stops put it where they want him.</summary>
    public SceneObject? CoverPoint;
    public SceneEvent AssignCompleteEvent = new();

    protected override void Awake() => AssignCompleteEvent.Raise();
}
