namespace Rimvale.Game;

/// <summary>
/// The translation of the configuration's names and descriptions, which are in English. The translated texts have keys such as "card_o50"
/// and "card_o50_text". An item without a translation keeps its English name, for example because it is newer than the texts.
/// </summary>
public static class ConfiguredNames
{
    /// <param name="find">Returns the text for a key, or null if there is none.</param>
    public static void Translate(RG_VDDataHolder configuration, Func<string, string?> find)
    {
        foreach (var card in configuration.cardModelInfo)
            (card.CardName, card.Description) =
                (find($"card_{card.CardID}") ?? card.CardName, find($"card_{card.CardID}_text") ?? card.Description);
        foreach (var ball in configuration.ballsListInfo)
            (ball.Name, ball.Description) =
                (find($"ball_{ball.BallID}") ?? ball.Name, find($"ball_{ball.BallID}_text") ?? ball.Description);
        foreach (var court in configuration.itemListInfo) court.Name = find($"court_{court.ID}") ?? court.Name;
        foreach (var box in configuration.rewardBoxTypes) box.boxName = find($"box_{box.code}") ?? box.boxName;
        foreach (var item in configuration.storeItemsHashTable.Values.SelectMany(static shelves => shelves)
            .SelectMany(static shelf => shelf.StoreInfo ?? []))
        {
            // For boxes and balls, the store uses the name of the box or ball.
            if (item.rewardType is SG_REWARD_TYPE.COINS or SG_REWARD_TYPE.CASH)
                item.DisplayName = find($"store_{item.Code}") ?? item.DisplayName;
            if (item.suggestionbanner is not "") item.suggestionbanner = find($"store_{item.Code}_praise") ?? item.suggestionbanner;
        }
        foreach (var bundle in configuration.storeItemsHashTable.GetValueOrDefault(VDConstants.STORE_OFFERS_CATEGORY, []))
        {
            var key = $"bundle_{bundle.objectCode}";
            (bundle.displayName, bundle.bannertext) = (find(key) ?? bundle.displayName, find($"{key}_text") ?? bundle.bannertext);
            if (bundle.offerText is not "") bundle.offerText = find($"{key}_praise") ?? bundle.offerText;
        }
        foreach (var month in configuration.dailyCalendarInfos) month.month = find($"month_{month.code}") ?? month.month;
        foreach (var quest in configuration.questMainDetails) quest.questName = find($"quest_{quest.QuestId}") ?? quest.questName;
        foreach (var challenge in configuration.challengeMainConfigDetails)
        {
            var key = $"challenge_o{challenge.objectId}";
            (challenge.challengeName, challenge.challengeid) =
                (find(key) ?? challenge.challengeName, find($"{key}_short") ?? challenge.challengeid);
            challenge.challengeRulesText = find($"{key}_text") ?? challenge.challengeRulesText;
        }
        foreach (var streak in configuration.streakEventsInfo)
        {
            streak.titleText = find($"event_{streak.code}") ?? streak.titleText;
            streak.ruleTexts = find($"event_{streak.code}_text") is { } rules ? RGStreak.SplitRules(rules) : streak.ruleTexts;
        }
        foreach (var news in configuration.newsInfos)
        {
            // If the news item's picture contains words, the translated texts name another picture.
            if (find($"announced_{news.id}_picture") is { } picture) news.ipadImage = NewsInfo.PicturePath + picture;
            (news.offerTitle, news.description) =
                (find($"announced_{news.id}") ?? news.offerTitle, find($"announced_{news.id}_text") ?? news.description);
        }
        foreach (var league in configuration.leaguesModel.leaguesInfo)
            league.League_Name = find($"league_{league.League_Id}") ?? league.League_Name;
        if (configuration.tournamentStreak is not { } tournament) return;
        tournament.titleText = find($"tournament_{tournament.code}") ?? tournament.titleText;
        foreach (var (place, entry) in tournament.tournamentModel.tournamentsData.Index())
            entry.leagueName = find($"tournament_{tournament.code}_{place + 1}") ?? entry.leagueName;
    }
}
