/*
 * Gives names to the fixed codes with which the game, its server and the configuration refer to
 * the same data. Codes come in three forms: a category ("oc" and a number), an item ("o" and a
 * number), and a category and item joined by "-". There is no logic or state here, only
 * compile-time constants. The compiler copies their values into the assemblies that use them, so
 * after a change each of those must be rebuilt, or it keeps the old code.
 */
namespace Rimvale.Rules;

/// <summary>The codes that the configuration, the game and its server share.</summary>
public static class VDConstants
{
    /// <summary>
    /// The numbers have gaps and don't follow the order of the lines, as "oc48" shows, so a code
    /// can't be worked out from its neighbours.
    /// </summary>
    public const string CARDS_CATEGORY = "oc1";
    public const string CURRENCY_CATEGORY = "oc2";
    public const string TICKETS_CATEGORY = "oc48";
    public const string BALLS_CATEORY = "oc3";
    public const string BALLS_UPGRADEINFO_CATEGORY = "oc4";
    public const string CARD_UPGRADE_CATEGORY = "oc5";
    public const string RIMVALESEASON_CATAGORY = "oc6";
    public const string BOXCYCLE_CATAGORY = "oc8";
    public const string Store_Category = "oc11";
    public const string SPECIAL_EVENTS_CATEGORY = "oc12";
    public const string STORE_OFFERS_CATEGORY = "oc14";
    public const string TOURNAMENT_CATEGORY = "oc15";
    public const string WINSTREAK_CATAGORY = "oc16";
    public const string STORE_COINS_CATEGORY = "oc19";
    public const string STORE_GEMS_CATEGORY = "oc20";
    public const string STORE_BOXES_CATEGORY = "oc21";
    public const string STORE_DAILY_CARDS_CATEGORY = "oc22";
    public const string REWARDBOX_TYPES = "oc23";
    public const string COURT_MODEL_CATEGORY = "oc24";
    public const string HINTS = "oc26";
    public const string Load_Outs_CATEGORY = "oc27";
    public const string Bot_Profiles_CATEGORY = "oc28";
    public const string MATCH_MAKING_CRITERIA = "oc29";
    public const string SPAWN_WEIGHTS_CATEGORY = "oc30";
    public const string POINT_RANGES_CATEGORY = "oc31";
    public const string COURT_PARAMETERS_CATEGORY = "oc32";
    public const string LEAGUES = "oc33";
    public const string AIM_CONFIG = "oc35";
    public const string AIM_GUIDE_CONFIG = "oc36";
    public const string TARGETED_MOBILE_SURVEYS = "oc37";
    public const string SOUND_AND_HAPTICS_CONFIG = "oc38";
    public const string SINGLEPLAYER_RULES_CONFIG = "oc39";
    public const string CHALLENGE_MAIN_CONFIG = "oc40";
    public const string QUEST_GOALS = "oc41";
    public const string QUEST_MAIN = "oc42";
    public const string QUEST_BUCKET = "oc43";
    public const string QUEST_SCHEDULE_PROFILE = "oc44";
    public const string CARD_DECK = "oc45";
    public const string TIMER = "oc46";
    public const string DAILY_CALENDAR = "oc49";

    /// <summary>
    /// The part before "-" repeats CURRENCY_CATEGORY: "oc2-o1" is item "o1" in category "oc2". The
    /// two are separate literals, so a change to the category's code must be repeated here.
    /// </summary>
    public const string GoldCoins = "oc2-o1";
    public const string purpleCoins = "oc2-o2";

    /// <summary>The code of the store item that gives gems for a watched video.</summary>
    public const string FREE_GEMS = "o455";

    /// <summary>
    /// These begin with the code of CARD_UPGRADE_CATEGORY, "oc5", not with that of CARDS_CATEGORY.
    /// </summary>
    public const string CARD_RARE = "oc5-o6";
    public const string CARD_EPIC = "oc5-o7";
    public const string CARD_LEGENDARY = "oc5-o283";

    /// <summary>
    /// These begin with the code of BALLS_UPGRADEINFO_CATEGORY, "oc4". The item numbers don't rise
    /// with rarity: uncommon is "o386", but epic is "o41", so they can't be compared to rank balls.
    /// </summary>
    public const string BALL_COMMON = "oc4-o38";
    public const string BALL_RARE = "oc4-o40";
    public const string BALL_EPIC = "oc4-o41";
    public const string BALL_LEGENDARY = "oc4-o284";
    public const string BALL_UNCOMMON = "oc4-o386";
    /// <summary>
    /// Not interchangeable with DEFAULT_BALL, which is an item code without a category, "o85".
    /// </summary>
    public const string BALL_DEFAULT = "oc4-o387";

    /// <summary>The court on which every player starts.</summary>
    public const string FIRST_ROOM = "o22";

    /// <summary>The default ball. Every player has an unlimited number of it.</summary>
    public const string DEFAULT_BALL = "o85";

    /// <summary>The platform name in the asset lists. The servers misspell it like this.</summary>
    public const string ANDROID_STRING = "andriod";
}
