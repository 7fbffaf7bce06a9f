using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The setup of a configured bot as the match's opponent. The bot gets about as many trophies as the player has, and a ball and cards from
/// the match's court or one close to it.
/// </summary>
sealed class BotSetUp(MainGameHandler game, CurrentMatch match, Random random)
{
    const string UnknownProfile = "profile_easy1";

    readonly MetOpponents _met = new(game.Host.Settings);

    RG_VDDataHolder Configuration => game.rgVDDataHolder;

    GameSessionManager Session => game.gameSessionManager;

    /// <summary>The maximum number of a bot's cards: the number of slots that the player has unlocked.</summary>
    int MaxCards => game.Managers!.deckManager is { SelectedDeck: { } deck } decks ? deck.slotsData.Count(decks.IsOpen) : 0;

    /// <summary>A randomly picked bot for when the server hasn't named one. Each access picks again.</summary>
    public BotDetails Substitute => Describe(
        MatchMakingCriteriaModel.FindBot(Configuration.matchMakingCriteriasModel, Session.UserProfile.stats) ?? UnknownProfile,
        Draw([.. Configuration.botProfiles.SelectMany(static bot => bot.Bot_Names).Distinct().Where(name => !IsUnwelcome(name))]));

    /// <summary>
    /// Replaces a bot if it is the last one that the player has met, or has the player's picture. The replacement has the same profile, so
    /// it plays equally well.
    /// </summary>
    public BotDetails Vary(BotDetails details)
    {
        if (!IsUnwelcome(details.name)) return details;
        var others = Find(details.bot_profile)?.Bot_Names.FindAll(name => !IsUnwelcome(name));
        return others is [_, ..] ? Describe(details.bot_profile, Draw(others)) : details;
    }

    /// <summary>Enters the bot as the opponent in the match's parameters.</summary>
    public void Join(BotDetails details)
    {
        var parameters = match.Parameters;
        var profile = Find(details.bot_profile);
        if (profile is null)
        {
            Log.Error($"There is no bot \"{details.bot_profile}\".");
            profile = Configuration.botProfiles[0];
        }
        var loadOut = FindLoadOut(profile);
        var balls = GetBalls(loadOut);
        var bot = new BotUserInfo
        {
            un = details.un,
            name = details.name,
            botProfile = details.bot_profile,
            cards = GetCards(loadOut),
            trophies = _met.GetTrophies(details.name, Session.HudInfo.trophies, random),
            minBotScore = (int)MathF.Round(profile.Min_Score_Limit),
            maxBotScore = profile.Max_Score_Limit,
            avgScorePer = 100,
            minthrowtime = profile.Min_Throw_Time,
            maxthrowtime = profile.Max_Throw_Time,
            cardExpertise = profile.card_Expertise,
            cardDelay = profile.cardDelay,
            maxCards = profile.maxCards,
        };
        if (profile.Value_Type == 2)
        {
            bot.usePercentageForScoreBracket = true;
            (bot.minScoreAsPercentage, bot.maxScoreAsPercentage) = (profile.Scoring_threshold_Min, profile.Scoring_threshold_Max);
        }
        else
        {
            (bot.minScore, bot.maxScore) = (profile.Scoring_threshold_Min, profile.Scoring_threshold_Max);
        }

        parameters.botUser = new() { botDetails = bot };
        (parameters.enemyPlayerName, parameters.enemyTrophies) = (bot.name, bot.trophies);
        parameters.SetEnemyPlayerBallData(parameters.GetBallData(Draw(balls), 1) ?? parameters.enemyBallData!, parameters.localRoomName);
        parameters.enemyPlayerCardDatas = GetCardData(bot, loadOut);
        foreach (var card in match.Cards)
            if (GetEffect(card) is { accuracyChange: < 0 } effect) bot.botBehaviour!.opponentCardEffects[card.CardID] = effect;
    }

    bool IsUnwelcome(string name) =>
        _met.IsLast(name) || (match.Parameters.LocalPicture is { } own && PlayerPictures.NameOf(own) == BotDetails.PictureOf(name));

    BotDetails Describe(string profile, string name) => BotDetails.Of(name, Configuration.RGMasterValues, profile);

    BotProfile? Find(string profile) =>
        Configuration.botProfiles.Find(bot => bot.Bot_Profile_ID.Equals(profile, StringComparison.OrdinalIgnoreCase));

    static BotCardEffect GetEffect(CardModel card) => new(ReadNumber(card.percentaccuracychange));

    static float ReadNumber(string? text) => float.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : 0;

    T Draw<T>(List<T> from) => from[random.Next(from.Count)];

    /// <summary>
    /// Picks a random court that is close to the match's court, and returns the balls and cards that bots have there. Avoids courts that
    /// are more than one step beyond those on which the player has played.
    /// </summary>
    BotUserCourtData FindLoadOut(BotProfile profile)
    {
        var rooms = Configuration.itemListInfo;
        var own = match.Court!.roomIndex;
        var lowest = Math.Clamp(own - profile.Court_Range, 0, rooms.Count - 1);
        var highest = Math.Clamp(Math.Min(own + profile.Court_Range,
            Session.Rooms.Count(static room => room.trophies_won > 0 || room.trophies_lost > 0)), lowest, rooms.Count - 1);
        var place = random.Next(lowest, highest + 1);
        var room = rooms.Find(room => room.roomIndex == place) ?? match.Court!;

        var loadOuts = Configuration.botCourtWiseData.Find(data => data.Id == room.ID)?.LoadOuts ?? [];
        var wanted = profile.Load_out_Id is [] ? "" : Draw(profile.Load_out_Id);
        // With an empty load-out, the bot gets the default ball.
        return loadOuts.Find(loadOut => loadOut.Load_out_Id == wanted) ?? loadOuts.FirstOrDefault() ?? new();
    }

    List<string> GetBalls(BotUserCourtData loadOut)
    {
        List<string> balls = loadOut.balls is [_, ..]
            ? [.. loadOut.balls.Select(Codes.GetSecondPartOfCodeSeperatedByDash)]
            : [.. Configuration.ballsListInfo.Where(ball => loadOut.balls_rarity.Contains(ball.type)).Select(static ball => ball.BallID)];
        return balls is [] ? [VDConstants.DEFAULT_BALL] : balls;
    }

    List<string> GetCards(BotUserCourtData loadOut)
    {
        if (loadOut.cards is [_, ..]) return Few([.. loadOut.cards.Select(Codes.GetSecondPartOfCodeSeperatedByDash)]);
        return Few([.. Configuration.itemListInfo.Where(room => loadOut.court_range.Contains(room.ID)).SelectMany(room =>
            Configuration.cardsManager.GetCardsListWithType(room.cardUnlocks.Split(',').Except(loadOut.Excluded_Cards),
                loadOut.cards_rarity))]);
    }

    List<string> Few(string[] cards)
    {
        if (cards.Length > MaxCards) random.Shuffle(cards);
        return [.. cards.Take(MaxCards)];
    }

    List<MultiplayerCardData> GetCardData(BotUserInfo bot, BotUserCourtData loadOut)
    {
        // card_Upgrades is a range of card levels. Its levels are counted from 1, and the last one is excluded.
        int[] levels = [.. loadOut.card_Upgrades.Select(static level => (int)ReadNumber(level) - 1)];
        var cards = new List<MultiplayerCardData>();
        foreach (var (place, id) in bot.cards.Index())
        {
            if (Configuration.GetCardItemWithID(id) is not { } card) continue;
            var lowest = Math.Max(0, levels.FirstOrDefault());
            var level = random.Next(lowest, Math.Max(lowest + 1, levels.LastOrDefault()));
            cards.Add(
                CardDataUtils.GetMultiplayerCardData(card, Math.Clamp(level, 0, Math.Max(0, card.cardUpgradeModels.Count - 1)), place + 1));
            if (GetEffect(card) is { accuracyChange: > 0 } effect) bot.botBehaviour!.ownCardEffects[id] = effect;
        }
        return cards;
    }
}
