using System.Globalization;

namespace Rimvale.Rules;

/// <summary>Who can join a team. The numbers are sent and stored.</summary>
public enum TeamType
{
    Closed,
    Open,

    /// <summary>Players ask to join, and the team's leader or an elder accepts them.</summary>
    Invite,
}

/// <summary>A player's role in their team. The numbers are sent and stored.</summary>
public enum TeamRole { Member, Elder, Leader }

/// <summary>The rules for teams, which the game and the server share. In requests and responses, teams are called "clans".</summary>
public static class TeamRules
{
    public const int Capacity = 30;

    /// <summary>The price for founding a team, in coins.</summary>
    public const int Price = 800;

    public const int Badges = 16;

    // The maximum numbers of characters in a team's name, a team's motto and a line of its chat.
    public const int NameLetters = 20;
    public const int MottoLetters = 100;
    public const int LineLetters = 1000;

    /// <summary>Whether a member with this role can invite players, and accept those who ask to join.</summary>
    public static bool MayInvite(TeamRole own) => own > TeamRole.Member;

    public static bool MayPromote(TeamRole own, TeamRole other) => (own, other) == (TeamRole.Leader, TeamRole.Member);

    public static bool MayDemote(TeamRole own, TeamRole other) => (own, other) == (TeamRole.Leader, TeamRole.Elder);

    /// <summary>Whether a member can remove and ban another member. This depends on the roles of both.</summary>
    public static bool MayRemove(TeamRole own, TeamRole other) => own > other;

    /// <summary>
    /// Returns a text in the form in which it is stored: on one line, with single spaces between the words. Characters are counted as they
    /// appear on the screen, even if they consist of several code points.
    /// </summary>
    /// <returns>Null if the text has too many characters.</returns>
    public static string? Clean(string text, int letters)
    {
        const int LongestLetter = 4;
        var open = string.Concat(text.Select(static letter => char.IsControl(letter) ? ' ' : letter));
        var clean = string.Join(' ', open.Split(' ', StringSplitOptions.RemoveEmptyEntries));
        return clean.Length <= letters * LongestLetter && new StringInfo(clean).LengthInTextElements <= letters ? clean : null;
    }
}
