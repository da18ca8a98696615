namespace Duskline.Framework;

/// <summary>A button that gives the same things at every press, without end: for tests and for tools.</summary>
public sealed class KVR_FreeItem : Component
{
    public List<Currency> FreeItemList = [];

    public Button? _freeItemButton;
    public SceneEvent ButtonClickedEvent = new();

    protected override void OnEnable()
    {
        OnDisable();
        _freeItemButton.OrNull()?.OnClick.Add(AddItem);
    }

    protected override void OnDisable() => _freeItemButton.OrNull()?.OnClick.Remove(AddItem);

    public void AddItem()
    {
        if (_freeItemButton.OrNull() is { Interactable: false })
            return;
        ButtonClickedEvent.Raise();
        Currency.Give(FreeItemList, _freeItemButton.OrNull()?.Object.OrNull() ?? Object);
    }
}
