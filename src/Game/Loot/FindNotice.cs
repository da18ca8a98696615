namespace Duskline.Game;

/// <summary>Says for a moment what he has just got in a fight, or why he hasn't.</summary>
static class FindNotice
{
    public const float Seconds = 1.5f;

    public static void Got(KVR_Item item, int amount) => Show($"+{amount} {NameOf(item)}");

    public static void NoRoom(KVR_Item item) => Show("UI_NoRoomFor", NameOf(item));

    /// <summary>A found gun has shot its last.</summary>
    public static void Empty(KVR_Item item) => Show("UI_FoundEmpty", NameOf(item));

    static string NameOf(KVR_Item item) => Words.Find("ID_" + item.Name) ?? item.Name;

    /// <summary>On the fight's display, or it would lie over the backpack and the last bullet's flight.</summary>
    static void Show(string textOrTerm, string? item = null) =>
        Here.Screens?.SpawnTextboxWithName(
            new("FoundTextBox", Here.Game?.currentInGame.OrNull()?.Object),
            new([textOrTerm]),
            Seconds,
            new(defaultValue: textOrTerm, valueDict: item is null ? null : new() { ["item"] = item })
        );
}
