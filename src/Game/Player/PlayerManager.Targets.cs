namespace Duskline.Game;

/// <summary>Where the crosshair looks for targets.</summary>
public sealed partial class PlayerManager
{
    public TargetableFindMode targetableFindMode;
    public List<TargetableFindSettings> targetableFindSettingsList = [];
    public Layers TargetableLayer;

    /// <summary>What hides a target.</summary>
    public Layers ObstacleLayer;
}
