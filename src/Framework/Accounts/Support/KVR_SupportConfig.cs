using System.Text.Json;

namespace quillmoor.support.runtime;

/// <summary>The other games that players can hear of.</summary>
public sealed class KVR_SupportConfig : KVR_Config
{
    const string Tag = "[KVR_SupportConfig]";

    /// <summary>Listed while no server sends others.</summary>
    public List<RemoteGameData> defaultGames = [];

    [RemoteParameter]
    public string RemoteGamesJson = "";

    /// <summary>The form in which games are served.</summary>
    public sealed class GameDataWrapper
    {
        public List<RemoteGameData> games = [];
    }

    public static KVR_SupportConfig? Instance => Instance<KVR_SupportConfig>();

    /// <summary>A text that is no list, or an empty one, leaves the game's own.</summary>
    public List<RemoteGameData> GetGames()
    {
        if (!string.IsNullOrEmpty(RemoteGamesJson))
            try
            {
                if (Read(RemoteGamesJson) is { Count: > 0 } games)
                    return games;
            }
            catch (JsonException e)
            {
                Log.Warning($"{Tag} Failed to parse RemoteGamesJson: {e.Message}");
            }
        return defaultGames;
    }

    /// <summary>The list may also come without its wrapping.</summary>
    static List<RemoteGameData> Read(string text)
    {
        var whole = Json.Tree(text)["games"].Exists ? text : $$"""{"games":{{text}}}""";
        var games = Json.Read<GameDataWrapper>(whole).games;
        games.RemoveAll(static game => game is null);
        return games;
    }

    /// <summary>For whoever fills the server.</summary>
    public void ExportToJson()
    {
        if (defaultGames.Count == 0)
        {
            Log.Warning($"{Tag} Default Games list is empty. Nothing to export.");
            return;
        }
        RemoteGamesJson = Json.Write(new GameDataWrapper { games = defaultGames }, indented: true);
        Log.Info($"{Tag} Exported Default Games to JSON.");
    }

    public void ImportFromJson()
    {
        if (string.IsNullOrEmpty(RemoteGamesJson))
        {
            Log.Warning($"{Tag} RemoteGamesJson is empty.");
            return;
        }
        try
        {
            defaultGames = Read(RemoteGamesJson);
            Log.Info($"{Tag} Imported {defaultGames.Count} games from JSON.");
        }
        catch (JsonException e)
        {
            Log.Error($"{Tag} Import failed: {e.Message}");
        }
    }
}
