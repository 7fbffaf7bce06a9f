using System.Collections.Concurrent;

namespace Rimvale.Server;

/// <summary>
/// The public data of all players, kept in memory because leaderboards and lists of friends are requested often. Any thread can use it.
/// </summary>
sealed class PublicPlayers
{
    readonly Lock _lock = new();
    readonly Dictionary<string, PublicPlayer> _byId = [];
    readonly Dictionary<string, PublicPlayer> _bySocialId = [];
    readonly ConcurrentDictionary<string, PlayerStatus> _there = [];
    readonly Ranking<PublicPlayer> _all = new(static player => player.trophies, static player => player.id);

    public PublicPlayers(DataFile file)
    {
        foreach (var player in file.Read("SELECT state FROM players", static row => PublicPlayer.Of(Players.Parse(row.GetString(0)))))
            AddOrUpdate(player);
        Teams = new(file, this);
    }

    public PublicTeams Teams { get; }

    /// <summary>
    /// Returns the player with this id, or else the player whose saved game is linked to the social account with this id.
    /// </summary>
    public PublicPlayer? Find(string id)
    {
        lock (_lock) return _byId.GetValueOrDefault(id) ?? _bySocialId.GetValueOrDefault(id);
    }

    /// <exception cref="RequestException">There is no such player.</exception>
    public PublicPlayer Get(string id) =>
        Find(id) ?? throw new RequestException($"There is no player \"{id}\".", StatusCodes.Status404NotFound);

    /// <summary>Returns a part of the list of all players, with the most trophies first.</summary>
    public IReadOnlyList<PublicPlayer> GetBest(int skip, int count)
    {
        lock (_lock) return _all.GetPage(skip, count);
    }

    /// <summary>Returns the player's rank by trophies among all players, from 1.</summary>
    public int GetRank(PublicPlayer player)
    {
        lock (_lock) return _all.GetRank(player);
    }

    /// <summary>
    /// Sends a message to the player with this account. Returns false if the message is lost, because the player isn't connected to the
    /// chat or has got too many messages from the same sender.
    /// </summary>
    public Func<string, PushMessage, bool> Push { get; set; } = static (_, _) => false;

    /// <summary>Returns the player's status in the chat, as other players see it.</summary>
    /// <param name="id">The player's own id, not that of a social account.</param>
    public PlayerStatus GetStatus(string id) => _there.GetValueOrDefault(id);

    public void SetStatus(string id, PlayerStatus status)
    {
        if (status == PlayerStatus.Offline) _there.TryRemove(id, out _);
        else _there[id] = status;
    }

    public void AddOrUpdate(PublicPlayer player)
    {
        lock (_lock)
        {
            // Most changes to a player don't concern the public data.
            if (_byId.GetValueOrDefault(player.id) == player) return;
            Remove(player.id);
            _byId.Add(player.id, player);
            if (player.facebook_id is not "") _bySocialId[player.facebook_id] = player;
            _all.Add(player);
        }
        // While the constructor reads all players, there are no teams yet.
        Teams?.UpdateTrophies(player.id);
    }

    public void Remove(string id)
    {
        lock (_lock)
        {
            if (!_byId.Remove(id, out var player)) return;
            if (_bySocialId.GetValueOrDefault(player.facebook_id) == player) _bySocialId.Remove(player.facebook_id);
            _all.Remove(player);
        }
    }
}
