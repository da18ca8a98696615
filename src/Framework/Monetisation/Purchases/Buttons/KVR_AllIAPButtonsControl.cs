namespace Duskline.Framework;

/// <summary>Begins all buttons of a store at once, and hides what speaks of tickets where there are none.</summary>
public sealed class KVR_AllIAPButtonsControl : Component
{
    /// <summary>None: all below this object.</summary>
    public List<KVR_IAPButton> buttons = [];
    public List<SceneObject> TicketRoots = [];

    protected override void OnEnable()
    {
        foreach (var root in TicketRoots)
            if (root.Alive())
                root.SetActive(KVR_AdsConfig.Instance is { TicketSystem: true });
    }

    public void InitButtons()
    {
        if (buttons.Count == 0)
            Object.GetAllInChildren(buttons, inactive: true);
        foreach (var button in buttons)
            if (button.Alive())
                button.Initialize();
    }
}
