namespace Rimvale.Game;

/// <summary>A chat line in which a player has shared the link to become their friend. The others can accept it with a button.</summary>
sealed class FriendLinkRow(MainGameHandler game) : BubbleRow(game)
{
    public const float Height = 100;

    Label _text = null!;
    Button _accept = null!;

    /// <summary>Whether the line consists only of a friend link of its writer.</summary>
    public static bool IsLink(MessagesDataInfo line) =>
        line.message.Contains(LinkPayload.Page, StringComparison.Ordinal) && !line.message.Contains(' ')
        && LinkPayload.Read(line.message) is FriendModel friend && friend.Username == line.userId;

    public override void Show(MessagesDataInfo line)
    {
        base.Show(line);
        Who.AtTopLeft(Margin, 29);
        var left = Margin + Who.Measure().X + 9;
        _text.AtTopLeft(left, 29);
        left += _text.Measure().X + Margin;
        _accept.Object.IsOn = !IsOwn && Game.FriendRecords.FindPlayer(line.userId) is null;
        _accept.AtTopLeft(left, 10);
        Place(left + (_accept.Object.IsOn ? 80 + 16 : 0));
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Who.Style = TextStyle with { Weight = FontWeight.Bold };
        Who.Sized(440, 38);
        _text = Bubble.Words("chat_wants_friends", TextStyle).Sized(420, 38);
        _text.Align = Align.Start;
        _accept = Bubble.SquareButton("icons/check", "confirm", () => Host.OpenedLink = Line.message);
    }
}
