namespace Rimvale.Game;

/// <summary>Where videos are offered, and between which screens they play by themselves.</summary>
public enum AdPlacement
{
    MainMenu,
    StoreCoins,
    StoreGems,
    CourtFreeEntry,
    OnGameLost,
    ReduceBoxTime,
    OfferWall,
    DailyCalendar,
    OnChallenge,
    OnQuestClose,
    OnModeSelectToHome,
    OnSettingsClose,
    OnMatchMakeCancel,
    OnResourcePopupClose,
    OnGameOver,
    adCourtEntryMainMenu,
}

/// <summary>How far a video came, for analytics.</summary>
public enum AD_STATUS { AS_STARTED, AD_ENDED, AD_NOT_AVAILABLE, AD_SKIPPED }
