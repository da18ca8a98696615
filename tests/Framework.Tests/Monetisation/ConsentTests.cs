/*
 * Checks the game's own consent gate: finding the region, waiting for the player's answer, and
 * what follows from it. Gate creates the component and collects its decisions; the test then calls
 * InitializeAsync and moves the game on. Four results are kept apart throughout: the start
 * completing, the decision raised, whether adverts may be initialized and whether the player may
 * be identified. The last test covers the policy texts, which are fetched separately.
 */
namespace Duskline.Framework.Tests;

public sealed class ConsentTests
{
    static KVR_DataUsageConfig Config => KVR_DataUsageConfig.Instance!;

    /// <summary>
    /// Subscribes before the caller starts the gate, so the list holds decisions from the first on.
    /// Starting is left to the caller, who may need a token or settings first.
    /// </summary>
    static (KVR_DataUsage Gate, List<bool> Decisions) Gate()
    {
        var gate = World.New("Consent").Add<KVR_DataUsage>();
        var decisions = new List<bool>();
        gate.OnUserAcceptedPolicy += decisions.Add;
        return (gate, decisions);
    }

    const string Failed = "GDPR fetching failed. Reason: ";

    /// <summary>
    /// The two services answer in different shapes. An empty object is a valid "not in the region"
    /// for method 0 but an error for method 1, and identifiers match in either case ("CcpA"). Text
    /// that is not JSON, no answer at all (null) and method 7, which has no service, all end in
    /// Region.Safe with a logged error.
    /// </summary>
    [Theory]
    [InlineData(0, """{"is_request_in_eea_or_unknown":true}""", Region.EuropeEconomicArea, null)]
    [InlineData(0, "{}", Region.Safe, null)]
    [InlineData(
        1,
        """{"identifier":"gdpr","country":"DE","ageGateLimit":16}""",
        Region.EuropeEconomicArea,
        null
    )]
    [InlineData(1, """{"identifier":"CcpA"}""", Region.California, null)]
    [InlineData(1, """{"identifier":"none"}""", Region.Safe, null)]
    [InlineData(1, "{}", Region.Safe, Failed + "Request exception - ")]
    [InlineData(0, "<html>", Region.Safe, Failed + "Request exception - ")]
    [InlineData(0, null, Region.Safe, Failed + "Request error - ")]
    [InlineData(7, "{}", Region.Safe, Failed + "Request exception - ")]
    public void The_region_is_asked_for_once_and_never_stops_the_start(
        int method,
        string? answer,
        Region expected,
        string? error
    )
    {
        using var game = new TestHost();
        // A stored answer keeps the window out of this test, so five frames are enough for each
        // start.
        KVR_DataUsage.SetUserConsent(UserResponse.Yes);
        Config.regionServiceAddress = "https://regions.test/";
        Config.GeoLocationDetectionMethod = (GeoLocationDetectionURL)method;
        if (answer is not null)
            game.Web.Answer(
                method == 0 ? "regions.test/getconfig/pubvendors" : "regions.test/api/v1/user-lookup",
                answer
            );
        if (error is not null)
            game.Log.Expect(error);
        var (gate, decisions) = Gate();

        // The second start raises the decision again but must not repeat the lookup, even where
        // the first one failed. Hence two decisions and one request, or none for method 7.
        for (int run = 0; run < 2; run++)
        {
            var step = gate.InitializeAsync(default);
            game.Frames(5);
            Assert.True(step.IsCompletedSuccessfully);
        }

        Assert.Equal(
            (expected, error is not null),
            (KVR_DataUsage.CurrentRegion, KVR_DataUsage.GeoLocationFetchingFailed)
        );
        Assert.Equal(method == 7 ? 0 : 1, game.Web.Asked.Count);
        Assert.Equal([true, true], decisions);
    }

    [Fact]
    public void A_window_that_never_comes_lets_the_start_go_on_without_a_yes()
    {
        using var game = new TestHost();
        game.Log.Expect("There is no KVR_UIManager");
        var (gate, decisions) = Gate();
        var step = gate.InitializeAsync(default);
        // Stops half a second short of the limit. The further second below passes it, which pins
        // the wait to TimeoutSeconds from both sides.
        game.Run(Config.TimeoutSeconds - 0.5f);
        Assert.False(step.IsCompleted);
        Assert.False(KVR_DataUsage.IsSettled);
        game.Run(1);
        Assert.True(step.IsCompletedSuccessfully);
        // Running out of time raises true and allows adverts, but it is no yes: MayIdentify stays
        // false.
        Assert.Equal([true], decisions);
        Assert.Equal(
            (true, true, false),
            (KVR_DataUsage.IsSettled, KVR_DataUsage.CanInitializeAds, KVR_DataUsage.MayIdentify)
        );

        // Who listens late hears of it once, and of everything after that.
        var home = World.New("Listener");
        // Kept inactive until the handler is attached, because activating the listener reports the
        // decision already made. The first true in the list is that report, and the false is the
        // refusal that follows.
        home.SetActive(false);
        var heard = new List<bool>();
        home.Add<KVR_DataUsageListener>().OnPolicyAcceptedChanged.Add(heard.Add);
        home.SetActive(true);
        KVR_DataUsage.SetUserConsent(UserResponse.No);
        Assert.Equal([true, false], heard);
    }

    [Theory]
    [InlineData(UserResponse.Yes, true)]
    [InlineData(UserResponse.No, false)]
    public void A_stored_answer_counts_without_a_question(UserResponse stored, bool accepted)
    {
        using var game = new TestHost();
        KVR_DataUsage.SetUserConsent(stored);
        var (gate, decisions) = Gate();
        _ = gate.InitializeAsync(default);
        game.Frames(3);
        Assert.True(gate.IsInitializationCompleted);
        Assert.Equal([accepted], decisions);
        // A stored No still lets adverts start. It only rules out identifying the player.
        Assert.Equal((true, accepted), (KVR_DataUsage.CanInitializeAds, KVR_DataUsage.MayIdentify));
    }

    [Fact]
    public async Task Cancelling_ends_the_wait_for_an_answer()
    {
        using var game = new TestHost();
        game.Log.Expect("There is no KVR_UIManager");
        var (gate, decisions) = Gate();
        using var cancel = new CancellationTokenSource();
        var step = gate.InitializeAsync(cancel.Token);
        game.Run(1);
        cancel.Cancel();
        game.Run(1);
        Assert.True(step.IsCompleted);
        await Assert.ThrowsAnyAsync<OperationCanceledException>(() => step);
        // Cancelling raises no decision, yet IsSettled turns true, so it can't be read as proof
        // that the player answered.
        Assert.Empty(decisions);
        Assert.True(KVR_DataUsage.IsSettled);
    }

    [Fact]
    public void A_platform_that_is_not_there_means_no_adverts()
    {
        using var game = new TestHost();
        game.Log.Expect("The consent platform's ads SDK is not enabled.");
        Config.consentProvider = KVR_DataUsageConfig.ConsentProvider.ConsentPlatform;
        var (gate, decisions) = Gate();
        _ = gate.InitializeAsync(default);
        game.Frames(3);
        Assert.True(gate.IsInitializationCompleted);
        // The decision is still true here, so it alone doesn't tell whether adverts may come.
        // CanInitializeAds does.
        Assert.Equal([true], decisions);
        Assert.False(KVR_DataUsage.CanInitializeAds);
        Assert.True(KVR_DataUsage.OpenPrivacySettings());
    }

    [Fact]
    public void Texts_from_the_web_replace_ours_only_when_they_come()
    {
        using var game = new TestHost();
        game.Log.Expect("Terms and conditions couldn't be fetched");
        // Only the privacy address gets an answer. The terms request fails, is logged, and must
        // leave the configured text in place.
        game.Web.Answer("texts.test/privacy", "New <b>text");
        Config.privacyPolicyTextFetchURL = "https://texts.test/privacy";
        Config.termsAndConditionsTextFetchURL = "https://texts.test/terms";
        var own = Config.termsAndConditionsText;
        KVR_PrivacyPolicy.Initialize();
        game.Frames(5);
        // A zero-width space is put behind the "<" of fetched text, which breaks up the tag while
        // the text looks the same to the reader.
        Assert.Equal("New <\u200Bb>text", KVR_PrivacyPolicy.PrivacyPolicyText);
        Assert.Equal(own, KVR_PrivacyPolicy.TermsAndConditionsText);
    }
}
