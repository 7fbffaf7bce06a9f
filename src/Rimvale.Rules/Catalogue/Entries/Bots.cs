using System.ComponentModel.DataAnnotations;

namespace Rimvale.Rules.Catalogue;

/// <summary>The profile of a bot: how well it plays.</summary>
[Always("2", "Value_Type")]
public sealed record Bot : Entry
{
    [Wire("Bot_Profile_ID")] public string Profile => $"profile_{Id}";

    /// <summary>The names of the bots with this profile. The file of a bot's portrait has the same name in lower case.</summary>
    [Wire("Bot_Names"), Length(1, 100)] public required IReadOnlyList<string> People { get; init; }

    // The usual range of the bot's final score, in percent above or below the player's usual score.
    [Wire("Scoring_threshold_Min"), Range(-100, 100)] public required int From { get; init; }
    [Wire("Scoring_threshold_Max"), Range(-100, 100)] public required int To { get; init; }

    // Limits for the score that the bot aims at, however well the player does. Cards can still shift it.
    [Wire("Min_Score_Limit")] public int AtLeast { get; init; } = 4;
    [Wire("Max_Score_Limit")] public required int AtMost { get; init; }

    /// <summary>The bot gets the load-out of a court that is at most this many courts above or below the match's court.</summary>
    [Wire("Court_Range"), Range(0, 100)] public int Courts { get; init; } = 1;
    [Wire("Load_out_Id"), Length(1, 100)] public required IReadOnlyList<Ref<LoadOut>> LoadOuts { get; init; }

    /// <summary>How well the bot resists cards that make it miss. With 1, they have no effect on its accuracy.</summary>
    [Wire("card_Expertise"), Range(0, 1)] public double Calm { get; init; }
    [Wire("Min_Throw_Time")] public required double ThrowsAfter { get; init; }
    [Wire("Max_Throw_Time")] public required double ThrowsBefore { get; init; }
    [Wire("Card_Delay")] public double CardDelay { get; init; } = 4;
    [Wire("Max_Cards"), Range(0, 6)] public int Cards { get; init; } = 3;

    internal override void Check(Expect expect)
    {
        expect(From <= To, "from", "must not be above \"to\"");
        expect(AtLeast <= AtMost, "atLeast", "must not be above \"atMost\"");
        expect(ThrowsAfter <= ThrowsBefore, "throwsAfter", "must not be above \"throwsBefore\"");
    }
}

/// <summary>
/// The bots that players meet, by the number of matches that they have won or lost in a row. The first of the <see cref="Bots"/> is for a
/// streak of <see cref="From"/>.
/// </summary>
public sealed record BotLadder : Entry
{
    /// <summary>The number of lessons that are matches against an opponent. They count as matches that the player has won.</summary>
    const int LessonMatches = 2;

    /// <summary>The bots that new players meet in their first matches after the lessons, in this order, whether they win or lose.</summary>
    [Length(0, 100)] public IReadOnlyList<Ref<Bot>> Newcomers { get; init; } = [];

    /// <summary>The streak for which players meet the first of the <see cref="Bots"/>. Negative numbers are losses in a row.</summary>
    [Range(-100, 0)] public required int From { get; init; }
    [Length(1, 100)] public required IReadOnlyList<Ref<Bot>> Bots { get; init; }

    [Wire("matchmakecriteria")] public IReadOnlyList<BotRung> Rungs =>
    [
        .. Newcomers.Select(static (bot, place) => new BotRung { Matches = LessonMatches + place, Bot = bot.Value.Profile }),
        .. Bots.Select((bot, place) => new BotRung { Streak = From + place, Bot = bot.Value.Profile }),
    ];
}

public sealed record BotRung : Entry
{
    [Wire("win_streak")] public int Streak { get; init; }
    [Wire("matches")] public int Matches { get; init; }
    [Wire("bot_fallback")] public required string Bot { get; init; }
}

/// <summary>
/// The cards and balls that a bot can have, by their rarities. It only has cards that its court or an earlier one unlocks.
/// </summary>
public sealed record LoadOut : Entry
{
    [Wire("cards_rarity")] public required IReadOnlyList<Ref<CardRarity>> Cards { get; init; }
    [Wire("balls_rarity")] public required IReadOnlyList<Ref<BallRarity>> Balls { get; init; }
    [Wire("Excluded_Cards", IfNone = "")] public IReadOnlyList<Ref<Card>>? WithoutCards { get; init; }

    /// <summary>The range of the cards' levels on the first court.</summary>
    public required Between Levels { get; init; }

    /// <summary>The number of levels that the bot's cards gain with each further court.</summary>
    public required double Climb { get; init; }
}

/// <summary>All load-outs, with their values for the bots of one court.</summary>
public sealed record CourtLoadOuts : Coded
{
    [Wire("courtId")] public string Court => Code;
    [Wire("courtdata")] public required IReadOnlyList<CourtLoadOut> LoadOuts { get; init; }

    public static IEnumerable<CourtLoadOuts> Of(Table<Court> courts, IEnumerable<LoadOut> loadOuts) =>
        courts.Select(court => new CourtLoadOuts
        {
            Code = court.Code,
            LoadOuts = [.. loadOuts.Select(loadOut => new CourtLoadOut
            {
                LoadOut = loadOut,
                Rise = (int)(loadOut.Climb * (court.Position - 1)),
                Courts = [.. courts.Take(court.Position).Select(other => other.QualifiedCode)],
            })],
        });
}

[Always("", "cards", "balls")]
public sealed record CourtLoadOut : Entry
{
    public required LoadOut LoadOut { get; init; }
    public int Rise { get; init; }

    [Wire("Load_out_Id")] public string Number => LoadOut.Id;
    [Wire("cards_rarity")] public IReadOnlyList<Ref<CardRarity>> CardRarities => LoadOut.Cards;
    [Wire("balls_rarity")] public IReadOnlyList<Ref<BallRarity>> BallRarities => LoadOut.Balls;
    [Wire("Excluded_Cards", IfNone = "")] public IReadOnlyList<Ref<Card>>? WithoutCards => LoadOut.WithoutCards;

    /// <summary>The range of the cards' levels. The second number is one above the highest level.</summary>
    [Wire("Card_Upgrades")] public IReadOnlyList<int> Levels => [LoadOut.Levels.Low + Rise, LoadOut.Levels.High + Rise + 1];
    [Wire("court_range")] public required IReadOnlyList<string> Courts { get; init; }
}
