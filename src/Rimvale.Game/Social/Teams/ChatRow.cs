namespace Rimvale.Game;

enum ChatRowKind { Text, Notice, Wish, Request, FriendLink }

/// <summary>The row of a chat line. It can be reused for another line of the same kind at any time.</summary>
abstract class ChatRow : Component, IUIParent
{
    // Points of the design sheet.
    public const float Width = 1056;

    /// <summary>How far a row's content may extend above its upper edge.</summary>
    public const float Overhang = 24;

    public Tint Tint { get; private set; } = null!;

    /// <summary>
    /// The part that pops up when the line is new, and the point from which it grows, as a fraction of its size. Bubbles grow from their
    /// tail.
    /// </summary>
    protected abstract (Area Area, Vector2 Tail) Popping { get; }

    public static ChatRowKind KindOf(MessagesDataInfo line) => line.message_type switch
    {
        ChatMessageType.GENERAL_CHAT => FriendLinkRow.IsLink(line) ? ChatRowKind.FriendLink : ChatRowKind.Text,
        ChatMessageType.REQUEST_CARD => CardWish.Read(line.message) is null ? ChatRowKind.Text : ChatRowKind.Wish,
        ChatMessageType.JOIN_TEAM_REQUEST => ChatRowKind.Request,
        _ => ChatRowKind.Notice,
    };

    public abstract void Show(MessagesDataInfo line);

    public void Pop()
    {
        var (area, tail) = Popping;
        area.MovePivot(tail);
        area.Object.StopTweens();
        area.Object.Scale = new(0.2f);
        area.Object.TweenScale(1, 0.25f).Ease(Easing.OutBack).InRealTime();
    }

    protected override void OnCreated() => Tint = Object.Add(new Tint());
}

/// <summary>A notice in the chat, for instance that somebody has joined or left the team.</summary>
sealed class NoticeRow : ChatRow
{
    public const float Height = 48;

    static readonly TextStyle Style = TextStyles.SmallOnDark with
    {
        Size = 24, Fill = Color.FromHex("#E4DCF7"), Weight = FontWeight.SemiBold
    };

    /// <summary>
    /// A light berry red that can be read on dark backgrounds. All notices have this colour, except those about players who have joined.
    /// </summary>
    static readonly Color Left = Color.FromHex("#FF9DB5");

    Area _pill = null!;
    Label _words = null!;

    protected override (Area Area, Vector2 Tail) Popping => (_pill, new(0.5f));

    public override void Show(MessagesDataInfo line)
    {
        _words.Object.Get<TextLocalizer>().Wording = line.message_type switch
        {
            ChatMessageType.JOIN_TEAM => new("chat_joined", Parameter: line.profileName),
            ChatMessageType.LEFT_TEAM => new("chat_left", Parameter: line.profileName),
            _ => Wording.Plain(line.message),
        };
        _words.Style = Style with { Fill = line.message_type == ChatMessageType.JOIN_TEAM ? Style.Fill : Left };
        _words.Sized(0, 0);
        var width = Math.Min(_words.Measure().X, Width - 160);
        _words.Sized(width + 2, Height);
        _pill.Sized(width + 58, Height);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        _pill = this.Part("Pill", 96, Height).At(0, 0);
        _pill.Picture("chat/notice").Filling();
        _words = _pill.Words("chat_joined", Style).At(0, 0);
    }
}

/// <summary>
/// The base class of the rows for lines that a player has written: their face, and a bubble with their name. The player's own lines are
/// gold, and at the right.
/// </summary>
abstract class BubbleRow(MainGameHandler game) : ChatRow
{
    protected const float Margin = 28;

    /// <summary>The width for the face, up to the bubble. The bubble's tail reaches into it.</summary>
    const float FaceRoom = 96;

    const float Tail = 16;

    static readonly TextStyle NameStyle = TextStyles.Text with { Size = 24, Weight = FontWeight.Bold };
    static readonly TextStyle RoleStyle = TextStyles.Small with { Weight = FontWeight.SemiBold, Fill = Palette.DeepGrape };

    protected static readonly TextStyle TextStyle = TextStyles.Text with { Weight = FontWeight.SemiBold };

    Area _bubble = null!;
    Sprite _paper = null!;
    Area _faceRoom = null!;
    PlayerFace _face = null!;

    protected MainGameHandler Game => game;

    protected override (Area Area, Vector2 Tail) Popping => (_bubble, new(IsOwn ? 1 : 0, 1 - 31 / _bubble.Height));

    protected MessagesDataInfo Line { get; private set; } = null!;

    protected bool IsOwn { get; private set; }

    protected IUIParent Bubble => _bubble;

    protected IUIParent FacePlace => _faceRoom;

    protected Label Who { get; private set; } = null!;

    /// <summary>The text after the name, such as the writer's role.</summary>
    protected Label Role { get; private set; } = null!;

    public override void Show(MessagesDataInfo line)
    {
        Line = line;
        IsOwn = line.userId == game.gameSessionManager.UserID;
        Who.Text = line.profileName;
        Role.Style = RoleStyle with { Fill = IsOwn ? Palette.Ink : Palette.DeepGrape };
        Role.AtTopLeft(Margin + Who.Measure().X + 14, 16);
        game.OwnTeam.ShowFace(_face, line.userId);
        _paper.Picture = Host.Art[IsOwn ? "chat/bubble-own" : "chat/bubble"];
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        _faceRoom = this.Part("Face", 72, 72);
        _face = _faceRoom.Part("Picture").Object.Add(new PlayerFace(game, 66, hasEdge: true)).At(0, 0);
        _bubble = this.Part("Bubble");
        _bubble.Picture("kit/shadow").Filling(top: 8, bottom: -8).Alpha = 0.8f;
        _paper = _bubble.Picture("chat/bubble").Filling(-Tail);
        // These widths are only maximums. Show measures the name, and puts the role directly after it.
        Who = _bubble.Text("", NameStyle).Sized(360, 28).AtTopLeft(Margin, 16);
        Role = _bubble.Text("", RoleStyle).Sized(360, 28);
        Who.Align = Role.Align = Align.Start;
    }

    /// <summary>Puts the bubble beside the face.</summary>
    protected void Place(float width)
    {
        _bubble.Sized(width, Object.Get<Area>().Height);
        if (IsOwn)
        {
            _bubble.AtTopRight(FaceRoom);
            _faceRoom.AtTopRight(0, 2);
            _paper.Filling(right: -Tail);
        }
        else
        {
            _bubble.AtTopLeft(FaceRoom);
            _faceRoom.AtTopLeft(0, 2);
            _paper.Filling(left: -Tail);
        }
    }
}

/// <summary>The row of a text, with a dot that shows whether its writer is online.</summary>
sealed class ChatItem(MainGameHandler game) : BubbleRow(game)
{
    const float MaxText = 744;
    const float TextTop = 47;
    const float Foot = 25;

    Label _text = null!;
    Sprite _dot = null!;

    /// <summary>Returns the height of the row for a text.</summary>
    /// <param name="ruler">A label outside the scene, used only to measure.</param>
    public static float Measure(Label ruler, MessagesDataInfo line)
    {
        (ruler.Style, ruler.Wraps, ruler.Box, ruler.Text) = (TextStyle, true, new(MaxText, 0), line.message);
        return MathF.Ceiling(TextTop + ruler.Measure().Y + Foot);
    }

    public override void Show(MessagesDataInfo line)
    {
        base.Show(line);
        _text.Text = line.message;
        var text = _text.Measure();
        var texts = LocalizationManager.Of(Host);
        var time = ChatTime.Write(line.timestamp, Game.serverTimer.ServerTimeStamp).In(texts);
        Role.Text = $"{OwnTeam.NameOf(line.memberPosition).In(texts)} · {time}";
        Place(2 * Margin + Math.Max(text.X, Who.Measure().X + 14 + Role.Measure().X));
        _dot.Picture = Host.Art[Game.OwnTeam.IsOnline(line.userId) ? "kit/presence-online" : "kit/presence-offline"];
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        _text = Bubble.Text("", TextStyle).Sized(MaxText, 0).AtTopLeft(Margin, TextTop);
        (_text.Wraps, _text.Shortens, _text.SmallestSize, _text.Align, _text.VerticalAlign) = (true, false, 0, Align.Start, Align.Start);
        _dot = FacePlace.Picture("kit/presence-offline", 23, 23).At(24, -25);
    }
}
