namespace Rimvale.Game;

/// <summary>What analytics call the screens, panels and buttons that a player comes from.</summary>
partial class RVConstants
{
    public const string Home_Screen = "HomeScreen";
    public const string GatchRewards_screen = "GatchaRewardsScreen";
    public const string QuestRewards_screen = "QuestRewardsScreen";
    public const string Quest_Icon = "Quest_Icon";
    public const string Quest_Panel = "Quest_Panel";
    public const string Home_Icon = "HomeIcon";
    public const string Store_Icon = "StoreIcon";
    public const string CardBall_Icon = "CardBallIcon";
    public const string TeamPanel_Icon = "TeamPanelIcon";
    public const string Settings_Icon = "SettingsIcon";
    public const string LeaderBoard_Icon = "LeaderBoardIcon";
    public const string InBox_Icon = "InBoxIcon";
    public const string BoxInfoPanel = "BoxInfoPanel";
    public const string Profile_Icon = "ProfileIcon";
    public const string playOneVsOne_Icon = "Play_1_Vs_1_Icon";
    public const string playVsFriends_Icon = "PlayVsFriendsIcon";
    public const string MemberProfilePanel = "MemberProfileScreen";
    public const string Coins_tap = "StoreCoinsTap";
    public const string Boxes_tap = "StoreBoxesTap";
    public const string Daily_Offers_tap = "StoreDailyOffersTap";
    public const string Special_Offers_tap = "StoreSpecialOffersTap";
    public const string StorePanel = "StorePanel";
    public const string LeaderBoardPanel = "LeaderBoardPanel";
    public const string TournamentPanel = "TournamentPanel";
    public const string CardBallPanel = "Ball_Card_Collection";
    public const string TeamPanel = "TeamPanel";
    public const string WinstreakPanel = "WinStreakPanel";
    public const string DeepLink = "DeepLink";
    public const string CardInfoPanel = "CardInfo";
    public const string BallInfoPanel = "BallInfo";
    public const string Hud_Coin_Icon = "Hud_Coin";
    public const string Hud_Gem_Icon = "Hud_Gem";
    public const string DailyCalendarPanel = "DailyCalendarPanel";
}
