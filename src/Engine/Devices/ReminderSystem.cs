using System.Text.Json;

namespace Duskline.Engine;

/// <summary>
/// The notices that wait, in a file: whoever shows them reads it while no game runs. The window tells the system of
/// them when the game has ended, and not before: players switch windows all the time.
/// </summary>
public sealed class ReminderSystem : IWorldSystem
{
    const string FileName = "reminders.json";

    List<Reminder>? waiting;
    bool isChanged;

    /// <summary>Set by the window.</summary>
    public bool ArePossible { get; set; }

    /// <summary>Some have been kept, or were before this game.</summary>
    public static bool AreKept => Files.Exists(FileName);

    public IReadOnlyList<Reminder> Waiting => List;

    List<Reminder> List => waiting ??= Read();

    bool IWorldSystem.OutlivesRestart => true;

    public void Attach(World world)
    {
        waiting = null;
        world.On(Phase.Closing, Write);
    }

    internal bool Take(Reminder reminder)
    {
        Remove(reminder.Id);
        List.Add(reminder);
        return isChanged = true;
    }

    internal void Remove(int id) => isChanged |= List.RemoveAll(other => other.Id == id) > 0;

    /// <summary>
    /// What should have been shown by now, the last one of each kind; daily ones wait for their next day. Three at
    /// once would greet a player whose machine was off for a week.
    /// </summary>
    public List<Reminder> TakeDue()
    {
        var now = World.Clock.GetLocalNow().DateTime;
        var due = List.FindAll(one => one.At <= now);
        foreach (var one in due)
        {
            Remove(one.Id);
            if (one.IsDaily)
                List.Add(one with { At = one.At.AddDays((now - one.At).Days + 1) });
        }
        return [.. due.GroupBy(one => one.Channel).Select(kind => kind.MaxBy(one => one.At)!)];
    }

    static List<Reminder> Read()
    {
        try
        {
            return AreKept ? JsonSerializer.Deserialize<List<Reminder>>(Files.ReadBytes(FileName)) ?? [] : [];
        }
        catch (Exception damage) when (damage is JsonException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Old reminders cannot be read and are forgotten: {damage.Message}");
            return [];
        }
    }

    void Write()
    {
        if (!isChanged)
            return;
        isChanged = false;
        try
        {
            if (List.Count > 0)
                Files.Write(FileName, JsonSerializer.SerializeToUtf8Bytes(List));
            else
                Files.Delete(FileName);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"Reminders could not be kept: {failure.Message}");
        }
    }
}
