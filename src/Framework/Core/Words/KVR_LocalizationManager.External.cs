namespace Duskline.Framework;

/// <summary>
/// Translation by whoever the scene wires: it is asked, and answers before the request returns.
/// </summary>
public sealed partial class KVR_LocalizationManager
{
    string? _getLocalizedValue;
    (string? Text, Text? Label, string? Font) _getLocalizedValueWithText;

    /// <summary>Goes along with every request.</summary>
    public string FontKey = "";
    public SceneEvent<string> OnTranslateRequest = new();
    public SceneEvent<string> OnTranslateResponse = new();
    public SceneEvent<(string? Text, Text? Label, string? Font)> OnTranslateRequestWithText = new();
    public SceneEvent<(string? Text, Text? Label, string? Font)> OnTranslateResponseWithText = new();

    /// <summary>The answer; the key itself when nobody answers or the answer is empty.</summary>
    public string GetLocalizedValueAndAddLocalizeComponent(string key, Text? text)
    {
        // Or a request without an answer would show the text of the one before.
        _getLocalizedValueWithText = default;
        OnTranslateRequestWithText.Raise((key, text, FontKey));
        var answer = _getLocalizedValueWithText.Text;
        return string.IsNullOrEmpty(answer) ? key : answer;
    }

    /// <summary>The answer as it came; null when nobody answers.</summary>
    public string? GetLocalizedValueAndAddLocalizeComponent(string key, Component? text)
    {
        _ = GetLocalizedValueAndAddLocalizeComponent(key, text as Text);
        return _getLocalizedValueWithText.Text;
    }

    public void GetRespond(string text)
    {
        _getLocalizedValue = text;
        OnTranslateResponse.Raise(text);
    }

    public void GetRespondWithComponent((string? Text, Text? Label, string? Font) answer)
    {
        _getLocalizedValueWithText = answer;
        OnTranslateResponseWithText.Raise(answer);
    }
}
