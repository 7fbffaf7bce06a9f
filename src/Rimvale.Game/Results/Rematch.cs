using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// Another match against the same opponent: they ask each other on the results screen, and when both want it, the next match opens. After any other
/// answer nobody can be asked again.
/// </summary>
/// <param name="game">The game.</param>
/// <param name="end">The match that is over.</param>
/// <param name="session">The session with the opponent.</param>
/// <param name="results">The screen.</param>
public sealed class Rematch(MainGameHandler game, MatchEnd end, PlayerVsPlayer session, RVGameOver results) : Component
{
    /// <summary>Real seconds for the other game to tell its cards.</summary>
    const float Patience = 15;

    bool _isAsking;
    bool _isAsked;
    bool _isOver;

    /// <summary>Whether the next match is about to open.</summary>
    public bool IsAgreed { get; private set; }

    bool IsAffordable => game.gameSessionManager.HudInfo.coins >= end.Court.Cost[0].Coins;

    /// <summary>Asks the opponent.</summary>
    public void Ask()
    {
        if (_isOver || IsAgreed) return;
        if (!IsAffordable) Tell("Alert_Dont_Have_Enough_Coins", [RVConstants.Try_Again, RVConstants.Ok]);
        else if (!session.checkForRematch()) Tell("Alert_Opponent_left_Cannot_rematch", [RVConstants.Try_Again, RVConstants.Ok]);
        else
        {
            _isAsking = true;
            Show(answer => Make(
                end, new("Alert_Waiting_for_opponent_response", Parameter: end.Opponent.Name), [RVConstants.Cancel, RVConstants.Try_Again], Mood.Calm, answer), _ =>
            {
                if (_isAsking) End();
            });
        }
    }

    protected override void OnCreated()
    {
        Listen(session.OnRematchNews, Hear);
        if (session.IsOver) End();
        // Their results were there sooner.
        else if (session.IsAskedForRematch) Hear(RematchNews.Asked);
    }

    void Hear(RematchNews news)
    {
        if (_isOver || IsAgreed) return;
        switch (news)
        {
            // Both want it at the same time.
            case RematchNews.Asked when _isAsking: session.AnswerRematch(isWelcome: true); Begin(); break;
            case RematchNews.Asked when IsAffordable: Question(); break;
            case RematchNews.Asked:
                session.AnswerRematch(isWelcome: false);
                Stop();
                game.CreateAlert(Make(end, "Alert_Dont_Have_Enough_Coins", [RVConstants.Ok], mood: null));
                break;
            case RematchNews.Agreed when _isAsking: Begin(); break;
            case RematchNews.Refused: Close(new("Alert_Opponent_rejected_request", Parameter: end.Opponent.Name), Mood.Calm); break;
            case RematchNews.Left when _isAsking || _isAsked: Close("Alert_Opponent_left_Cannot_rematch", mood: null); break;
            case RematchNews.Left: End(); break;
        }
    }

    void Question()
    {
        _isAsked = true;
        Show(answer => MakeQuestion(end, answer), answer =>
        {
            if (!_isAsked) return;
            if (answer == RVConstants.Yes) results.DecideAboutBox(() => Answer(true), () => Answer(false));
            else Answer(false);
        });

        void Answer(bool isWelcome)
        {
            // They may have left meanwhile.
            if (!_isAsked) return;
            _isAsked = false;
            session.AnswerRematch(isWelcome);
            if (isWelcome) Begin();
            else Stop();
        }
    }

    /// <summary>Lets the opponent's face look over an alert until it is answered.</summary>
    void Show(Func<Action<string>, AlertContainer> make, Action<string> answered)
    {
        var face = results.OpponentFace;
        face.IsOn = false;
        game.CreateAlert(make(answer =>
        {
            face.IfAlive()?.IsOn = true;
            if (!IsDestroyed) answered(answer);
        }));
    }

    /// <summary>Says why there will be no other match.</summary>
    void Tell(Wording why, AlertButton[] buttons)
    {
        End();
        game.CreateAlert(Make(end, why, buttons, mood: null));
    }

    /// <summary>Takes away the alert that waits for an answer, and says what became of it.</summary>
    void Close(Wording what, Mood? mood)
    {
        End();
        game.ClearPopups();
        game.CreateAlert(Make(end, what, [], mood));
    }

    void End()
    {
        Stop();
        session.handleExitAfterMatch();
    }

    /// <summary>Nobody is asked any more.</summary>
    void Stop()
    {
        (_isOver, _isAsking, _isAsked) = (true, false, false);
        results.SendOpponentAway();
    }

    void Begin()
    {
        IsAgreed = true;
        _isAsking = _isAsked = false;
        game.ClearPopups();
        Run(Steps());

        IEnumerator<Wait> Steps()
        {
            using var touches = game.Holds.Touches.Take();
            using var back = game.Holds.lockBackBtnAction.Take();
            var (last, preparation) = (game.gameStartParameters!, new MatchPreparation(game));
            var amongFriends = last.gameType != RGGameType.FriendVsFriend ? null
                : new GameStartParameters(game.gameSessionManager).InitForFriendVsFriend(last.FvFRoomName);
            // It takes the fee, also after a free match.
            var order = preparation.PrepareDuel(end.Court, amongFriends).Order;
            (order.enemyPlayerName, order.enemyTrophies, order.EnemyPicture, order.enemyPlayerColor) =
                (last.enemyPlayerName, end.Opponent.Trophies, last.EnemyPicture, last.enemyPlayerColor);
            preparation.Validate();
            session.LocalPlayerSelectedCards();
            yield return Wait.For(Run(session.WaitForCards(Patience)));
            if (!session.AreCardsKnown) yield break;
            game.match!.matchId = session.MatchName;
            game.LoadScene(RVConstants.SCENE.GAMEPLAY);
        }
    }

    // How it looks: the opponent's face looks over the alert, and both balls lie on its edge.

    public static AlertContainer MakeQuestion(MatchEnd end, Action<string> answered) => Make(
        end, new("Alert_Rematch_Confirmation", Parameter: new object[] { end.Opponent.Name, end.Court.Cost[0].Coins.ToString("N0", CultureInfo.CurrentCulture) }),
        [RVConstants.No, RVConstants.Yes], Mood.Cheer, answered);

    static AlertContainer Make(MatchEnd end, Wording words, AlertButton[] buttons, Mood? mood, Action<string>? answered = null) =>
        new(words, buttons, answered) { Scenery = (on, panel) => Build(on, panel, end, mood) };

    static void Build(IPlace on, Area panel, MatchEnd end, Mood? mood)
    {
        const float Lower = 100;
        const float Face = 340;
        const float Ball = 80;
        const float Edge = 270;
        panel.At(0, -Lower);
        var top = panel.Height / 2 - Lower;
        AddBall(end.Player.Ball, Edge, delay: mood is null ? 0 : 0.3f);
        if (mood is null) return;
        AddBall(end.Opponent.Ball, -Edge, delay: 0.3f);

        var face = on.Part("Face", Face, Face);
        face.Object.Order = 0;
        var picture = new Faces(on.Object.Host, end.Opponent.Picture)[mood.Value];
        face.Picture("results/face-opponent").Object.Scale = new(Face / 128);
        face.Portrait(picture, 0.88f * Face, hasFrame: false);
        // It comes from its plate on the results.
        (face.Object.Position, face.Object.Scale) = (new(-848, 364), new(0.3f));
        face.Object.TweenPosition(new(0, top + 136), 0.3f).Ease(Easing.OutBack).InRealTime();
        face.Object.TweenScale(1, 0.3f).Ease(Easing.OutBack).InRealTime();

        void AddBall(string ball, float x, float delay)
        {
            var it = on.Part("Ball", Ball, Ball);
            BallPicture.Draw(it, ball, Ball);
            var place = new Vector2(x, top + Ball / 2 - 4);
            it.Object.Position = place with { X = 4 * x };
            it.Object.TweenPosition(place, 0.5f).Ease(Easing.OutCubic).Delay(delay).InRealTime();
            it.Object.TweenRotation(-MathF.Sign(x) * -360, 0.5f).Ease(Easing.OutCubic).Delay(delay).InRealTime();
        }
    }
}
