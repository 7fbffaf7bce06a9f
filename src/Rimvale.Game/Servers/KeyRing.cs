namespace Rimvale.Game;

/// <summary>The next step of the game's start, after the server's first response.</summary>
public enum StartStep
{
    /// <summary>Go on with the open saved game. If that game has no player yet, the server creates one.</summary>
    Continue,

    /// <summary>Ask the server again, with another key: <see cref="KeyRing.Current"/> has changed.</summary>
    AskAgain,

    /// <summary>The game must restart with another saved game or a new one. The choice has been saved.</summary>
    Restart,

    /// <summary>The game must restart with another saved game or a new one, but the choice can't be saved.</summary>
    Unsaved,
}

/// <summary>
/// The keys to all saved games on this machine, and the rule that decides which of these games opens. A saved game can be opened on the
/// machine where it began, and wherever the player is signed in to its account. The key to a game that began on this machine is never
/// deleted.
/// <para>
/// From the first login on, each key has a file of its own, and <see cref="FileName"/> holds a copy of the open game's key. Before that
/// copy is replaced, the old and the new key are saved in their own files, so that no key is lost if the program is killed in between. A
/// switch to another saved game takes effect with the next start, because the open game may still have changes to send.
/// </para>
/// </summary>
public sealed class KeyRing
{
    public const string FileName = "Identity.json";
    const string Prefix = "Identity of ";

    readonly IKeyStore _store;
    readonly Dictionary<string, GameKey> _keys = [];

    /// <summary>The accounts that this start has already tried, and that can't be opened at this server.</summary>
    readonly HashSet<string> _unknown = [];

    /// <summary>
    /// Whether <see cref="FileName"/> holds a key without an account, because the player has begun a new game. If that file is missing
    /// instead, the start tries the other saved games on this machine first.
    /// </summary>
    readonly bool _isMeantToBeNew;

    /// <summary>The key to the open saved game. Unlike <see cref="Current"/>, it doesn't change while the start tries other keys.</summary>
    GameKey _saved;

    string _server = "";

    /// <param name="open">The key in the file <see cref="FileName"/>, or null if there is no such file.</param>
    public KeyRing(IKeyStore store, GameKey? open)
    {
        _store = store;
        foreach (var name in store.List().Where(static name => name.StartsWith(Prefix, StringComparison.Ordinal)))
            if (store.Read(name) is { Account: not "" } key)
                _keys[key.Account] = key;
        if (open is { Account: not "" }) _keys[open.Account] = open;
        _isMeantToBeNew = open is { Account: "" };
        // If the open key is missing, take the one that was used last. Earlier versions didn't save which one that was: then take an empty
        // key, and let the server's responses decide which game opens.
        Current = _saved = open ?? _keys.Values.Where(static key => key.LastOpened > 0).MaxBy(static key => key.LastOpened)
            ?? new("", "", "");
    }

    /// <summary>Called before the game switches to another saved game or a new one.</summary>
    public Action? Switching { get; init; }

    /// <summary>
    /// The key to the open saved game. During the start, it can also be the key to another saved game that the start is trying.
    /// </summary>
    public GameKey Current { get; private set; }

    /// <summary>The other saved games that the player can open here. The latest one of this server comes first.</summary>
    public IReadOnlyList<GameKey> Others => [.. Find(isSignedIn: false).Where(key => MayBeHere(key) && key.Account != Current.Account)];

    /// <summary>Decides how the start continues, from the server's response to the key <see cref="Current"/>.</summary>
    /// <param name="server">The server's lasting identity; empty if it is too old to have one.</param>
    /// <param name="isKnown">Whether the server knows the player.</param>
    /// <param name="isSignedIn">Whether the player is signed in to an account of this server.</param>
    /// <param name="elsewhere">Keys from other folders of this machine, which are tried last.</param>
    public StartStep Judge(string server, bool isKnown, bool isSignedIn, IEnumerable<GameKey> elsewhere)
    {
        _server = server;
        elsewhere = elsewhere.Where(key => !key.IsVisit && MayBeHere(key));
        var isAllowed = isSignedIn || !Current.IsVisit;
        if (isAllowed && (isKnown || IsNewHere))
        {
            List<GameKey> others = [.. elsewhere.Where(key => !_keys.ContainsKey(key.Account))];
            if (Current != _saved)
            {
                // This key may come from a folder for another server address. Then also take over the other keys from such folders.
                return (_keys.ContainsKey(Current.Account) || others.TrueForAll(Save)) && SwitchTo(Current)
                    ? StartStep.Restart
                    : StartStep.Unsaved;
            }
            Confirm();
            // The player may have begun another game on this server, at another address. List it after those that were opened here. If a
            // key can't be saved, the next start saves it.
            if (_server is not "")
                foreach (var key in others.Where(key => key.Server == _server))
                    Save(key with { LastOpened = 0 });
            return StartStep.Continue;
        }
        _unknown.Add(Current.Account);
        if (Find(isSignedIn).Concat(elsewhere).FirstOrDefault(key => !_unknown.Contains(key.Account)) is { } next)
        {
            Current = next;
            return StartStep.AskAgain;
        }
        Current = _saved;
        if (Current.Account is "") return StartStep.Continue;
        // None of the saved games on this machine can be opened on this server, so begin a new one.
        return OpenNew() ? StartStep.Restart : StartStep.Unsaved;
    }

    /// <summary>Replaces the key to the open saved game, and saves it. Returns false if that fails.</summary>
    public bool Keep(GameKey key)
    {
        if (Current.Account != key.Account && !Save(Current) || !Save(key) || !_store.Write(FileName, key)) return false;
        Current = _saved = key;
        return true;
    }

    /// <summary>Adds the account and the secret from the server to the key of the open saved game, and saves the key.</summary>
    public bool Learn(string account, string secret) => Keep(Current with
    {
        Login = "",
        Account = account,
        Secret = secret is "" && account == Current.Account ? Current.Secret : secret,
        Server = _server is "" ? Current.Server : _server,
        LastOpened = FindNextNumber(account),
    });

    /// <summary>
    /// Saves the key that opens an account's old game. Call this before linking the account to another game: afterwards, this may be the
    /// only copy of the key, and nobody could open the old game without it.
    /// </summary>
    public bool Remember(string account, string secret, string name) =>
        Save(FindOrCreate(account, isVisit: false) with { Secret = secret, Name = name, IsVisit = false });

    /// <summary>Makes the next start open another saved game.</summary>
    /// <returns>Whether the choice was saved. If not, the next start opens the same game as before.</returns>
    public bool SwitchTo(GameKey next)
    {
        Switching?.Invoke();
        next = next with { LastOpened = FindNextNumber(next.Account) };
        // If the open game's key was deleted because a visit has ended, don't save it again.
        var isSafe = !_keys.ContainsKey(_saved.Account) || Save(_saved);
        if (isSafe && Save(next) && _store.Write(FileName, next)) return true;
        // Write the old key again, because the player is told that nothing has changed. Otherwise PlayerFolder would retry the failed write
        // of the new key later.
        _store.Write(FileName, _saved);
        return false;
    }

    /// <summary>Makes the next start begin a new saved game.</summary>
    public bool OpenNew() => SwitchTo(CreateKey());

    /// <summary>
    /// Makes the next start open the saved game of the account to which the player has signed in. If that game began on another machine,
    /// its key is deleted when the player signs out.
    /// </summary>
    public bool OpenAccountGame(string account, string secret) =>
        SwitchTo(FindOrCreate(account, isVisit: true) with { Secret = secret, Server = _server });

    /// <summary>
    /// Makes the next start open one of the <see cref="Others"/>, or a new game if there are none. Deletes the key to the game that was
    /// opened by signing in.
    /// </summary>
    /// <returns>Whether that is saved. If not, call this again at the next start.</returns>
    public bool EndVisit()
    {
        // When the game starts, the server hasn't sent its identity yet.
        if (_server is "") _server = Current.Server;
        var next = Others is [var own, ..] ? own : CreateKey();
        // Replace the copy of the key in FileName last. If the program is killed before that, the next start sees that the visit hasn't
        // ended, and calls this again.
        DeleteVisits(next);
        return SwitchTo(next);
    }

    bool IsNewHere => _isMeantToBeNew && Current.Account is "" && MayBeHere(Current);

    GameKey CreateKey() => new("", "", "", $"Games/{Guid.NewGuid():N}/", _server);

    static string FileOf(string account) => $"{Prefix}{account}.json";

    /// <summary>
    /// Returns the keys to the saved games that the player can open, the most likely ones for this server first. The keys for other servers
    /// come last, but are included: a key can name the wrong server if this server has a new identity, or if another server has claimed to
    /// know the player.
    /// </summary>
    IEnumerable<GameKey> Find(bool isSignedIn) => _keys.Values
        .Where(key => !key.IsVisit || isSignedIn && MayBeHere(key))
        .OrderByDescending(key => key.Server == _server).ThenByDescending(MayBeHere).ThenByDescending(static key => key.LastOpened);

    bool MayBeHere(GameKey key) => key.Server == _server || key.Server is "" || _server is "";

    GameKey FindOrCreate(string account, bool isVisit) =>
        _keys.GetValueOrDefault(account) ?? new("", account, "", $"Games/{account}/", _server, IsVisit: isVisit);

    int FindNextNumber(string account) =>
        1 + _keys.Values.Where(key => key.Account != account).Select(static key => key.LastOpened).DefaultIfEmpty().Max();

    /// <summary>
    /// Saves which server the open saved game belongs to. Also deletes keys that an interrupted sign-out has left behind.
    /// </summary>
    void Confirm()
    {
        if (Current.Account is "") return;
        // A server that was restored from a backup may have a new identity. Save that identity in the keys to all saved games of this
        // server.
        if (_server is not "" && Current.Server is not "" && Current.Server != _server
            && !_keys.Values.Where(key => key.Server == Current.Server).ToList().TrueForAll(key => Save(key with { Server = _server })))
            return;
        var confirmed = Current with { Server = _server is "" ? Current.Server : _server, LastOpened = FindNextNumber(Current.Account) };
        // If the key can't be saved, the next start saves it.
        if (confirmed != Current || _store.Read(FileOf(Current.Account)) != Current) Keep(confirmed);
        // An earlier version may also have left such a key in the backup of this file. Writing the file replaces its backup.
        if (DeleteVisits(Current)) _store.Write(FileName, Current);
    }

    bool Save(GameKey key)
    {
        if (key.Account is "") return true;
        if (!_store.Write(FileOf(key.Account), key)) return false;
        _keys[key.Account] = key;
        return true;
    }

    /// <summary>Deletes the keys to this server's games that were opened by signing in.</summary>
    /// <param name="open">The key that is still in use.</param>
    /// <returns>Whether there were any.</returns>
    bool DeleteVisits(GameKey open)
    {
        GameKey[] ended = [.. _keys.Values.Where(key => key.IsVisit && key.Account != open.Account && key.Server == _server)];
        foreach (var visit in ended)
        {
            _store.Delete(FileOf(visit.Account));
            _keys.Remove(visit.Account);
        }
        return ended is not [];
    }
}
