namespace Duskline.Framework;

/// <summary>
/// Lights the dots on the tabs of the main menu. A dot says: here you can take something now.
/// </summary>
public sealed class MenuMarks : Component
{
    static readonly List<(string Tab, Func<bool> Question)> questions = [];

    /// <summary>Tabs whose dot a question has lit: another may have lit the rest.</summary>
    readonly HashSet<string> lit = [];

    /// <summary>
    /// Asked each time the menu comes and a page is left, perhaps before any page exists: answer from what is
    /// stored.
    /// </summary>
    public static void Ask(string tab, Func<bool> question) => questions.Add((tab, question));

    [OnReset]
    static void Forget() => questions.Clear();

    protected override void OnEnable()
    {
        KVR_MainMenuButton.OnMainMenuButtonClicked += PageLeft;
        if (Here.Hub is { } hub)
            hub.OnMainMenuStarted += AskSoon;
        AskSoon();
    }

    protected override void OnDisable()
    {
        KVR_MainMenuButton.OnMainMenuButtonClicked -= PageLeft;
        if (Here.Hub is { } hub)
            hub.OnMainMenuStarted -= AskSoon;
    }

    void PageLeft(KVR_MainMenuButton opened, string tab) => AskSoon();

    void AskSoon()
    {
        StopRoutines();
        Run(AskAll());
    }

    IEnumerator<Wait> AskAll()
    {
        yield return Wait.Until(static () =>
            KVR_InventoryInstance.Instance.OrNull()?.DefaultInventory is not null
        );
        yield return Wait.Frame; // the tabs find out first which of them are open to him
        foreach (var (name, tab) in KVR_MainMenuButtonsController.Instance.OrNull()?.Buttons ?? [])
            if (tab.Alive() && !tab.isOpened)
                Mark(name, tab);
    }

    void Mark(string name, KVR_MainMenuButton tab)
    {
        var waits = false;
        foreach (var (asked, question) in questions)
            waits |= asked == name && question();
        if (waits)
        {
            lit.Add(name);
            tab.NotificationPipControl(true);
        }
        else if (lit.Remove(name))
            tab.NotificationPipControl(false);
    }
}
