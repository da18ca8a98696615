namespace Duskline.Framework;

/// <summary>Shows the privacy policy and the terms, in the browser or in a window of the game.</summary>
public static class KVR_PrivacyPolicy
{
    /// <summary>More than any policy needs, and still quickly set.</summary>
    const int LongestText = 100_000;

    const string NoPrivacy = "Privacy Policy is currently unavailable. Please try again later.";
    const string NoTerms = "Terms and Conditions are currently unavailable. Please try again later.";
    const string NoPrivacyHere =
        "WARNING: YOU ARE IN OFFLINE MODE AND\nNO PRIVACY POLICY TEXT FOUND IN CONFIG\nPLEASE ENTER PP TEXT";
    const string NoTermsHere =
        "WARNING: YOU ARE IN OFFLINE MODE AND\nNO TERMS AND CONDITIONS TEXT FOUND IN CONFIG\nPLEASE ENTER TC TEXT";

    public static KVR_DataUsageConfig? Config => KVR_DataUsageConfig.Instance;
    public static string PrivacyPolicyText => Config?.privacyPolicyText ?? "";
    public static string TermsAndConditionsText => Config?.termsAndConditionsText ?? "";
    public static string PrivacyPolicyURL => Config?.privacyPolicyURL ?? "";
    public static string TermsAndConditionsURL => Config?.termsAndConditionsURL ?? "";

    /// <summary>Gets both texts ready, newer ones from the web if there are any.</summary>
    public static void Initialize()
    {
        if (Config is not { } config)
            return;
        if (config.Mode == PrivacyPolicyMode.InGameModel)
        {
            World.Host.Run(FetchText(config));
            return;
        }
        config.DebugLog("Using Offline mode");
        if (config.privacyPolicyText == "")
            config.privacyPolicyText = NoPrivacyHere;
        if (config.termsAndConditionsText == "")
            config.termsAndConditionsText = NoTermsHere;
    }

    static IEnumerator<Wait> FetchText(KVR_DataUsageConfig config)
    {
        using var privacy = FetchRequestFromUrl(config, config.privacyPolicyTextFetchURL);
        using var terms = FetchRequestFromUrl(config, config.termsAndConditionsTextFetchURL);
        if (privacy is not null)
            yield return Wait.For(privacy);
        config.privacyPolicyText = Choose(
            config,
            privacy,
            config.privacyPolicyText,
            "Privacy Policy",
            NoPrivacy
        );
        if (terms is not null)
            yield return Wait.For(terms);
        config.termsAndConditionsText = Choose(
            config,
            terms,
            config.termsAndConditionsText,
            "Terms and conditions",
            NoTerms
        );
    }

    static WebCall? FetchRequestFromUrl(KVR_DataUsageConfig config, string address) =>
        string.IsNullOrWhiteSpace(address)
            ? null
            : Web.Send(new(address) { TimeOut = config.TimeoutSeconds, MostBytes = LongestText });

    /// <summary>What came from the web, else the game's own text, else a word of excuse.</summary>
    static string Choose(KVR_DataUsageConfig config, WebCall? call, string own, string what, string excuse)
    {
        if (call is { Succeeded: true })
            // Its marks would be taken for ours.
            return TextBase.Escape(call.Text);
        if (call is not null)
        {
            config.DebugLogError($"{what} couldn't be fetched");
            return own == "" ? excuse : own;
        }
        if (own == "")
            config.DebugLogError($"{what} URL is invalid");
        else
            config.DebugLog($"{what} URL is invalid, using default text");
        return own;
    }

    /// <param name="asker">Where he reads of it; see <see cref="PopupInfo{T}"/>.</param>
    public static void DisplayPrivacyPolicy(SceneObject? asker = null) =>
        Display("Privacy Policy", PrivacyPolicyText, PrivacyPolicyURL, asker);

    /// <inheritdoc cref="DisplayPrivacyPolicy"/>
    public static void DisplayTermsAndConditions(SceneObject? asker = null) =>
        Display("Terms & Conditions", TermsAndConditionsText, TermsAndConditionsURL, asker);

    static void Display(string title, string text, string address, SceneObject? asker)
    {
        if (Config is not { } config)
            return;
        if (config.Mode == PrivacyPolicyMode.Webpage)
            Device.OpenLink(address);
        else if (config.Mode == PrivacyPolicyMode.InGameModel)
            ShowPopup(config, title, text, asker);
    }

    static void ShowPopup(KVR_DataUsageConfig config, string title, string text, SceneObject? asker)
    {
        if (Here.Screens is not { } windows)
            return;
        bool isWide = Screen.Height < Screen.Width;
        if (config.spawnUiWithAddressables)
            windows.SpawnPopupWithName(
                new(isWide ? config.wideScreenName : config.portraitUIName, Asker: asker),
                actions: new(Fill)
            );
        else if ((isWide ? config.wideScreenPrefab : config.portraitPrefab) is { } template)
            Fill(windows.SpawnPopupWithPrefab(new(template.Root)).Object);

        void Fill(SceneObject window)
        {
            if (window.GetInChildren<KVR_PrivacyPolicyUI>(inactive: true) is not { } page)
                return;
            page.title.Text = Words.Find(title) ?? title;
            page.body.Text = Words.Find(text) ?? text;
        }
    }
}
