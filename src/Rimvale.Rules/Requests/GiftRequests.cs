namespace Rimvale.Rules;

// In these requests, friends are named by the ids of their social accounts.

/// <summary>A request to give a friend coins. It has no effect if the player already gave this friend some within the last day.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.REQUEST_FB_GIFT, "onRequestFBGift", MayBeRefused = true)]
public sealed record SendGiftRequest(string friendsFBIds) : UpdateRequest;

/// <summary>A request to take the gifts of some friends, and to give each of them one in return.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.ACCEPT_FB_GIFT, "onAcceptFBGift")]
public sealed record AcceptGiftsRequest(List<string> friendsFBIds) : UpdateRequest<Granted>;

public static class GiftRules
{
    /// <summary>How long a gift can be taken, and how long a player waits before the next gift to the same friend, in seconds.</summary>
    public const long Period = 86400;

    /// <summary>Returns the contents of a gift, such as "oc2-o1-50" for 50 coins.</summary>
    public static string GetContent(RG_VDDataHolder game) => $"{VDConstants.GoldCoins}-{game.RGMasterValues.fbGiftRewards}";

    /// <summary>
    /// Whether a gift was given less than a <see cref="Period"/> ago. Its time may also be in the future, if the clock was ahead.
    /// </summary>
    /// <param name="given">When the gift was given, in seconds since 1970, or 0 if there was none.</param>
    public static bool IsRecent(long given, long now) => Math.Abs(now - given) < Period;
}
