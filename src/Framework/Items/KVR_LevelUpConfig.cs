namespace Duskline.Framework;

/// <summary>Settings of the level-up package: none so far, its level-up data hold the numbers.</summary>
public class KVR_LevelUpConfig : KVR_Config;
