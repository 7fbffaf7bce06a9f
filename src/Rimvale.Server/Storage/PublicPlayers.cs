using System.Collections.Concurrent;

namespace Rimvale.Server;

/// <summary>What everybody may see of the players, ready in memory: lists of the best and of friends are asked for often. Any thread may use it.</summary>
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

    /// <summary>The player with the id, or else the one whose account is linked to that social id.</summary>
    public PublicPlayer? Find(string id)
    {
        lock (_lock) return _byId.GetValueOrDefault(id) ?? _bySocialId.GetValueOrDefault(id);
    }

    /// <exception cref="RequestException">There is none.</exception>
    public PublicPlayer Get(string id) =>
        Find(id) ?? throw new RequestException($"There is no player \"{id}\".", StatusCodes.Status404NotFound);

    /// <summary>The players with the most trophies, from a place on.</summary>
    public IReadOnlyList<PublicPlayer> GetBest(int skip, int count)
    {
        lock (_lock) return _all.GetPage(skip, count);
    }

    /// <summary>The player's place among all by trophies, from 1.</summary>
    public int GetRank(PublicPlayer player)
    {
        lock (_lock) return _all.GetRank(player);
    }

    /// <summary>Hands a message to the player with this account, and answers whether they are at the chat. Nothing is kept for who isn't.</summary>
    public Func<string, PushMessage, bool> Push { get; set; } = static (_, _) => false;

    /// <summary>How a player is at the chat, as others see it.</summary>
    /// <param name="id">Their lasting id.</param>
    public PlayerStatus GetStatus(string id) => _there.GetValueOrDefault(id);

    public void SetStatus(string id, PlayerStatus status)
    {
        if (status == PlayerStatus.Offline) _there.TryRemove(id, out _);
        else _there[id] = status;
    }

    /// <summary>Takes a player in, or in place of what was known of them.</summary>
    public void AddOrUpdate(PublicPlayer player)
    {
        lock (_lock)
        {
            // Most changes are the player's own affair.
            if (_byId.GetValueOrDefault(player.id) == player) return;
            Remove(player.id);
            _byId.Add(player.id, player);
            if (player.facebook_id is not "") _bySocialId[player.facebook_id] = player;
            _all.Add(player);
        }
        // There are no teams yet while all players are read.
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
