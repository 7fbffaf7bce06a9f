namespace Rimvale.Shared;

/// <summary>Takes the events that tell how the game is played. Nobody listens yet.</summary>
public abstract class RVAnalytics
{
    /// <summary>The events; each travels under its name.</summary>
    public enum Event
    {
        None, PelloraPlayStart = 2, PelloraPlayEnd, PelloraCardUpgrade, PelloraCurrencySink, PelloraCurrencySource, PelloraCourtUnlock,
        PelloraBoxStart, PelloraBoxOpen, FtueComplete, PelloraPlayInitiate, PelloraPlayCancel, PelloraFtueStageStart,
        PelloraFtueStageEnd, PelloraNewsOpen = 18, PelloraMessageRead, PelloraMessageEngage, PelloraFtueMessageShow, PlayDisconnect,
        PelloraQuestClaim, PelloraProfileChange, PelloraInternetDisconnect, PelloraSocialLink, PelloraSocialDisconnect, SessionStart,
        GameInfoLoadSuccess, SessionLoadSuccess, UserLoginSuccess, SceneLoadOnLaunch, VDOpSuccess, SplashAnimSuccess, AppLaunchSuccess,
        FTUEInterrupt, NoNetworkOnLaunch, FirstLaunch, SpalshAnimFinished, PostFTUE_GameStart, PostFTUE_GameEnd, MainMenuToGamePlay,
        SlingShot, FirstOpponent, PowerCardUse, GameEndedEvent, PlayStartCardData, PlayEndCardData, ApiFailure, AdStarted, AdEnded,
        AdNotAvailable, OfferWall, DailyCalendar, Quest, InstantBox, VideoAd,
    }

    public abstract void LogEvent(Event what, params IEnumerable<(string Key, object? Value)> data);
}
