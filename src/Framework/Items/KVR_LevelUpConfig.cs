namespace Duskline.Framework;

/// <summary>The level-up package's own settings. It has none so far; its level-up data hold the numbers.</summary>
public class KVR_LevelUpConfig : KVR_Config;
