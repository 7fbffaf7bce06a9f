using System.Globalization;
using Rimvale.Rules.Cards;

namespace Rimvale.Shared;

public enum GAME_MODE { ONE_VS_ONE, PLAY_VS_FRIENDS, CHALLENGE }

public enum STORE_BOX_TYPE { COMMON, UNCOMMON, RARE, EPIC, LEGENDRAY }

/// <summary>The pictures and colours of cards, balls, rarities, currencies, leagues and stats, for all screens.</summary>
/// <param name="art">The game's pictures.</param>
/// <param name="getConfiguration">Returns the current configuration, which contains the cards.</param>
public sealed class CommonCardResourceManager(Art art, Func<RG_VDDataHolder> getConfiguration)
{
    /// <summary>
    /// The names of the leagues' badges, from the lowest league to the highest. A league's id is its position here, counted from 1.
    /// </summary>
    static readonly string[] Leagues = ["pebble", "meadow", "orchard", "forest", "river", "cliff", "cloud", "glacier", "summit"];

    /// <summary>Returns the picture of a card by its code, or null if there is no such card or picture.</summary>
    public Picture? GetCardImage(string code) =>
        getConfiguration().GetCardItemWithID(code) is { } card ? GetCardImage(card.type) : null;

    public Picture? GetCardImage(CARD_TYPE kind)
    {
        var name = $"cards/{NameOf(kind)}";
        return art.Has(name) ? art[name] : null;
    }

    /// <summary>Returns the name that data files and pictures use for a kind of card, such as "brick-wall".</summary>
    public static string NameOf(CARD_TYPE kind) => kind.ToString().ToLowerInvariant().Replace('_', '-');

    /// <summary>
    /// Returns the picture of a ball's body, without the light on it. Unknown codes get the first ball, and an empty one gets null.
    /// </summary>
    public Picture? GetBallIconImage(string code) => code is "" ? null : art[BallLook.Of(code).Picture];

    /// <summary>Returns the frame of a card.</summary>
    public Picture GetCardBorderIcon(CARD_BALL_TYPE rarity) => art[$"cards/frame-{NameOf(rarity)}"];

    /// <summary>Returns the number of diamonds that show a rarity: 0 for what every player has from the start.</summary>
    public static int GetDiamonds(CARD_BALL_TYPE rarity) => rarity switch
    {
        CARD_BALL_TYPE.COMMON => 1,
        CARD_BALL_TYPE.UNCOMMON => 2,
        CARD_BALL_TYPE.RARE => 3,
        CARD_BALL_TYPE.EPIC => 4,
        CARD_BALL_TYPE.LEGENDRAY => 5,
        _ => 0,
    };

    /// <summary>Returns the colour of a rarity.</summary>
    public static Color GetcolorType(CARD_BALL_TYPE rarity) => ColorsOf(rarity).Main;

    /// <summary>Returns the darker shade of a rarity's colour. White text can be read on it.</summary>
    public static Color GetDarkColorTypeList(CARD_BALL_TYPE rarity) => ColorsOf(rarity).Dark;

    /// <summary>Returns the colour that stands for a type of box.</summary>
    public static Color GetStoreCardBallColorType(STORE_BOX_TYPE type) => GetcolorType(type switch
    {
        STORE_BOX_TYPE.UNCOMMON => CARD_BALL_TYPE.UNCOMMON,
        STORE_BOX_TYPE.RARE => CARD_BALL_TYPE.RARE,
        STORE_BOX_TYPE.EPIC => CARD_BALL_TYPE.EPIC,
        STORE_BOX_TYPE.LEGENDRAY => CARD_BALL_TYPE.LEGENDRAY,
        _ => CARD_BALL_TYPE.COMMON,
    });

    /// <summary>Returns the icon of a currency or a ticket, or null for other rewards.</summary>
    public Picture? GetCoinOrGemIcon(SG_REWARD_TYPE reward) => reward switch
    {
        SG_REWARD_TYPE.COINS => art["icons/coin"],
        SG_REWARD_TYPE.CASH => art["icons/gem"],
        SG_REWARD_TYPE.TICKET => art["icons/ticket"],
        _ => null,
    };

    public Picture GetGameTypeIcon(GAME_MODE mode) => art[mode switch
    {
        GAME_MODE.PLAY_VS_FRIENDS => "home/mode-friends",
        GAME_MODE.CHALLENGE => "home/mode-challenge",
        _ => "home/mode-duel",
    }];

    public Picture GetStatsIcons(STATSICONS stat) => art[stat switch
    {
        STATSICONS.THREE_POINT_RANGE => "icons/far-shots",
        STATSICONS.BALL_RESPAWN_SPEED => "icons/next-ball",
        STATSICONS.ARC_DRAW_LENGTH => "icons/aim",
        STATSICONS.DURATION => "icons/clock",
        STATSICONS.LOAD_TIME => "icons/lock",
        STATSICONS.STREAK_MODIFIER => "icons/flame",
        STATSICONS.EFFECTIVENESS or STATSICONS.NONE => "icons/lightning",
        _ => "icons/star",
    }];

    /// <summary>Returns the badge of a league by its id, or null if there is no such league, as for a player without one.</summary>
    public Picture? GetLeagueIconSprite(string id) => FindLeague(id) is { } name ? art[$"leagues/{name}"] : null;

    /// <summary>Returns the badge of a league for large sizes, by the league's id, or null if there is no such league.</summary>
    public Picture? GetLeagueBannerSprite(string id) => FindLeague(id) is { } name ? art[$"leagues/{name}-large"] : null;

    static string? FindLeague(string id) =>
        int.TryParse(id, CultureInfo.InvariantCulture, out var place) && place >= 1 && place <= Leagues.Length ? Leagues[place - 1] : null;

    public static string NameOf(CARD_BALL_TYPE rarity) => rarity switch
    {
        CARD_BALL_TYPE.UNCOMMON => "uncommon",
        CARD_BALL_TYPE.RARE => "rare",
        CARD_BALL_TYPE.EPIC => "epic",
        CARD_BALL_TYPE.LEGENDRAY => "legendary",
        _ => "common",
    };

    static (Color Main, Color Dark) ColorsOf(CARD_BALL_TYPE rarity) => rarity switch
    {
        CARD_BALL_TYPE.UNCOMMON => (Palette.Leaf, Color.FromHex("#1F9E4B")),
        CARD_BALL_TYPE.RARE => (Palette.Sky, Color.FromHex("#1D7FC4")),
        CARD_BALL_TYPE.EPIC => (Palette.Grape, Color.FromHex("#6E37B0")),
        CARD_BALL_TYPE.LEGENDRAY => (Color.FromHex("#FFB020"), Color.FromHex("#C9780A")),
        _ => (Color.FromHex("#8DA9C4"), Color.FromHex("#5E7C9C")),
    };
}
