namespace Duskline.Game;

/// <summary>What every scene of this game has, beside what any game's scene has.</summary>
static class HereInGame
{
    extension(Here)
    {
        /// <summary>The run: levels, defeats, the way home.</summary>
        [LiveOrNull]
        public static GameManager? Game => Here.Find(GameManager.Instance);

        /// <summary>The soldier in the player's hands; he comes and goes with the road.</summary>
        [LiveOrNull]
        public static PlayerManager? Player => Here.Game?._playerManager.OrNull();

        /// <summary>The streamed segments.</summary>
        [LiveOrNull]
        public static EnvironmentManager? Road => Here.Find(EnvironmentManager.Instance);

        /// <summary>The player's guns, grenades and food.</summary>
        [LiveOrNull]
        public static EquipmentManager? Equipment => Here.Find(EquipmentManager.Instance);
    }
}
