/*
 * Reads a challenge from its configuration entry and fills gaps with defaults, so that an
 * incomplete entry still gives a usable record. Only the difficulty and the rules text need more
 * than a plain default.
 */
namespace Rimvale.Rules;

/// <summary>
/// The configuration gives the difficulty as a number that is cast to this enum, so the order
/// matters: 2 becomes MEDIUM. The cast doesn't check the range, and 7 would give a value without a
/// name.
/// </summary>
public enum CHALLENGE_MODETYPE { NONE, EASY, MEDIUM, HARD }

/// <summary>A timed single-player challenge.</summary>
public sealed record ChallengeMainConfigInfo
{
    const string DefaultRules = "Shoot <b> 5 balls </b> against Lower Ceiling and Bounce shoot.";

    public string challengeid { get; set; } = "";
    public string challengeName { get; set; } = "";
    public string challengeRulesText { get; set; } = "";

    /// <summary>The difficulty. It decides how much the boxes from this challenge contain.</summary>
    public CHALLENGE_MODETYPE challengeMode { get; set; }

    public int shotsallowed { get; set; }
    public int freetickets { get; set; }

    /// <summary>The qualified code of the challenge's rules.</summary>
    public string milestoneconfigid { get; set; } = "";

    public long starttime { get; set; }
    public long endtime { get; set; }

    /// <summary>The number that identifies the challenge in sessions and requests.</summary>
    public int objectId { get; set; }

    /// <summary>
    /// The difficulty is first read as text, because an empty one has no number to convert and must
    /// become NONE. An empty description is replaced by DefaultRules.
    /// </summary>
    internal static ChallengeMainConfigInfo Read(ConfigEntry challenge) => new()
    {
        challengeid = challenge.Optional("challengeid", ""),
        challengeName = challenge.Optional("challengename", ""),
        challengeRulesText = challenge.Optional("description", "") is { Length: > 0 } rules ? rules : DefaultRules,
        challengeMode = challenge.Optional("difficultyflag", "") is ""
            ? CHALLENGE_MODETYPE.NONE
            : (CHALLENGE_MODETYPE)challenge.Required<int>("difficultyflag"),
        shotsallowed = challenge.Optional("shotsallowed", 0),
        freetickets = challenge.Optional("freetickets", 0),
        milestoneconfigid = challenge.Optional("milestoneconfigid", ""),
        starttime = challenge.Defaulted("starttime", 0L),
        endtime = challenge.Defaulted("endtime", 0L),
        objectId = challenge.Defaulted("objectId", 0),
    };
}
