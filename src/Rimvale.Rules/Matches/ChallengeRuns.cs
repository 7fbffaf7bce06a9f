using System.Globalization;

namespace Rimvale.Rules;

/// <summary>When challenges are on. Game and server go by the same.</summary>
public static class ChallengeRuns
{
    /// <summary>How long points can still be spent after the end, in seconds.</summary>
    public const long Grace = 172_800;

    /// <summary>How long before its start a challenge is announced, in seconds.</summary>
    const long Announced = 259_200;

    /// <summary>A hit from the far zone counts 3, and a clean one a point more.</summary>
    const int MostPointsAHit = 4;

    /// <summary>What cards that help the player may multiply it by.</summary>
    const int MostByCards = 2;

    /// <summary>The runs that are on or announced.</summary>
    public static IEnumerable<ActiveEventInfo> GetOpen(RG_VDDataHolder game, long now) =>
        game.challengeMainConfigDetails.Select(RunOf)
            .Where(run => now >= run.start_time - Announced && (run.end_time <= 0 || now < run.end_time));

    /// <summary>When the next one is announced or ends; 0 if none does.</summary>
    public static long GetNextChange(RG_VDDataHolder game, long now) =>
        game.challengeMainConfigDetails.Select(RunOf).SelectMany(static run => new[] { run.start_time - Announced, run.end_time })
            .Where(time => time > now).DefaultIfEmpty().Min();

    /// <summary>The run of a challenge that its window makes. Another window makes another run.</summary>
    public static ActiveEventInfo RunOf(ChallengeMainConfigInfo challenge) => new()
    {
        challenge_id = challenge.objectId,
        start_time = challenge.starttime,
        end_time = challenge.endtime,
        unique_id = string.Create(CultureInfo.InvariantCulture, $"{challenge.objectId}-{challenge.starttime}"),
    };

    public static SinglePlayerRulesModel? FindRules(RG_VDDataHolder game, ChallengeMainConfigInfo challenge) =>
        game.GetSinglePlayerRulesWithID(Codes.GetSecondPartOfCodeSeperatedByDash(challenge.milestoneconfigid));

    /// <summary>What so many balls can't bring more of, however well it goes.</summary>
    public static int GetMostPoints(RG_VDDataHolder game, SinglePlayerRulesModel rules, int balls)
    {
        var (added, factors) = (rules.pointModifiers, rules.pointMultipliers);
        var isHelped = rules.sequences.Exists(part =>
            part.cards.Exists(card => game.GetCardItemWithID(card)?.cardbehaviour != Cardbehaviour.Attack));
        var hit = !rules.usePointZonesForScoring ? 1 : isHelped ? MostPointsAHit * MostByCards : MostPointsAHit;
        var (points, gain) = (0, hit);
        for (var streak = 0; streak < balls; streak++)
        {
            // One that is longer than its table keeps the last gain.
            if (streak < Math.Max(added.Count, factors.Count))
                gain = Math.Max(hit + Math.Max(0, added.ElementAtOrDefault(streak)), hit * Math.Max(1, factors.ElementAtOrDefault(streak)));
            points += gain;
        }
        return points;
    }
}
