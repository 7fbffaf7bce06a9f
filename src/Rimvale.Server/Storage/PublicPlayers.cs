namespace Rimvale.Server;

/// <summary>What everybody may see of the players, ready in memory: lists of the best and of friends are asked for often. Any thread may use it.</summary>
sealed class PublicPlayers
{
    readonly Lock _lock = new();
    readonly Dictionary<string, PublicPlayer> _byId = [];
    readonly Dictionary<string, PublicPlayer> _bySocialId = [];
    readonly Ranking _all = new();

    public PublicPlayers(DataFile file)
    {
        foreach (var player in file.Read("SELECT state FROM players", static row => PublicPlayer.Of(Players.Parse(row.GetString(0))))) Show(player);
    }

    /// <summary>The player with the id, or else the one whose account is linked to that social id.</summary>
    public PublicPlayer? Find(string id)
    {
        lock (_lock) return _byId.GetValueOrDefault(id) ?? _bySocialId.GetValueOrDefault(id);
    }

    /// <exception cref="RequestException">There is none.</exception>
    public PublicPlayer Get(string id) => Find(id) ?? throw new RequestException($"There is no player \"{id}\".", StatusCodes.Status404NotFound);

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

    /// <summary>Takes a player in, or in place of what was known of them.</summary>
    public void Show(PublicPlayer player)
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

    /// <summary>Players from the one with the most trophies to the last. Who has as many as another comes in the order of the ids.</summary>
    sealed class Ranking
    {
        readonly List<PublicPlayer> _players = [];
        static readonly Comparer<PublicPlayer> Order = Comparer<PublicPlayer>.Create((left, right) =>
            right.trophies.CompareTo(left.trophies) is var order and not 0 ? order : string.CompareOrdinal(left.id, right.id));

        public void Add(PublicPlayer player) => _players.Insert(~_players.BinarySearch(player, Order), player);

        public void Remove(PublicPlayer player) => _players.RemoveAt(_players.BinarySearch(player, Order));

        public int GetRank(PublicPlayer player)
        {
            var place = _players.BinarySearch(player, Order);
            // Who has changed meanwhile has the place that they would have.
            return 1 + (place >= 0 ? place : ~place);
        }

        public List<PublicPlayer> GetPage(int skip, int count) => skip >= _players.Count ? [] : _players.GetRange(skip, Math.Min(count, _players.Count - skip));
    }
}
