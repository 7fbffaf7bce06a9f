namespace Rimvale.Game;

public enum TeamChannelState { Loading, Ready, Failed }

/// <summary>
/// What a team talks about, for as long as somebody wants to know. First come the old lines, then each new one, once and in order: where one was lost, or
/// the player was away, the server tells them again.
/// </summary>
public sealed class TeamChannel : IDisposable
{
    /// <summary>The real seconds after which a line is missed, or what failed is tried again.</summary>
    const float Patience = 2;

    readonly MainGameHandler _game;
    readonly Action<Action<IReadOnlyList<MessagesDataInfo>?>> _ask;
    readonly Action<ChatMessageType, string, Action<long?>> _say;
    readonly List<MessagesDataInfo> _lines = [];
    IDisposable[] _hearing = [];
    bool _isAsking;
    bool _hasMore;
    bool _isOver;

    /// <param name="ask">Asks for the last lines, and answers nothing when they can't be had.</param>
    /// <param name="say">Says something, and answers the new line's number, or nothing when it wasn't taken.</param>
    public TeamChannel(MainGameHandler game, Action<Action<IReadOnlyList<MessagesDataInfo>?>> ask,
        Action<ChatMessageType, string, Action<long?>> say)
    {
        (_game, _ask, _say) = (game, ask, say);
        Load();
    }

    public TeamChannelState State { get; private set; }

    /// <summary>The oldest first.</summary>
    public IReadOnlyList<MessagesDataInfo> Lines => _lines;

    /// <summary>A line has come behind the others.</summary>
    public Signal<Action<MessagesDataInfo>> onMessageReceived { get; } = new();

    long Last => _lines is [.., var last] ? last.number : 0;

    /// <summary>Opens the chat of a team that the player is in. Only who is signed in can read it.</summary>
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

    /// <summary>Asks once more for the old lines.</summary>
    public void Retry()
    {
        if (State != TeamChannelState.Failed) return;
        State = TeamChannelState.Loading;
        Load();
    }

    /// <summary>Says something. It appears among the lines when the server has it.</summary>
    /// <param name="type">A text, or a wish, whose message is a <see cref="CardWish"/>. All else the server writes where it happens.</param>
    /// <param name="answered">Hears whether it has.</param>
    public void Send(ChatMessageType type, string message, Action<bool>? answered = null) => _say(type, message, number =>
    {
        if (number > Last) _game.Run(Expect(number.Value));
        answered?.Invoke(number is not null);
    });

    /// <summary>Takes a new line in.</summary>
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
        // What came while the question was on its way may be missing in the answer.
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
            if (isFirst) State = TeamChannelState.Failed;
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
        onMessageReceived.Tell?.Invoke(line);
    }
}
