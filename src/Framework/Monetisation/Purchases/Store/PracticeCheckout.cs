namespace Duskline.Framework;

/// <summary>The checkout of the store for practice. The game waits behind it, as behind a real one.</summary>
public sealed class PracticeCheckout : Component
{
    public Text? Price;
    public Button? Pay;
    public Button? Cancel;

    Action<bool>? ended;
    IDisposable? pause;

    /// <param name="price">As the store shows it.</param>
    /// <param name="whenEnded">With true when he pays. The game runs again by then.</param>
    internal void Open(string price, Action<bool> whenEnded)
    {
        ended = whenEnded;
        pause = App.Pause("checkout");
        Price.OrNull()?.Text = price;
        Pay.OrNull()?.OnClick.Add(() => End(true));
        Cancel.OrNull()?.OnClick.Add(() => End(false));
    }

    void End(bool isPaid)
    {
        if (ended is not { } tell)
            return;
        ended = null;
        pause?.Dispose();
        // Taken away with its scene, it has gone already.
        if (this.Alive())
            Get<KVR_UIElement>().OrNull()?.ForceClose();
        tell(isPaid);
    }

    protected override void OnDestroy() => End(false);
}
