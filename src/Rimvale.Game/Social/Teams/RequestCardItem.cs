namespace Rimvale.Game;

/// <summary>
/// A chat line in which a team member asks for a card or ball. Each member sees how many copies they have themselves. All except the writer
/// can give one.
/// </summary>
sealed class RequestCardItem(MainGameHandler game) : BubbleRow(game)
{
    public const float Height = 132;
    const float BubbleWidth = 800;
    const float PictureScale = 0.84f;

    static readonly TextStyle Count = TextStyles.Small with { Fill = Palette.DeepGrape, Weight = FontWeight.SemiBold };

    Label _text = null!;
    Label _count = null!;
    Button _give = null!;
    Area? _picture;
    CardWish? _wish;

    public override void Show(MessagesDataInfo line)
    {
        base.Show(line);
        var wish = CardWish.Read(line.message)!;
        Role.Text = OwnTeam.NameOf(line.memberPosition).In(LocalizationManager.Of(Host));
        // Use the player's own language. The text from the writer's game is only for cards and balls that this game doesn't know.
        _text.Text = GivenCards.NameOf(Game, wish.id, wish.isBall) is { } name
            ? new Wording("chat_wish", Parameter: name).In(LocalizationManager.Of(Host))
            : wish.text;
        if (_wish != wish) Draw(wish);
        _wish = wish;
        ShowCount();
        _count.Style = Count with { Fill = IsOwn ? Palette.Ink : Palette.DeepGrape };
        _give.IsEnabled = !IsOwn && Game.OwnTeam.Find(line.userId) is not null && !Game.OwnTeam.IsAnswered(line);
        Place(BubbleWidth);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        _text = Bubble.Text("", TextStyle).Sized(440, 40).AtTopLeft(Margin, 46);
        _count = Bubble.Text("", Count).Sized(440, 30).AtTopLeft(Margin, 87);
        _text.Align = _count.Align = Align.Start;
        _give = Bubble.ConfirmButton("chat_give", donateCard).Sized(164, 88).AtTopLeft(612, 20);
        Listen(Game.collection.OnChanged, Recount);
        Listen(Game.vdApiHandler.OnGiftsChanged, Recount);

        void Recount()
        {
            if (_wish is null) return;
            var before = _count.Text;
            ShowCount();
            if (_count.Text == before || !IsActiveInHierarchy) return;
            // Enlarge the picture for a moment when the number changes.
            _picture!.Object.StopTweens();
            _picture.Object.Scale = new(1.15f * PictureScale);
            _picture.Object.TweenScale(PictureScale, 0.4f).Ease(Easing.OutBounce).InRealTime();
        }
    }

    void Draw(CardWish wish)
    {
        _picture?.Object.Destroy();
        _picture = Bubble.Part("Wish").AtTopLeft(536, 50);
        (_picture.Object.Rotation, _picture.Object.Scale) = (5, new(PictureScale));
        if (wish.isBall) BallPicture.Build(_picture, wish.id, 110);
        else if (Game.rgVDDataHolder.GetCardItemWithID(wish.id) is { } card) SelectedCard.Build(_picture, card, Game, hasMark: false);
    }

    void ShowCount()
    {
        var (session, wish) = (Game.gameSessionManager, _wish!);
        // Include the gifts that the player has received but not collected yet.
        var given = Game.vdApiHandler.donatedCardsList.Where(gift => gift.id == wish.id && gift.isBall == wish.isBall)
            .Sum(static gift => gift.qty);
        var copies = given + (wish.isBall ? session.GetBallCardCount(wish.id) : session.GetCardCount(wish.id));
        var needed = wish.isBall ? null : Game.rgVDDataHolder.GetCardItemWithID(wish.id)?.GetNextUpgrade(session.GetCardLevel(wish.id));
        _count.Text = (needed is null
            ? new Wording("chat_you_have", Parameter: copies)
            : new("chat_you_have_of", Parameter: new object[] { copies, needed.cardCount }))
            .In(LocalizationManager.Of(Host));
    }

    /// <summary>Gives one copy. The server keeps it until the other player's game collects it.</summary>
    void donateCard()
    {
        var (line, wish, session) = (Line, _wish!, Game.gameSessionManager);
        if ((wish.isBall ? session.GetBallCardCount(wish.id) : session.GetCardCount(wish.id)) <= 0)
        {
            Game.CreateAlert(new(RVConstants.Alert_YouDoNotHaveSufficientCardsToDonate));
            return;
        }
        var (game, team) = (Game, Game.OwnTeam);
        game.teamAPIHandler.donateCard(line.userId, wish.id, isGiven =>
        {
            if (!isGiven)
            {
                game.CreateAlertAfterMatch(new(game.teamAPIHandler.WhyNot));
                return;
            }
            if (wish.isBall) game.collection.AddBall(new(wish.id, -1));
            else game.collection.ChangeCard(wish.id, levels: 0, copies: -1);
            team.MarkAnswered(line);
        });
    }
}
