namespace Rimvale.Rules;

/// <summary>A timed single-player challenge.</summary>
public sealed record ChallengeMainConfigInfo
{
    const string DefaultRules = "Shoot <b> 5 balls </b> against Lower Ceiling and Bounce shoot.";

    public int enabled { get; set; }
    public string categoryCode { get; set; } = "";
    public string label { get; set; } = "";
    public string code { get; set; } = "";
    public string challengeid { get; set; } = "";
    public string challengeName { get; set; } = "";
    public string challengeRulesText { get; set; } = "";
    public string challengetimer { get; set; } = "";
    public int shotsallowed { get; set; }
    public string balloverride { get; set; } = "";
    public int freetickets { get; set; }

    /// <summary>The qualified code of the challenge's rules.</summary>
    public string milestoneconfigid { get; set; } = "";

    public long starttime { get; set; }
    public long endtime { get; set; }
    public int weekopencycle { get; set; }
    public int weekclosedcycle { get; set; }
    public int repeatcycle { get; set; }

    /// <summary>The number by which sessions and requests name the challenge.</summary>
    public int objectId { get; set; }
    public int challengeCode { get; set; }

    public int challengeFormat { get; set; }

    internal static ChallengeMainConfigInfo Read(ConfigEntry challenge) => new()
    {
        enabled = challenge.Optional("enabled", 0),
        categoryCode = challenge.Optional("categoryCode", ""),
        label = challenge.Optional("label", ""),
        code = challenge.Optional("code", ""),
        challengeid = challenge.Optional("challengeid", ""),
        challengeName = challenge.Optional("challengename", ""),
        challengeRulesText = challenge.Optional("description", "") is { Length: > 0 } rules ? rules : DefaultRules,
        challengetimer = challenge.Optional("challengetimer", ""),
        shotsallowed = challenge.Optional("shotsallowed", 0),
        balloverride = challenge.Optional("balloverride", ""),
        freetickets = challenge.Optional("freetickets", 0),
        milestoneconfigid = challenge.Optional("milestoneconfigid", ""),
        starttime = challenge.Defaulted("starttime", 0L),
        endtime = challenge.Defaulted("endtime", 0L),
        weekopencycle = challenge.Optional("weekopencycle", 0),
        weekclosedcycle = challenge.Optional("weekclosedcycle", 0),
        repeatcycle = challenge.Optional("repeatcycle", 0),
        challengeCode = challenge.Defaulted("objectId", 0),
        objectId = challenge.Defaulted("objectId", 0),
        challengeFormat = challenge.Defaulted("challengeformat", 0),
    };
}

/// <summary>A pack of challenge tickets.</summary>
public sealed record EventTickets
{
    public int objectId { get; set; }
    public int ticketsCount { get; set; }
    public string code { get; set; } = "";
    public string ticketTitle { get; set; } = "";
    public string ticketNameForAnalytics { get; set; } = "";

    internal static EventTickets Read(ConfigEntry pack) => new()
    {
        objectId = pack.Defaulted("objectId", 0),
        ticketsCount = pack.Defaulted("ticketCount", 0),
        code = pack.Defaulted("code", ""),
        ticketTitle = pack.Defaulted("label", ""),
        ticketNameForAnalytics = pack.Defaulted("label", ""),
    };
}
