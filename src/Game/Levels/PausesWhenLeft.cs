namespace Duskline.Game;

/// <summary>On the button that pauses: a fight doesn't go on without a player who has turned to another window.</summary>
public sealed class PausesWhenLeft : Component
{
    protected override void OnFocus(bool focused)
    {
        if (!focused)
            Run(PauseSoon());
    }

    /// <summary>A frame later: the window also loses its focus when the game ends, and then nothing may open.</summary>
    IEnumerator<Wait> PauseSoon()
    {
        yield return Wait.Frame;
        if (!App.HasFocus)
            Get<Hotkey>()?.Press();
    }
}
