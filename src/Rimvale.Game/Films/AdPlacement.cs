namespace Rimvale.Game;

/// <summary>The places where videos are offered, and the changes of screen at which they play by themselves.</summary>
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

/// <summary>The events of a video that are reported to analytics.</summary>
public enum AD_STATUS { AS_STARTED, AD_ENDED, AD_NOT_AVAILABLE, AD_SKIPPED }
