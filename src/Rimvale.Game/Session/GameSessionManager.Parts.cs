namespace Rimvale.Game;

partial class GameSessionManager
{
    /// <summary>Takes over what no feature owns by itself.</summary>
    internal void TakeParts(SessionParts parts)
    {
        parts.Take<TutorialProgress>(lessons => TutorialSessionData = lessons);
        parts.Take<BallsInfo>(info =>
        {
            foreach (var ball in info.balls) ball.ball_id = SessionReader.AddPrefix(ball.ball_id);
            SessionBallsDetails = info.balls;
        });
        parts.Take<CardsInfo>(info =>
        {
            foreach (var card in info.cards) card.card_id = SessionReader.AddPrefix(card.card_id);
            SessionCardDetails = info.cards;
        });
        parts.Take<RoomsInfo>(info =>
        {
            foreach (var room in info.rooms) room.room_id = SessionReader.AddPrefix(room.room_id);
            Rooms = info.rooms;
        });
        parts.Take<SpecialStats>(TakeSpecialStats);
        parts.Take<DailyRewardsModel>(deals => game.runTimeInfoHandler.dailyRewardsInfo = deals);
        parts.Take<UserProfile>(TakeProfile);
        parts.Take<OffersInfo>(info => info.offer.ForEach(offer => UpdatePurchaseOfferWithOfferID(offer.entity_id, isPurchased: true)));
        parts.Take<QuestsInfo>(info => Quests = info.quest);
        parts.Take<DecksInfo>(info => deckData = info.deck);
        parts.Take<EventsInfo>(info => ActiveEventsList = info.events);
    }

    void TakeProfile(UserProfile profile)
    {
        profile.scores.trophies = Math.Max(0, profile.scores.trophies);
        profile.stats.selected_ball_id = SessionReader.AddPrefix(profile.stats.selected_ball_id);
        UserProfile = profile;
        var colors = game.runTimeInfoHandler.profileColors;
        game.runTimeInfoHandler.selectedProfileColor = colors[Math.Clamp(profile.profile_pic_colour, 0, colors.Count - 1)];
        SoundManager.Of(game.Host).Switches = new(profile.music, profile.sounds, profile.haptic);
    }

    void TakeSpecialStats(SpecialStats stats)
    {
        SpecialStats = stats;
        game.runTimeInfoHandler.avilableRewardVideoAds = stats.available_video_ads;
        if (stats.leagueId != "") EnterLeague(stats.leagueId == "0" ? "1" : stats.leagueId);
    }

    /// <summary>The league that the player was last shown stays known until a screen has shown the new one.</summary>
    void EnterLeague(string league)
    {
        if (userLocalDB.gameLocalData.previousLeagueID == "")
        {
            userLocalDB.gameLocalData.previousLeagueID = league;
            SaveUserLocalDB();
        }
        game.runTimeInfoHandler.currentLeagueId = league;
        game.runTimeInfoHandler.previousLeagueId = userLocalDB.gameLocalData.previousLeagueID;
    }
}
