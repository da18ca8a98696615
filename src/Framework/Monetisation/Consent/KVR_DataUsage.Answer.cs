namespace Duskline.Framework;

/// <summary>What the player has answered.</summary>
public enum UserResponse
{
    Unknown,
    Yes,
    No,
}

/// <summary>The player's answer, and everybody who waits for it.</summary>
public sealed partial class KVR_DataUsage
{
    const string AnswerKey = "KVR_DataUsageConsent";

    static bool _hasPolicyDecision;
    static bool _lastPolicyAccepted;

    /// <summary>The same as <see cref="OnUserAcceptedPolicy"/>, for the scene.</summary>
    public SceneEvent<bool> DataUsageConsentUiClosedEvent = new();

    /// <summary>
    /// The start may go on. True also when nobody answered in time: ask <see cref="MayIdentify"/> for what he
    /// allowed.
    /// </summary>
    public event Action<bool>? OnUserAcceptedPolicy;

    /// <summary>The adverts may start. Says nothing about what they may know of the player.</summary>
    public static bool CanInitializeAds { get; private set; } = true;

    /// <summary>
    /// He has said Yes. Without that nothing may be sent that tells him from other players: no id of him, his
    /// machine or this install.
    /// </summary>
    public static bool MayIdentify => GetUserConsent() == UserResponse.Yes;

    /// <summary>
    /// He has been asked, or nobody will ask him in this session: what was held back may go out.
    /// </summary>
    public static bool IsSettled { get; private set; }

    /// <summary>Raised once, when <see cref="IsSettled"/> becomes true.</summary>
    public static event Action? Settled;

    static void Settle()
    {
        if (IsSettled)
            return;
        IsSettled = true;
        Settled.Raise();
    }

    static void DispatchPolicyAccepted(bool accepted)
    {
        (_hasPolicyDecision, _lastPolicyAccepted) = (true, accepted);
        if (Instance.OrNull() is not { } gate)
            return;
        gate.DataUsageConsentUiClosedEvent.Raise(accepted);
        gate.OnUserAcceptedPolicy.Raise(accepted);
        Settle();
    }

    /// <summary>Whether the start may go on already, and with which answer.</summary>
    public static bool TryGetLastPolicyDecision(out bool accepted)
    {
        accepted = _lastPolicyAccepted;
        return _hasPolicyDecision;
    }

    public static void SetUserConsent(UserResponse response)
    {
        PlayerPrefsKVR.SetInt(AnswerKey, (int)response);
        Config?.DebugLog($"Setting user consent as {response}");
        DispatchPolicyAccepted(response == UserResponse.Yes);
    }

    public static UserResponse UserConsent => GetUserConsent();

    public static UserResponse GetUserConsent() =>
        (UserResponse)PlayerPrefsKVR.GetInt(AnswerKey, (int)UserResponse.Unknown);
}
