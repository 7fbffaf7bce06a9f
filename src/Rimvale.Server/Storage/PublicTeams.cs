using System.Globalization;
using System.Text;

namespace Rimvale.Server;

/// <summary>
/// All teams, ready in memory: lists of them are asked for often, and a team has the trophies that its members have now. Any thread may use it.
/// </summary>
sealed class PublicTeams
{
    readonly Lock _lock = new();
    readonly PublicPlayers _players;
    readonly Dictionary<string, PublicTeam> _byId = [];
    readonly Dictionary<string, PublicTeam> _byMember = [];
    readonly Ranking<PublicTeam> _all = new(static team => team.Trophies, static team => team.Team.key);

    public PublicTeams(DataFile file, PublicPlayers players)
    {
        _players = players;
        foreach (var team in SharedRecords.ReadAll<Team>(file)) AddOrUpdate(team);
    }

    /// <summary>Hears a team's id and what was said there, once it is kept.</summary>
    public Action<string, MessagesDataInfo>? Said { get; set; }

    /// <summary>Hears of a player who has another team or role, a letter or a gift.</summary>
    public Action<string>? NotifyPlayer { get; set; }

    public PublicTeam? Find(string id)
    {
        lock (_lock) return _byId.GetValueOrDefault(id);
    }

    /// <summary>The team that a player is in.</summary>
    /// <param name="player">Their lasting id.</param>
    public PublicTeam? FindOf(string player)
    {
        lock (_lock) return _byMember.GetValueOrDefault(player);
    }

    public int GetRank(PublicTeam team)
    {
        lock (_lock) return _all.GetRank(team);
    }

    /// <summary>The teams with the most trophies, from a place on.</summary>
    public IReadOnlyList<PublicTeam> GetBest(int skip, int count)
    {
        lock (_lock) return _all.GetPage(skip, count);
    }

    /// <summary>Those that are chosen from all, which come with the best first.</summary>
    public IReadOnlyList<PublicTeam> Find(Func<IEnumerable<PublicTeam>, IEnumerable<PublicTeam>> choose, int skip, int count)
    {
        lock (_lock) return [.. choose(_all.All).Skip(skip).Take(count)];
    }

    /// <summary>Takes a team in, or in place of what was known of it.</summary>
    public void AddOrUpdate(Team team)
    {
        IReadOnlyList<TeamMember> before = Find(team.key)?.Team.members ?? [];
        Put(team);
        var came = team.members.Except(before).ToList();
        // Who comes and goes, everybody reads in the chat. But no line there tells of a new role.
        var concerned = came.Exists(member => before.Any(other => other.id == member.id)) ? team.members : came;
        foreach (var id in before.Except(team.members).Concat(concerned).Select(static member => member.id).Distinct())
            NotifyPlayer?.Invoke(id);
    }

    void Put(Team team)
    {
        lock (_lock)
        {
            Remove(team.key);
            var shown = new PublicTeam(team with { }, team.members.Sum(member => _players.Find(member.id)?.trophies ?? 0));
            _byId.Add(team.key, shown);
            foreach (var member in team.members) _byMember[member.id] = shown;
            _all.Add(shown);
        }
    }

    public void Remove(string id)
    {
        lock (_lock)
        {
            if (!_byId.Remove(id, out var team)) return;
            foreach (var member in team.Team.members)
                if (_byMember.GetValueOrDefault(member.id) == team)
                    _byMember.Remove(member.id);
            _all.Remove(team);
        }
    }

    /// <summary>Counts a team's trophies anew, for one of its members has more or fewer than before.</summary>
    public void UpdateTrophies(string member)
    {
        if (FindOf(member) is { } team) Put(team.Team);
    }
}

/// <param name="Trophies">Those of all its members.</param>
sealed record PublicTeam(Team Team, long Trophies)
{
    /// <summary>The name without accents: players who search rarely type them.</summary>
    public string SearchableName { get; } = MakeSearchable(Team.name);

    /// <summary>Removes the accents from a text, so that "Águilas" becomes "Aguilas".</summary>
    public static string MakeSearchable(string text) => string.Concat(
        text.Normalize(NormalizationForm.FormD).Where(static letter => char.GetUnicodeCategory(letter) != UnicodeCategory.NonSpacingMark));

    /// <summary>What lists and details tell of it.</summary>
    /// <param name="rank">Its place in the list, from 1.</param>
    public ExistingClans Describe(int rank) => new(
        Team.key, Team.name, Team.imageId, Team.description, (int)Team.type, Team.members.Count, TeamRules.Capacity,
        Trophies, Team.joiningPoints, rank);
}
