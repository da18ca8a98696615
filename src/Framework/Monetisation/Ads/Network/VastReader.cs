using System.Globalization;
using System.Xml;
using System.Xml.Linq;

namespace Duskline.Framework;

/// <summary>
/// Reads an ad server's answer in the open form VAST. The first advert that brings a picture counts; videos,
/// scripts and answers that point to other servers are passed over.
/// </summary>
static class VastReader
{
    public const int MostBytes = 1 << 18;

    // An answer needs about ten levels; a deeper one wants to break us.
    const int MostDepth = 32,
        MostCalls = 20;
    const float Shortest = 3,
        Longest = 60,
        WidestPicture = 1920;

    /// <summary>
    /// What was sent, and where its picture lies. No clip = the server has nothing to show.
    /// </summary>
    /// <param name="Clip">Without its picture.</param>
    /// <param name="Picture">Blank = none of its pictures can be used.</param>
    public readonly record struct Answer(AdClip? Clip, string Picture);

    /// <summary>
    /// Throws <see cref="XmlException"/> for everything that is no such answer. Any thread.
    /// </summary>
    public static Answer Read(byte[] text, AdFormat format)
    {
        var root = Parse(text);
        if (root.Name.LocalName != "VAST")
            throw new XmlException($"An answer begins with VAST, not with {root.Name.LocalName}");
        Answer unusable = default;
        foreach (var ad in root.Elements().Where(part => part.Name.LocalName == "Ad"))
        {
            if (Child(ad, "InLine") is not { } inline)
                continue;
            var answer = ReadAd(ad, inline, format);
            if (answer.Picture != "")
                return answer;
            unusable = unusable.Clip is null ? answer : unusable;
        }
        return unusable;
    }

    static XElement Parse(byte[] text)
    {
        // No DTD and no outside parts: they could swell without end or read files.
        var careful = new XmlReaderSettings
        {
            DtdProcessing = DtdProcessing.Prohibit,
            XmlResolver = null,
            MaxCharactersInDocument = MostBytes,
            IgnoreComments = true,
            IgnoreProcessingInstructions = true,
        };
        using (var reader = XmlReader.Create(new MemoryStream(text), careful))
            while (reader.Read())
                if (reader.Depth > MostDepth)
                    throw new XmlException("The answer is nested too deeply");
        using var again = XmlReader.Create(new MemoryStream(text), careful);
        return XDocument.Load(again).Root!;
    }

    static Answer ReadAd(XElement ad, XElement inline, AdFormat format)
    {
        var clip = new AdClip
        {
            Id = ad.Attribute("id")?.Value ?? "",
            Title = TextOf(inline, "AdTitle"),
            Network = TextOf(inline, "AdSystem"),
            Revenue = PriceOf(inline),
        };
        Collect(clip, AdClip.Impression, All(inline, "Impression"));
        Collect(clip, AdClip.Error, All(inline, "Error"));
        bool fillsScreen = format is AdFormat.Interstitial or AdFormat.Rewarded;
        foreach (var part in inline.Descendants())
            if (part.Name.LocalName == (fillsScreen ? "Linear" : "NonLinear"))
            {
                var picture = fillsScreen
                    ? PictureOf(part, "MediaFile", "type")
                    : PictureOf(part, "StaticResource", "creativeType");
                if (picture == "")
                    continue;
                ReadCreative(clip, part, fillsScreen ? part : part.Parent!);
                return new(clip, picture);
            }
        return new(clip, "");
    }

    static void ReadCreative(AdClip clip, XElement part, XElement eventsOwner)
    {
        if (SecondsOf(TextOf(part, "Duration"), 0) is { } seconds)
            clip.Seconds = Math.Clamp(seconds, Shortest, Longest);
        if (SecondsOf(part.Attribute("skipoffset")?.Value ?? "", clip.Seconds) is { } skip)
            clip.SkipSeconds = Math.Clamp(skip, 0, clip.Seconds);
        foreach (var tracking in All(eventsOwner, "Tracking"))
            if (tracking.Attribute("event")?.Value is { } moment)
                Collect(clip, moment, [tracking]);
        Collect(clip, AdClip.Click, All(part, "ClickTracking").Concat(All(part, "NonLinearClickTracking")));
        var link = TextOf(part, "ClickThrough") + TextOf(part, "NonLinearClickThrough");
        clip.Link = Web.IsPrivate(link) ? link : "";
    }

    /// <summary>The widest that fits the screen.</summary>
    static string PictureOf(XElement creative, string element, string typeName)
    {
        var (best, widest) = ("", -1f);
        foreach (var file in All(creative, element))
        {
            var type = file.Attribute(typeName)?.Value.Trim().ToLowerInvariant();
            var address = file.Value.Trim();
            NumberText.TryFloat(file.Attribute("width")?.Value, out var width);
            if (type is not ("image/png" or "image/jpeg" or "image/jpg" or "image/webp"))
                continue;
            if (!Web.IsPrivate(address))
                continue;
            if (width > widest && width <= WidestPicture)
                (best, widest) = (address, width);
        }
        return best;
    }

    static void Collect(AdClip clip, string moment, IEnumerable<XElement> from)
    {
        if (!clip.Calls.TryGetValue(moment, out var list))
            clip.Calls[moment] = list = [];
        foreach (var element in from)
            if (list.Count < MostCalls && element.Value.Trim() is var address && Web.IsPrivate(address))
                list.Add(address);
    }

    /// <summary>Servers name the price of one showing, or of a thousand.</summary>
    static double PriceOf(XElement inline)
    {
        if (Child(inline, "Pricing") is not { } pricing)
            return 0;
        if (!double.TryParse(pricing.Value, NumberStyles.Float, CultureInfo.InvariantCulture, out var price))
            return 0;
        if (!double.IsFinite(price) || price < 0)
            return 0;
        return string.Equals(pricing.Attribute("model")?.Value, "cpm", StringComparison.OrdinalIgnoreCase)
            ? price / 1000
            : price;
    }

    /// <summary>"00:00:08", "00:00:08.500", or a part of the whole: "25%".</summary>
    static float? SecondsOf(string text, float whole)
    {
        if (text.EndsWith('%') && NumberText.TryFloat(text[..^1], out var percent) && float.IsFinite(percent))
            return whole * percent / 100;
        return TimeSpan.TryParse(text, CultureInfo.InvariantCulture, out var time)
            ? (float)time.TotalSeconds
            : null;
    }

    static XElement? Child(XElement of, string name) =>
        of.Elements().FirstOrDefault(part => part.Name.LocalName == name);

    static IEnumerable<XElement> All(XElement below, string name) =>
        below.Descendants().Where(part => part.Name.LocalName == name);

    static string TextOf(XElement below, string name) =>
        All(below, name).FirstOrDefault()?.Value.Trim() ?? "";
}
