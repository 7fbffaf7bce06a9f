namespace Rimvale.Game;

/// <summary>The tab for players who have a team: the chat, and the team beside it.</summary>
public sealed class ChatRoomPanel : SocialTab
{
    // Points of the design sheet.
    const float Left = 232;
    const float Top = 216;
    const float Foot = 960;

    ScrollView _view = null!;
    ChatList _list = null!;
    Area _writing = null!;
    TextField _field = null!;
    Sprite _spinner = null!;
    Label _info = null!;
    Button _again = null!;
    Button _signIn = null!;
    PlayersPanel _team = null!;
    TeamChannel? _channel;
    TeamChannelState? _shown;
    bool _isInSight;
    int _lastSent;

    /// <summary>The chat lines that couldn't be sent and are at the beginning of the text field again, in the order of sending.</summary>
    readonly SortedList<int, string> _unsent = [];

    public bool IsBuilt { get; private set; }

    public override Wording Name => "team_chat";

    public override string Icon => "icons/chat";

    public override IEnumerable<string> Pictures =>
    [
        "kit/panel", "kit/panel-shadow", "kit/list-row", "kit/tile-gold", "kit/round-frame", "kit/spinner", "teams/head", "teams/head-rays",
        "icons/friends", "icons/trophy", "icons/info", .. Medal.Pictures, "portraits/plain", "portraits/ball", "chat/bubble",
        "chat/bubble-own", "chat/notice", "kit/shadow", "kit/text-field", "kit/presence-online", "kit/presence-offline",
        "icons/copies", "icons/send",
    ];

    public override IEnumerator<Wait> Build()
    {
        BuildChat();
        yield return Wait.NextFrame;
        BuildWriting();
        yield return Wait.NextFrame;
        _team = this.Part("Team").Object.Add(new PlayersPanel(game)).AtTopLeft(1320, 160);
        Listen(game.OwnTeam.OnChanged, _list.Refresh);
        Listen(game.FriendRecords.OnChanged, _list.Refresh);
        Listen(game.fbManager.OnLoginChanged, () =>
        {
            if (!game.fbManager.IsLoggedIn) Leave();
            if (IsActiveInHierarchy) Enter();
        });
        IsBuilt = true;
    }

    public override void ShowPanel()
    {
        _isInSight = true;
        _team.Arrive();
        _team.Load();
        Enter();
        Run(AskToSignIn());
    }

    public override void HidePanel() => _isInSight = false;

    /// <summary>Shows the lines of a channel, and closes the previous channel.</summary>
    public void Join(TeamChannel channel)
    {
        Leave();
        _channel = DisposeAtEnd(channel);
        Listen(channel.onMessageReceived, line =>
        {
            if (channel == _channel && _shown == TeamChannelState.Ready) Hear(line);
        });
        ShowInfo();
    }

    protected override void OnFrame()
    {
        if (_channel is not null && _channel.State != _shown) ShowState(_channel);
    }

    /// <summary>Opens the team's chat if the player is signed in. It stays open while the player is elsewhere in the menu.</summary>
    void Enter()
    {
        if (_channel is null && game.fbManager.IsLoggedIn) Join(game.chatServiceHelper.SubscribeToChannel());
        else ShowInfo();
    }

    void Leave()
    {
        Release(_channel);
        (_channel, _shown) = (null, null);
        _list.Show([]);
    }

    /// <summary>Offers the sign-in if no chat is open. Its panel opens by itself only once; later, the player can use the button.</summary>
    IEnumerator<Wait> AskToSignIn()
    {
        yield return Wait.RealSeconds(0.5f);
        if (_channel is null && _isInSight) game.facebookController.Offer();
    }

    void SignIn() => game.facebookController.Init(static _ => { }, isForceLogin: false);

    void Hear(MessagesDataInfo line)
    {
        var isOwn = line.userId == game.gameSessionManager.UserID;
        _list.Add(line, isOwn);
        // A player who asked to join may be a member now. Then the buttons that answer the request must disappear.
        if (line.message_type is ChatMessageType.JOIN_TEAM or ChatMessageType.LEFT_TEAM) _list.Refresh();
        else if (line.message_type != ChatMessageType.JOIN_TEAM_REQUEST) game.OwnTeam.Hear(line);
        ShowInfo();
        if (!_isInSight) return;
        _team.WakeCat();
        if (!isOwn) SoundManager.Of(Host).playSound(SoundId.SOUND_ID_SFX_RIMVALE_SELECT_CARD, 0.4f);
    }

    void ShowState(TeamChannel channel)
    {
        _shown = channel.State;
        if (_shown == TeamChannelState.Ready)
        {
            _list.Show(channel.Lines);
            game.OwnTeam.LoadOnline();
        }
        ShowInfo();
    }

    /// <summary>Updates the text that replaces missing lines, and whether the player can write.</summary>
    void ShowInfo()
    {
        var isReady = _shown == TeamChannelState.Ready;
        var isAway = _channel is null;
        _writing.Object.IsOn = isReady;
        _spinner.Object.IsOn = !isReady && !isAway && _shown != TeamChannelState.Failed;
        _again.Object.IsOn = _shown == TeamChannelState.Failed;
        _signIn.Object.IsOn = isAway;
        _info.Object.IsOn = isAway || _shown == TeamChannelState.Failed || isReady && _channel!.Lines.Count == 0;
        if (_info.Object.IsOn)
            _info.Object.Get<TextLocalizer>().Wording = isAway ? "chat_signed_out" : isReady ? "chat_empty" : "chat_failed";
    }

    void BuildChat()
    {
        _view = this.Scroll(ChatRow.Width, Foot - Top, hasBar: false).AtTopLeft(Left, Top);
        // Let the content grow upwards, so that no line moves when older ones are added above.
        _view.Content.MovePivot(new(0.5f, 0));
        _list = _view.Object.Add(new ChatList(_view, MakeRow));
        var middle = this.Part("Info", ChatRow.Width, 300).AtTopLeft(Left, 440);
        _spinner = middle.Spinner();
        _info = middle.Words("chat_empty", TextStyles.Heading).Sized(ChatRow.Width, 80).At(0, 60);
        _again = middle.SecondaryButton(RVConstants.Try_Again, () => _channel?.Retry()).Sized(320, 96).At(0, -60);
        _signIn = middle.MainButton("sign_in", SignIn).Sized(320, 96).At(0, -60);
    }

    ChatRow MakeRow(ChatRowKind kind)
    {
        ChatRow row = kind switch
        {
            ChatRowKind.Notice => new NoticeRow(),
            ChatRowKind.Wish => new RequestCardItem(game),
            ChatRowKind.Request => new JoinRequestRow(game, HasJoinedSince),
            ChatRowKind.FriendLink => new FriendLinkRow(game),
            _ => new ChatItem(game),
        };
        return _view.Content.Part($"{kind}").Object.Add(row);
    }

    bool HasJoinedSince(MessagesDataInfo request) =>
        _channel?.Lines.Any(line => line.message_type == ChatMessageType.JOIN_TEAM && line.userId == request.userId
            && line.number > request.number) ?? false;

    void BuildWriting()
    {
        _writing = this.Part("Writing", ChatRow.Width, 88).AtTopLeft(Left, 968);
        _writing.SquareButton("icons/copies", "secondary", RequestForCard).Sized(96, 88).AtLeft();
        _field = _writing.Field(816, "chat_hint", TeamRules.LineLetters).Sized(816, 88).AtLeft(112);
        _field.Entered += Send;
        _writing.SquareButton("icons/send", "main", () =>
        {
            Send(_field.Text);
            Host.Focus.Set(_field);
        }).Sized(112, 88).AtRight();
    }

    void Send(string text)
    {
        if (string.IsNullOrWhiteSpace(text) || _channel is null) return;
        var (number, line) = (++_lastSent, text.Trim());
        _field.Text = "";
        _unsent.Clear();
        _channel.Send(ChatMessageType.GENERAL_CHAT, line, OnceWhileAlive<bool>(isSaid =>
        {
            if (!isSaid) Return(number, line);
        }));
    }

    /// <summary>
    /// Puts a chat line that couldn't be sent back into the text field: before what the player is writing now, and in order with other
    /// such lines.
    /// </summary>
    void Return(int number, string line)
    {
        _field.Toast("chat_not_sent", "icons/cross");
        var earlier = string.Join(' ', _unsent.Values);
        if (!$"{_field.Text} ".StartsWith($"{earlier} ", StringComparison.Ordinal))
        {
            // The player has changed the lines that returned earlier, so they are part of the new text.
            _unsent.Clear();
            earlier = "";
        }
        var written = _field.Text[earlier.Length..].TrimStart();
        _unsent.Add(number, line);
        _field.Text = string.Join(' ', _unsent.Values.Append(written).Where(static part => part is not ""));
    }

    void RequestForCard() =>
        _team.LendCat(game.OpenPanel(
            new CardWishPanel(wish => _channel?.Send(ChatMessageType.REQUEST_CARD, wish.Write(), OnceWhileAlive<bool>(isSaid =>
            {
                if (!isSaid) _field.Toast("chat_not_sent", "icons/cross");
            })))));
}
