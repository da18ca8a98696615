namespace Duskline.Framework;

/// <summary>The consent window: what it is about, two links to read more, and one button to agree.</summary>
public sealed class KVR_DataUsageUI : Component, IPointerClick
{
    const string Link = "<link=\"{0}\"><color=#{2}><b>{1}</b></color></link>";
    const string Privacy = "privacy";
    const string Terms = "terms";

    public Text? title;
    public Text body = null!;
    public Button okButton = null!;
    public Text? okButtonText;
    public Color LinkColor = new(0, 192 / 255f, 0);

    [State]
    public KVR_DataUsageConfig Config = null!;

    [State]
    public string dataConsentCheckMainText = "";

    [State]
    public string dataConsentCheckPpPart = "Privacy Policy";

    [State]
    public string dataConsentCheckTosPart = "Terms of Service";

    public void Initialize(KVR_DataUsageConfig config)
    {
        Config = config;
        if (title.Alive())
            title.Text = title.Text.Replace("{0}", App.ProductName);
        okButton.OnClick.Add(OnOkClick);
        Localize();
    }

    public void Localize()
    {
        var keys = Config.Keys;
        if (title.Alive())
            title.Text = Resolve(keys.ThanksForDownloading, title);
        dataConsentCheckPpPart = Resolve(keys.DataConsentCheckPP, body);
        dataConsentCheckTosPart = Resolve(keys.DataConsentCheckToS, body);
        var privacy = string.Format(null, Link, Privacy, dataConsentCheckPpPart, LinkColor.ToHex());
        var terms = string.Format(null, Link, Terms, dataConsentCheckTosPart, LinkColor.ToHex());
        var values = new Dictionary<string, string>
        {
            ["productName"] = App.ProductName,
            ["minimumAge"] = NumberText.Of(Config.minimumAge),
            ["companyName"] = App.CompanyName,
            ["ppLink"] = privacy,
            ["tosLink"] = terms,
        };
        bool isAnswered = KVR_DataUsage.GetUserConsent() != UserResponse.Unknown;
        dataConsentCheckMainText = Resolve(
            isAnswered ? keys.DataConsentCheck_Confirmed : keys.DataConsentCheck,
            body,
            $"By tapping the Confirm and Play button, you confirm that you are at least {Config.minimumAge} years old "
                + $"and have read, understood and accepted {App.CompanyName}'s {privacy} and {terms}. \n\n"
                + "Before playing our games, you'll need to agree to our Privacy Policy and Terms of Service",
            values
        );
        if (okButtonText.Alive())
            okButtonText.Text = Resolve(keys.ConfirmAndPlay, okButtonText);
    }

    /// <summary>Ties the label to the term, and gives its text.</summary>
    static string Resolve(
        string key,
        Text label,
        string byDefault = "",
        Dictionary<string, string>? values = null
    )
    {
        var words = KVR_LocalizationManager.Instance;
        var found = words.OrNull()?.GetLocalizedValueAndAddLocalizeComponent(key, label, values);
        return string.IsNullOrEmpty(found) ? byDefault : found;
    }

    static void OnOkClick() => KVR_DataUsage.SetUserConsent(UserResponse.Yes);

    public void OnPointerClick(PointerEvent e)
    {
        switch (body.LinkAt(e.Position, e.Camera))
        {
            case Privacy:
                KVR_PrivacyPolicy.DisplayPrivacyPolicy(Object);
                break;
            case Terms:
                KVR_PrivacyPolicy.DisplayTermsAndConditions(Object);
                break;
        }
    }
}
