using System.Globalization;

namespace Rimvale.Rules;

/// <summary>Who can join a team. The numbers travel and are stored.</summary>
public enum TeamType
{
    Closed,
    Open,

    /// <summary>Its leader or an elder lets people in who ask.</summary>
    Invite,
}

/// <summary>What a player is in their team. The numbers travel and are stored.</summary>
public enum TeamRole { Member, Elder, Leader }

/// <summary>What game and server know alike of the teams. On the wire they are "clans".</summary>
public static class TeamRules
{
    public const int Capacity = 30;

    /// <summary>The coins for founding one.</summary>
    public const int Price = 800;

    public const int Badges = 16;

    // The letters that fit into a name, a motto and a line of the chat.
    public const int NameLetters = 20;
    public const int MottoLetters = 100;
    public const int LineLetters = 1000;

    /// <summary>Whether somebody may let people in and invite them.</summary>
    public static bool MayInvite(TeamRole own) => own > TeamRole.Member;

    public static bool MayPromote(TeamRole own, TeamRole other) => (own, other) == (TeamRole.Leader, TeamRole.Member);

    public static bool MayDemote(TeamRole own, TeamRole other) => (own, other) == (TeamRole.Leader, TeamRole.Elder);

    /// <summary>Whether somebody may remove and ban another one.</summary>
    public static bool MayRemove(TeamRole own, TeamRole other) => own > other;

    /// <summary>
    /// A text as it is kept: on one line, with a single blank between words. What looks like one letter counts as one, whatever it is made of.
    /// </summary>
    /// <returns>Nothing when the text has too many letters.</returns>
    public static string? Clean(string text, int letters)
    {
        const int LongestLetter = 4;
        var open = string.Concat(text.Select(static letter => char.IsControl(letter) ? ' ' : letter));
        var clean = string.Join(' ', open.Split(' ', StringSplitOptions.RemoveEmptyEntries));
        return clean.Length <= letters * LongestLetter && new StringInfo(clean).LengthInTextElements <= letters ? clean : null;
    }
}
