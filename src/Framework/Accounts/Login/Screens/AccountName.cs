namespace quillmoor.loginmanager.runtime;

/// <summary>Says on the label who plays: a guest, or the name of his account.</summary>
public sealed class AccountName : Component
{
    protected override void OnEnable()
    {
        KVR_LoginEvents.OnSessionChanged += Show;
        Show(KVR_LoginManager.Present?.CurrentSession);
    }

    protected override void OnDisable() => KVR_LoginEvents.OnSessionChanged -= Show;

    void Show(KVR_LoginSession? session)
    {
        if (Get<Text>() is not { } label)
            return;
        var provider = session?.Provider ?? KVR_LoginManager.Present?.KnownAccount ?? "";
        if (provider == "")
            provider = KVR_LoginConstants.PROVIDER_ANONYMOUS;
        // A session from an earlier start doesn't bring it along.
        var name =
            session?.UserData.GetValueOrDefault("playerName") as string
            ?? (provider == KVR_LoginConstants.PROVIDER_ANONYMOUS ? "" : PlayerService.Current.PlayerName);
        // A kind of account follows the language, the player's own name does not.
        Object.GetOrAdd<TextBinding>().Term = string.IsNullOrEmpty(name) ? provider : "";
        if (!string.IsNullOrEmpty(name))
            label.Text = TextBase.Escape(name);
    }
}
