/*
 * Shows a request to join with two buttons, which appear only while the player may still answer
 * it. Either button sends its request through `teamAPIHandler`, and only a success marks the line
 * in `OwnTeam`, so that the next `Show` hides both buttons.
 */
namespace Rimvale.Game;

/// <summary>A chat line in which a player asks to join the team. Its leader and elders can accept or refuse.</summary>
/// <param name="hasJoined">Returns whether the writer of the line has joined the team since.</param>
sealed class JoinRequestRow(MainGameHandler game, Func<MessagesDataInfo, bool> hasJoined) : BubbleRow(game)
{
    public const float Height = 100;
    /// <summary>
    /// Reaches 96 beyond the reject button's left edge at 704, so change it together with the
    /// positions in `OnCreated`.
    /// </summary>
    const float ButtonsWidth = 800;

    Label _text = null!;
    Button _accept = null!;
    Button _reject = null!;

    public override void Show(MessagesDataInfo line)
    {
        base.Show(line);
        Who.AtTopLeft(Margin, 29);
        _text.AtTopLeft(Margin + Who.Measure().X + 9, 29);
        // A refused writer never counts as joined, so only `IsAnswered` closes the line after a
        // refusal.
        var isOpen = TeamRules.MayInvite(Game.teamAPIHandler.Role) && !hasJoined(line) && !Game.OwnTeam.IsAnswered(line);
        _accept.Object.IsOn = _reject.Object.IsOn = isOpen;
        Place(isOpen ? ButtonsWidth : Margin + Who.Measure().X + 9 + _text.Measure().X + Margin);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        Who.Style = TextStyle with { Weight = FontWeight.Bold };
        Who.Sized(440, 38);
        _text = Bubble.Words("chat_would_join", TextStyle).Sized(420, 38);
        _text.Align = Align.Start;
        _accept = Bubble.SquareButton("icons/check", "confirm", AcceptRequest).AtTopLeft(616, 10);
        _reject = Bubble.SquareButton("icons/cross", "danger", RejectRequest).AtTopLeft(704, 10);
    }

    void RejectRequest()
    {
        // Copied now because the row may show another line when the answer arrives.
        var (line, game) = (Line, Game);
        game.teamAPIHandler.RefuseToJoin(line.userId, isHeard =>
        {
            if (isHeard) game.OwnTeam.MarkAnswered(line);
            else game.CreateAlertAfterMatch(new(game.teamAPIHandler.WhyNot));
        });
    }

    void AcceptRequest()
    {
        var (line, game) = (Line, Game);
        game.teamAPIHandler.JoinUserToClanByInvite(game.runTimeInfoHandler.currentUserClanId, line.userId, isIn =>
        {
            if (!isIn)
            {
                // The line stays unmarked, so the player can try again.
                game.CreateAlertAfterMatch(new(game.teamAPIHandler.ExplainFailure(new("team_cant_join", Parameter: line.profileName))));
                return;
            }
            game.OwnTeam.MarkAnswered(line);
            // Marking saves only the answer; the member list must be requested anew.
            game.OwnTeam.Load();
        });
    }
}
