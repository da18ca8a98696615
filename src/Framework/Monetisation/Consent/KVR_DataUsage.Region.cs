/*
 * Looks up the player's privacy region through a web service and keeps it in static state, so a
 * known region isn't asked for again. FindRegion is the entry: it deals with a missing address,
 * awaits RetrieveGeoLocation and settles what that left open. The configured method decides both
 * the path requested and which reader, ReadEea or ReadLaw, interprets the reply. Failures end in
 * Safe with GeoLocationFetchingFailed set, so the caller gets no exception from a bad request or
 * reply.
 */
namespace Duskline.Framework;

/// <summary>Whose law on privacy holds where the player is.</summary>
public enum Region
{
    /// <summary>
    /// Means not looked up yet. It has to stay the first member, because _currentRegion starts at
    /// zero.
    /// </summary>
    Unknown,

    /// <summary>
    /// None of the others, or not to be found out. The player is asked there as everywhere.
    /// </summary>
    Safe,
    EuropeEconomicArea,
    /// <summary>
    /// Only ReadLaw can give this; the advert service's reply has no way to tell it.
    /// </summary>
    California,
}

/// <summary>Finds out in which region the player is. Only noted: he is asked in all of them.</summary>
public sealed partial class KVR_DataUsage
{
    const int LongestAnswer = 10_000;

    static Region _currentRegion;

    /// <summary>
    /// Tells a Safe that was assumed after a failure from a Safe that the service's answer gave.
    /// </summary>
    public static bool GeoLocationFetchingFailed { get; private set; }
    public static Region CurrentRegion => _currentRegion;

    async Task FindRegion(KVR_DataUsageConfig config, CancellationToken token)
    {
        if (_currentRegion != Region.Unknown)
            return;
        if (string.IsNullOrWhiteSpace(config.regionServiceAddress))
        {
            config.DebugLog("No region service is set. The player is asked as everywhere.");
            (_currentRegion, GeoLocationFetchingFailed) = (Region.Safe, true);
            return;
        }
        config.DebugLog("Current Region is not determined yet. Fetching GDPR status...");
        await RetrieveGeoLocation(config, token);
        // Still open here when the token was cancelled during the request: that path returns
        // without setting either value, and the lines below settle it as Safe.
        if (_currentRegion != Region.Unknown || GeoLocationFetchingFailed)
            return;
        config.DebugLogError("GeoLocation fetching did not resolve region. Defaulting to Safe region.");
        (_currentRegion, GeoLocationFetchingFailed) = (Region.Safe, true);
    }

    static async Task RetrieveGeoLocation(KVR_DataUsageConfig config, CancellationToken token)
    {
        config.DebugLog("Checking internet connectivity...");
        // Checked first, so that an offline player doesn't wait for a request to time out.
        if (!Web.Online)
        {
            EndFetchGdprRoutineWithFailure(config, "No internet");
            return;
        }
        try
        {
            var method = config.GeoLocationDetectionMethod;
            // The throw lies inside the try, so a method without a path ends as a failed lookup
            // and not as an exception for the caller.
            var path = method switch
            {
                GeoLocationDetectionURL.AdService => "/getconfig/pubvendors",
                GeoLocationDetectionURL.EngineService => "/api/v1/user-lookup",
                _ => throw new ArgumentOutOfRangeException(nameof(config), $"There is no method {method}."),
            };
            // A base address with or without a closing slash gives the same result, since each
            // path brings its own.
            var request = new WebRequest(config.regionServiceAddress.TrimEnd('/') + path)
            {
                TimeOut = GlobalTimeoutSeconds,
                MostBytes = LongestAnswer,
            };
            using var call = Web.Send(request);
            // Cancelling aborts the call and so ends the await. Declared after the call, the
            // registration is disposed before it, so a late cancellation can't abort a disposed
            // call.
            using var registration = token.Register(call.Abort, useSynchronizationContext: true);
            await call;
            // Comes before the check for success, or a cancelled request would be logged as a
            // request error.
            if (token.IsCancellationRequested)
                return;
            if (!call.Succeeded)
            {
                EndFetchGdprRoutineWithFailure(config, $"Request error - {call.Error}");
                return;
            }
            // If the reply can't be read, the reader throws before the assignment, and the catch
            // sets Safe. The failure flag is therefore cleared only after a successful reading.
            _currentRegion =
                method == GeoLocationDetectionURL.AdService ? ReadEea(call.Text) : ReadLaw(call.Text);
            GeoLocationFetchingFailed = false;
            config.DebugLog($"GeoLocation request completed: {_currentRegion}");
        }
        catch (Exception e)
        {
            EndFetchGdprRoutineWithFailure(config, $"Request exception - {e.Message}");
        }
    }

    /// <summary>
    /// The service's yes also covers "unknown", so a doubtful place counts as European. Without
    /// that member in the reply the value stays false, which gives Safe.
    /// </summary>
    static Region ReadEea(string answer) =>
        Json.Read<EEAInfo>(answer).is_request_in_eea_or_unknown ? Region.EuropeEconomicArea : Region.Safe;

    /// <summary>
    /// Case doesn't matter: "gdpr" gives EuropeEconomicArea and "ccpa" California. Another
    /// identifier gives Safe as a proper answer, whereas a missing one throws and counts as a
    /// failure.
    /// </summary>
    static Region ReadLaw(string answer) =>
        Json.Read<ServiceGdprInfo>(answer).identifier?.ToUpperInvariant() switch
        {
            "GDPR" => Region.EuropeEconomicArea,
            "CCPA" => Region.California,
            null => throw new FormatException("The answer names no identifier."),
            _ => Region.Safe,
        };

    static void EndFetchGdprRoutineWithFailure(KVR_DataUsageConfig config, string reason)
    {
        // Region and flag are set together: the region leaves Unknown, so a later FindRegion
        // doesn't try again, and the flag records that it was a guess.
        config.DebugLogError($"GDPR fetching failed. Reason: {reason}");
        (_currentRegion, GeoLocationFetchingFailed) = (Region.Safe, true);
    }

    /// <summary>What the advert service answers.</summary>
    sealed class EEAInfo
    {
        public bool is_request_in_eea_or_unknown = false;
    }

    /// <summary>What the other service answers; only the first member decides.</summary>
    sealed class ServiceGdprInfo
    {
        /// <summary>
        /// Stays null when the reply lacks it, which ReadLaw turns into an exception.
        /// </summary>
        public string? identifier = null;
    }
}
