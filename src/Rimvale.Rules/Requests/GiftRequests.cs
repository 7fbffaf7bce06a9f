namespace Rimvale.Rules;

// Friends go by the ids of their accounts here.

/// <summary>Gives a friend coins. Who had a gift within the last day gets no other one.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.REQUEST_FB_GIFT, "onRequestFBGift", MayBeRefused = true)]
public sealed record SendGiftRequest(string friendsFBIds) : UpdateRequest;

/// <summary>Takes what friends gave, and gives each of them something back.</summary>
[Update(SERVER_UPDATE_REQUEST_TYPE.ACCEPT_FB_GIFT, "onAcceptFBGift")]
public sealed record AcceptGiftsRequest(List<string> friendsFBIds) : UpdateRequest<Granted>;

public static class GiftRules
{
    /// <summary>So many seconds a gift waits, and so long its giver does until the next one.</summary>
    public const long Period = 86400;

    /// <summary>What is in a gift, such as "oc2-o1-50".</summary>
    public static string GetContent(RG_VDDataHolder game) => $"{VDConstants.GoldCoins}-{game.RGMasterValues.fbGiftRewards}";

    /// <summary>Whether a gift was given within that time. One from the future was given while the clock was ahead.</summary>
    /// <param name="given">In seconds since 1970; 0 for none.</param>
    public static bool IsRecent(long given, long now) => Math.Abs(now - given) < Period;
}
