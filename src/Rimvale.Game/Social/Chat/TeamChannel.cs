namespace Rimvale.Game;

public enum TeamChannelState { Loading, Ready, Failed }

/// <summary>
/// A team's chat, kept up to date until it is disposed. It begins with the old lines, then adds each new line once and in order. If lines
/// were missed, it requests them from the server.
/// </summary>
public sealed class TeamChannel : IDisposable
{
    /// <summary>
    /// How long a line that the player has sent may take to appear in the chat before the lines are reloaded. Also the delay before a
    /// failed request is repeated. Real seconds.
    /// </summary>
    const float Patience = 2;

    readonly MainGameHandler _game;
    readonly Action<Action<IReadOnlyList<MessagesDataInfo>?>> _ask;
    readonly Action<ChatMessageType, string, Action<long?>> _say;
    readonly List<MessagesDataInfo> _lines = [];
    IDisposable[] _hearing = [];
    bool _isAsking;
    bool _hasMore;
    bool _isOver;

    /// <param name="ask">Requests the last lines. Calls back with null if that fails.</param>
    /// <param name="say">Sends a line. Calls back with its number, or with null if the server didn't accept it.</param>
    public TeamChannel(MainGameHandler game, Action<Action<IReadOnlyList<MessagesDataInfo>?>> ask,
        Action<ChatMessageType, string, Action<long?>> say)
    {
        (_game, _ask, _say) = (game, ask, say);
        Load();
    }

    public TeamChannelState State { get; private set; }

    /// <summary>The lines of the chat, the oldest first.</summary>
    public IReadOnlyList<MessagesDataInfo> Lines => _lines;

    /// <summary>A new line was added at the end. Not raised for the lines that were loaded first.</summary>
    public Signal<Action<MessagesDataInfo>> onMessageReceived { get; } = new();

    long Last => _lines is [.., var last] ? last.number : 0;

    /// <summary>Opens a team's chat. To read it, the player must be a member of the team and signed in.</summary>
    internal static TeamChannel Open(MainGameHandler game, string team)
    {
        var chat = game.chatServiceHelper.chatController;
        var channel = new TeamChannel(
            game,
            answered =>
            {
                if (game.fbManager.IsLoggedIn) game.teamAPIHandler.GetTeamChatHistory(team, answered);
                else answered(null);
            },
            (type, message, answered) => game.teamAPIHandler.Say(team, type, message, answered));
        channel._hearing =
        [
            chat.OnConnectionSuccess.Add(channel.Load),
            chat.TeamMessgeRecived.Add((sender, line) =>
            {
                if (sender == team) channel.Hear(line);
            }),
        ];
        return channel;
    }

    /// <summary>Requests the old lines again after a failure.</summary>
    public void Retry()
    {
        if (State != TeamChannelState.Failed) return;
        State = TeamChannelState.Loading;
        Load();
    }

    /// <summary>Sends a line. It is added to <see cref="Lines"/> when the server has accepted it.</summary>
    /// <param name="type">
    /// A text, or a wish with a <see cref="CardWish"/> as its message. The server adds all other types of lines itself.
    /// </param>
    /// <param name="answered">Called with whether the server has accepted the line.</param>
    public void Send(ChatMessageType type, string message, Action<bool>? answered = null) => _say(type, message, number =>
    {
        if (number > Last) _game.Run(Expect(number.Value));
        answered?.Invoke(number is not null);
    });

    /// <summary>Adds a new line. If lines before it are missing, requests them instead.</summary>
    public void Hear(MessagesDataInfo line)
    {
        if (line.number <= Last) return;
        if (State == TeamChannelState.Ready && line.number == Last + 1) Add(line);
        else Load();
    }

    public void Dispose()
    {
        _isOver = true;
        foreach (var hearing in _hearing) hearing.Dispose();
    }

    IEnumerator<Wait> Expect(long line)
    {
        yield return Wait.RealSeconds(Patience);
        if (Last < line) Load();
    }

    void Load()
    {
        // The response to the current request may fail or lack the newest lines, so send another one after it.
        _hasMore = _isAsking;
        if (_isAsking || _isOver) return;
        _isAsking = true;
        _ask(Take);
    }

    void Take(IReadOnlyList<MessagesDataInfo>? lines)
    {
        _isAsking = false;
        if (_isOver) return;
        var isFirst = State != TeamChannelState.Ready;
        if (lines is null)
        {
            if (_hasMore) Load();
            else if (isFirst) State = TeamChannelState.Failed;
            else _game.Run(TryAgain());
            return;
        }
        foreach (var line in lines)
        {
            if (line.number <= Last) continue;
            if (isFirst) _lines.Add(line);
            else Add(line);
        }
        if (isFirst) State = TeamChannelState.Ready;
        if (_hasMore) Load();
    }

    IEnumerator<Wait> TryAgain()
    {
        yield return Wait.RealSeconds(Patience);
        Load();
    }

    void Add(MessagesDataInfo line)
    {
        _lines.Add(line);
        onMessageReceived.Listeners?.Invoke(line);
    }
}
