/*
 * Checks consent forms that belong to ad networks, with two scripted networks in place of real
 * ones. A test puts a network's type name into its provider, lets Begin start the gate, then plays
 * the network's part by starting it, updating it or closing its form. The outcome is read from
 * KVR_DataUsage: whether the start completed and whether adverts may be initialized. Tests also
 * check that the providers let go of the networks' events, which would otherwise keep calling
 * them.
 */
namespace Duskline.Framework.Tests;

/// <summary>An ad network that starts and asks when the test says so.</summary>
sealed class ScriptedMediation : IAdMediation
{
    /// <summary>
    /// Static because tests hand over only the type's name and hold no instance. The state outlives
    /// a test, so Reset has to run before each use.
    /// </summary>
    public static bool Started_,
        Consent,
        Gdpr = true;
    /// <summary>
    /// Counts subscriptions less removals. Zero at the end shows that the provider no longer
    /// listens.
    /// </summary>
    public static int Listeners;
    /// <summary>
    /// Set once a form is asked for, so null means that no form was shown. Calling it closes the
    /// form, with null for success or a text for an error.
    /// </summary>
    public static Action<string?>? Closed;
    static Action<bool, bool>? started;

    /// <summary>
    /// Only Gdpr goes back to true, which makes a player who must be asked the normal case.
    /// </summary>
    public static void Reset() =>
        (Started_, Consent, Gdpr, Listeners, Closed, started) = (false, false, true, 0, null, null);

    public bool IsStarted => Started_;
    public bool HasUserConsent => Consent;
    public bool IsGdprRegion => Gdpr;

    public event Action<bool, bool>? Started
    {
        add => (started, Listeners) = (started + value, Listeners + 1);
        remove => (started, Listeners) = (started - value, Listeners - 1);
    }

    /// <summary>
    /// Sets the flag before raising the event, so a listener that reads IsStarted already sees
    /// true. Consent and Gdpr must be set beforehand, as they are passed along.
    /// </summary>
    public static void Start()
    {
        Started_ = true;
        started?.Invoke(Consent, Gdpr);
    }

    public void ShowForm(Action<string?> whenClosed) => Closed = whenClosed;
}

/// <summary>The same for the second network.</summary>
sealed class ScriptedConsentManager : ISecondAdSdkConsentManager
{
    /// <summary>
    /// Must be set before the gate begins, because the provider is given only the type's name.
    /// </summary>
    public static ScriptedConsentManager? Instance { get; set; }

    public readonly List<string> Asked = [];
    public int Status { get; set; }

    public event Action? InfoUpdateSucceeded;
    public event Action<string>? InfoUpdateFailed;
    public event Action<Action?>? FormLoadSucceeded;
    public event Action<string>? FormLoadFailed;
    public event Action<string?>? FormDismissed;

    /// <summary>
    /// An event without handlers is null, so one delegate that is not null means somebody still
    /// listens.
    /// </summary>
    public bool IsHeard =>
        new Delegate?[] { InfoUpdateSucceeded, InfoUpdateFailed, FormLoadFailed, FormDismissed }.Any(heard =>
            heard is not null
        );

    /// <summary>
    /// Only notes the request. The reply comes when the test calls Update or Fail.
    /// </summary>
    public void RequestInfoUpdate(string appKey, bool isUnderAgeToConsent) => Asked.Add($"update {appKey}");

    public void LoadAndShowFormIfRequired() => Asked.Add("form");

    /// <summary>
    /// Answers within the call, so the handler must be attached before loading. The action it
    /// receives stands for showing the form and notes "options".
    /// </summary>
    public void LoadForm() => FormLoadSucceeded!(() => Asked.Add("options"));

    /// <summary>
    /// Changes the status before raising the event, for handlers that read it. It throws if nobody
    /// listens, so a provider must already be waiting.
    /// </summary>
    public void Update(int status)
    {
        Status = status;
        InfoUpdateSucceeded!();
    }

    public void Fail() => InfoUpdateFailed!("no line");

    /// <summary>
    /// Unlike Update, this may find nobody listening, as in the script where the update failed
    /// first.
    /// </summary>
    public void Dismiss(int status)
    {
        Status = status;
        FormDismissed?.Invoke(null);
    }
}

/// <summary>Forms of ad networks that ask the player in place of the game.</summary>
public sealed class ConsentFormTests
{
    /// <summary>
    /// Type names, keys and the network's state must be set before this call. The start is not
    /// awaited, so tests move the game on and then look at IsInitializationCompleted.
    /// </summary>
    static KVR_DataUsage Begin(KVR_DataUsageConfig.ConsentProvider provider)
    {
        KVR_DataUsageConfig.Instance!.consentProvider = provider;
        var gate = World.New("Consent").Add<KVR_DataUsage>();
        _ = gate.InitializeAsync(default);
        return gate;
    }

    static KVR_DataUsage BeginMediation()
    {
        KVR_MediationConsentProvider.MediationType = typeof(ScriptedMediation).FullName!;
        return Begin(KVR_DataUsageConfig.ConsentProvider.Mediation);
    }

    [Theory]
    [InlineData("before", true)]
    [InlineData("later", true)]
    [InlineData("before", false)]
    public void Network_asks_whoever_must_be_asked_once_it_has_started(string start, bool mustBeAsked)
    {
        using var game = new TestHost();
        ScriptedMediation.Reset();
        ScriptedMediation.Gdpr = mustBeAsked;
        // A start before the gate raises the event to nobody, so the provider has to notice
        // IsStarted. In the "later" case it has to hear the event.
        if (start == "before")
            ScriptedMediation.Start();
        var gate = BeginMediation();
        if (start != "before")
        {
            game.Run(3);
            // No form may appear while the network has not started.
            Assert.Null(ScriptedMediation.Closed);
            ScriptedMediation.Start();
        }
        game.Run(1);
        Assert.Equal(mustBeAsked, ScriptedMediation.Closed is not null);
        // Consent is given before the form closes, so it is there to be read at that moment. Where
        // nobody must be asked, Closed is null and the next line does nothing.
        ScriptedMediation.Consent = true;
        ScriptedMediation.Closed?.Invoke(null);
        game.Run(1);
        Assert.True(gate.IsInitializationCompleted);
        Assert.Equal(
            (mustBeAsked, true, 0),
            (
                gate.CurrentProvider!.IsConsentRequired,
                KVR_DataUsage.CanInitializeAds,
                ScriptedMediation.Listeners
            )
        );
    }

    [Fact]
    public void Network_that_never_starts_means_no_adverts()
    {
        using var game = new TestHost();
        game.Log.Expect("The ad network has not started");
        ScriptedMediation.Reset();
        var gate = BeginMediation();
        // Longer than the provider waits for a network. The start then completes without adverts,
        // and the subscription is removed as well.
        game.Run(11);
        Assert.True(gate.IsInitializationCompleted);
        Assert.Equal((false, 0), (KVR_DataUsage.CanInitializeAds, ScriptedMediation.Listeners));
    }

    [Theory]
    [InlineData(KVR_DataUsageConfig.ConsentProvider.Mediation, "key", "the ad network is not installed")]
    [InlineData(KVR_DataUsageConfig.ConsentProvider.SecondAdSdk, "", "application key is missing")]
    [InlineData(KVR_DataUsageConfig.ConsentProvider.SecondAdSdk, "key", "network is not in this game")]
    public void Missing_network_asks_nobody_and_brings_no_adverts(
        KVR_DataUsageConfig.ConsentProvider form,
        string key,
        string why
    )
    {
        using var game = new TestHost();
        game.Log.Expect(why);
        // Names no existing type, which is how a network that is not installed looks to the
        // provider.
        KVR_MediationConsentProvider.MediationType = "Nobody";
        KVR_DataUsageConfig.Instance!.secondAdSdkAppKey = key;
        var gate = Begin(form);
        // A few frames must do: a missing network or key is known at once and may not cost a
        // timeout.
        game.Frames(3);
        Assert.Equal((true, false), (gate.IsInitializationCompleted, KVR_DataUsage.CanInitializeAds));
        Assert.True(KVR_DataUsage.OpenPrivacySettings());
    }

    [Fact]
    public void Second_request_for_options_waits_for_nobody()
    {
        using var game = new TestHost();
        ScriptedMediation.Reset();
        ScriptedMediation.Consent = true;
        ScriptedMediation.Start();
        var provider = (KVR_MediationConsentProvider)BeginMediation().CurrentProvider!;
        var answers = new List<string?>();
        // The second request is refused at once, while the first is answered only when the form
        // closes. That is why the refusal comes first in the list.
        for (int i = 0; i < 2; i++)
            provider.ShowPrivacyOptions((success, error) => answers.Add(error ?? $"{success}"));
        ScriptedMediation.Closed!(null);
        game.Run(0.5f);
        provider.ShowPrivacyOptions((success, error) => answers.Add(error ?? $"{success}"));
        // The network's own error text is not passed on: "Broken" reaches the caller as "CMP
        // failed/unavailable".
        ScriptedMediation.Closed("Broken");
        game.Run(0.5f);
        Assert.Equal(["privacy options already in progress", "True", "CMP failed/unavailable"], answers);
    }

    // What the manager does, and whether adverts may be asked for afterwards.
    [Theory]
    [InlineData("update 2", true)]
    [InlineData("update 3", true)]
    [InlineData("update 1, dismiss 3", true)]
    [InlineData("update 1, read, dismiss 3", true)]
    [InlineData("update 1, dismiss 1", false)]
    [InlineData("fail, dismiss 3", false)]
    [InlineData("", false)]
    public void Second_network_says_whether_adverts_may_come(string script, bool expected)
    {
        using var game = new TestHost();
        if (script is "")
            game.Log.Expect("No answer within");
        if (script.Contains("fail", StringComparison.Ordinal))
            game.Log.Expect("Consent info update failed. Cause: no line");
        var manager = ScriptedConsentManager.Instance = new();
        KVR_SecondAdSdkConsentProvider.ManagerType = typeof(ScriptedConsentManager).FullName!;
        KVR_DataUsageConfig.Instance!.secondAdSdkAppKey = "key";
        var gate = Begin(KVR_DataUsageConfig.ConsentProvider.SecondAdSdk);
        // Each step splits into a word and perhaps a status, so "update 1" matches the first case,
        // while "fail" falls through to the default.
        foreach (var step in script.Split(", ", StringSplitOptions.RemoveEmptyEntries))
            switch (step.Split(' '))
            {
                case ["update", var status]:
                    manager.Update(int.Parse(status));
                    break;
                case ["dismiss", var status]:
                    manager.Dismiss(int.Parse(status));
                    break;
                case ["read"]:
                    // A minute with the form open must not count as silence, although the empty
                    // script is given up within 11 seconds.
                    game.Run(60);
                    break;
                default:
                    manager.Fail();
                    break;
            }
        game.Run(script == "" ? 11 : 1);
        Assert.True(gate.IsInitializationCompleted);
        Assert.Equal((expected, false), (KVR_DataUsage.CanInitializeAds, manager.IsHeard));
        // Opening the options later attaches handlers anew. They too must be gone once the form is
        // dismissed.
        gate.CurrentProvider!.ShowPrivacyOptions();
        manager.Dismiss(3);
        Assert.Equal("options", manager.Asked[^1]);
        Assert.False(manager.IsHeard);
    }
}
