/*
 * Scrolls a ChatList in a real view and reads back which lines are visible. The constructor builds
 * the view and passes the list a factory that counts the rows it makes. Each test shows numbered
 * lines, lets the host run so that the layout can follow, and compares the texts of the active
 * rows. The tests cover the reuse of rows, the scroll position when lines are added, and the
 * focus.
 */
namespace Rimvale.Game.Tests;

public sealed class ChatListTests : IDisposable
{
    const float Height = 744;

    readonly TestGame _game = new();
    readonly ScrollView _view;
    readonly ChatList _list;
    /// <summary>
    /// How many rows the factory has built. It stays far below the number of lines as long as the
    /// list reuses its rows.
    /// </summary>
    int _made;

    public ChatListTests()
    {
        _view = _game.Host.Scenes.Persistent.Root.Screen("Chat").Scroll(ChatRow.Width, Height, hasBar: false);
        _view.Content.MovePivot(new(0.5f, 0));
        _list = _view.Object.Add(new ChatList(_view, kind =>
        {
            _made++;
            var row = _view.Content.Part($"{kind}").Object.Add(new ChatItem(_game.Root));
            row.Part("Give", 80, 80).MakeButton(static () => { });
            return row;
        }));
    }

    /// <summary>The chat lines that are visible, from the top.</summary>
    IEnumerable<string> Seen =>
        _view.Object.Children.SelectMany(static content => content.Children).Where(static row => row.IsActiveInHierarchy)
            .OrderByDescending(static row => row.Position.Y).Select(static row => row.Texts().First(static text => text.StartsWith('#')));

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_newest_chat_line_is_at_the_bottom_and_only_a_few_rows_are_created()
    {
        _list.Show(Enumerable.Range(0, 400).Select(Say));
        _game.Host.RunFor(1);
        Assert.Equal("#399", Seen.Last());
        // One is the upper end of the view, where the oldest line is, and zero the lower end with
        // the newest.
        _view.NormalizedPosition = Vector2.One;
        _game.Host.RunFor(0.1f);
        Assert.Equal("#0", Seen.First());
        // Both ends of 400 lines have been shown by now, so a list without reuse would have built
        // more than 10 rows.
        Assert.InRange(_made, 5, 10);

        _list.Show([Say(7)]);
        _game.Host.RunFor(0.1f);
        Assert.Equal(["#7"], Seen);
    }

    [Fact]
    public void The_chat_scrolls_to_a_new_line_only_from_its_end_or_if_the_player_wrote_it()
    {
        _list.Show(Enumerable.Range(0, 40).Select(Say));
        _game.Host.RunFor(1);
        _list.Add(Say(40), isOwn: false);
        _game.Host.RunFor(1);
        Assert.Equal("#40", Seen.Last());

        _view.NormalizedPosition = new(0, 0.5f);
        _game.Host.RunFor(0.1f);
        // The player is reading in the middle here. A line from somebody else must leave the first
        // visible row in its place, to within half a unit.
        var before = PlaceOfFirst();
        _list.Add(Say(41), isOwn: false);
        _game.Host.RunFor(1);
        Assert.Equal(before.Text, PlaceOfFirst().Text);
        Assert.Equal(before.Y, PlaceOfFirst().Y, 0.5f);

        _list.Add(Say(42), isOwn: true);
        _game.Host.RunFor(1);
        Assert.Equal("#42", Seen.Last());
    }

    [Fact]
    public void The_focus_does_not_move_to_another_chat_line_with_the_row()
    {
        _list.Show(Enumerable.Range(0, 40).Select(Say));
        _game.Host.RunFor(1);
        var button = _view.Content.Object.FindBelow<Button>()!;
        _game.Host.Focus.Show(button);
        _game.Host.RunFor(0.1f);
        Assert.Same(button, _game.Host.Focus.Current);
        _view.NormalizedPosition = new(0, 0.5f);
        _game.Host.RunFor(0.1f);
        // The row is still active but shows another line after scrolling, so a kept focus would
        // now belong to the wrong message.
        Assert.True(button.IsActiveInHierarchy);
        Assert.Null(_game.Host.Focus.Current);
    }

    (string Text, float Y) PlaceOfFirst() =>
        (Seen.First(), _view.Content.Object.Children.Where(static row => row.IsActiveInHierarchy).Max(static row => row.WorldPosition.Y));

    /// <summary>
    /// The # marks the message among all texts of a row, and Seen relies on it to pick the right
    /// one.
    /// </summary>
    static MessagesDataInfo Say(int number) => new("friend", "Wren", $"#{number}", ChatMessageType.GENERAL_CHAT, TeamRole.Elder, 1000);
}
