/*
 * Lists the news in a scroll view, one NewsItemInfo for each piece whose type isn't NONE, and
 * marks pieces as read by how long they stay in view. OnCreated calls Build, which creates Sheet
 * and has AddFigure set the goat, so both the list and Bite must come after it. Each item lays
 * itself out, a text at once and a picture again after its download. Its OnFrame then adds up the
 * time in view and tells the news manager, which saves it and signals the change.
 */
namespace Rimvale.Game;

/// <summary>The panel with all news, newest first. Beside it, a goat reads the newspaper and eats it as well.</summary>
public sealed class RVNewsPanel() : ReadingPanel(1280, 776)
{
    const float ListWidth = 706;
    const float ListX = 241;

    static readonly TextStyle Title = TextStyles.Text with { Size = 36, Weight = FontWeight.Bold };
    static readonly TextStyle Text = TextStyles.Text with { Size = 28, Weight = FontWeight.SemiBold };

    SceneObject _goat = null!;

    public override string panelName => "RVNewsPanel";

    RVNewsManager News => game.Managers!.newsManager;

    protected override void Init()
    {
        // Logs the unread count before the items in this panel lower it. An empty list logs
        // nothing.
        if (News.News.Count > 0) game.RVAnalytics.LogEvent(RVAnalytics.Event.PelloraNewsOpen, ("unread_count", News.Unread));
    }

    protected override void OnCreated()
    {
        Build("news");
        if (News.News.Count == 0)
        {
            Sheet.Paragraph("news_none", 600, 120, Title).At(ListX, 0);
        }
        else
        {
            // The view is 40 wider than the pieces and sits 20 further right, so its left edge
            // stays at 241 - 353 = -112 and the extra room is at the right.
            var scroll = Sheet.Scroll(ListWidth + 40, 720).At(ListX + 20, 0);
            var column = scroll.Column(20);
            // The height of 100 is provisional, since each item sets its own size once it knows
            // its content.
            foreach (var news in News.News)
                if (news.alertType != NewsType.NONE)
                    column.Part(news.id, ListWidth, 100).Object.Add(new NewsItemInfo(game, news, ListWidth, scroll));
        }
        Bite();
    }

    protected override void AddFigure()
    {
        // One parent for all parts, so that the punch in Bite moves the goat, its paper and its
        // hooves together.
        _goat = Sheet.Part("Goat").Object;
        Put(_goat, "tutorial/coach", -412, -242, 1.02f, 0);
        Put(_goat, "news/paper", -422, -266, 1.02f, 2);
        Put(_goat, "tutorial/coach-hoof", -594, -142, 1, 12);
        Put(_goat, "tutorial/coach-hoof", -242, -152, 1, -12);

        static void Put(SceneObject on, string picture, float x, float y, float scale, float turn)
        {
            var it = on.Get<Area>().Picture(picture).Object;
            (it.Position, it.Scale, it.Rotation) = (new(x, y), new(scale), turn);
        }
    }

    /// <summary>Lets the goat take a bite of the newspaper, so that crumbs fly.</summary>
    void Bite()
    {
        _goat.PunchPosition(new(0, -14), 0.5f, swings: 2).Delay(0.35f).InRealTime();
        for (var i = 0; i < 5; i++)
        {
            var crumb = Sheet.Part("Crumb", 16, 14);
            crumb.Object.Add(new Box { Color = Palette.Paper });
            crumb.Object.Position = new(-270, 150);
            crumb.Object.Scale = Vector2.Zero;
            // Spreads the crumbs 34 apart at three heights: they land at (-290, 110), (-256, 170),
            // (-222, 230), (-188, 110) and (-154, 170).
            var to = new Vector2(-290 + 34 * i, 110 + 60 * (i % 3));
            crumb.Object.TweenScale(1, 0.05f).Delay(0.45f).InRealTime();
            crumb.Object.TweenRotation(160 * (i - 2), 0.6f).Delay(0.45f).InRealTime();
            // The flight ends at 0.95 seconds and the shrinking at 1.2, after the turn has ended
            // at 1.05, so no tween is left running on a destroyed crumb.
            crumb.Object.TweenPosition(to, 0.5f).Ease(Easing.OutCubic).Delay(0.45f).InRealTime()
                .Then(() => crumb.Object.TweenScale(0, 0.25f).InRealTime().Then(crumb.Object.Destroy));
        }
    }

    /// <summary>A piece of news: a text, or a picture from the server.</summary>
    /// <param name="scroll">The scroll view that contains the piece.</param>
    sealed class NewsItemInfo(MainGameHandler game, NewsInfo news, float width, ScrollView scroll) : Component, IUIParent
    {
        const float Border = 16;
        const float Top = 56;

        /// <summary>How long a piece of news must be in view to count as read, in real seconds.</summary>
        const float ShortestLook = 0.8f;

        Label _body = null!;
        Area _frame = null!;
        /// <summary>
        /// The seconds in view so far. Scrolling away pauses the sum without resetting it, so looks
        /// of 0.5 and 0.3 seconds together are enough.
        /// </summary>
        float _seen;

        RVNewsManager News => game.Managers!.newsManager;

        /// <summary>
        /// Tests the piece's position, not its edges: in a view 720 high it must be less than 360
        /// from the view's middle. A piece that only peeks in doesn't count.
        /// </summary>
        bool IsInSight => MathF.Abs(scroll.Object.ToLocal(Object.WorldPosition).Y) < scroll.Object.Get<Area>().Size.Y / 2;

        protected override void OnCreated()
        {
            this.Picture("kit/list-row").Filling();
            var date = this.Text(RVNewsManager.DateOf(news), Small).Sized(width - 40, 34).AtTopLeft(24, 14);
            date.Align = Align.Start;
            if (news.alertType == NewsType.IMAGE)
            {
                // Until the picture has loaded, reserve the size that most pictures have.
                _frame = this.Part("Picture", width - 2 * Border, 380).AtTop(Top);
                _frame.Object.Add(new Box { Color = Color.FromHex("#E6D8C2") });
                Object.Get<Area>().SetSize(new(width, Top + 380 + Border + 6));
                Run(GetSpriteFromURL());
                return;
            }
            var title = this.Text(News.InsertPlayerName(news.offerTitle), Title).Sized(width - 48, 48).AtTopLeft(24, 54);
            title.Align = Align.Start;
            // The description can contain links, so the player's name is escaped here, unlike in
            // the title. The height of 0 is replaced once the text has been measured at this
            // width.
            _body = this.Paragraph(Wording.Plain(News.InsertPlayerName(news.description, isRich: true)), width - 48, 0, Text);
            _body.Object.Add(new HyperlinksTouch(link =>
            {
                game.OpenLink(link);
                game.metaAnalyticsManager.TriggerMessageEngage("news", news.id, link);
            }));
            var height = _body.Measure().Y;
            _body.Sized(width - 48, height + 8).AtTopLeft(24, 106);
            (_body.Align, _body.VerticalAlign) = (Align.Start, Align.Start);
            // The body starts at 106 and is height + 8 tall, which leaves 26 below it. A text 200
            // high makes a piece of 340.
            Object.Get<Area>().SetSize(new(width, height + 140));
        }

        protected override void OnFrame()
        {
            // Once the time is reached, nothing more is counted, so this item calls MarkRead only
            // once.
            if (_seen >= ShortestLook || !IsInSight) return;
            _seen += Clock.RealDelta;
            if (_seen >= ShortestLook) News.MarkRead(news);
        }

        IEnumerator<Wait> GetSpriteFromURL()
        {
            WebRequestInfo reply = null!;
            yield return Wait.For(game.Run(game.webRequestHandler.Request(WEB_REQUEST_TYPE.GET, news.ipadImage,
                "downloadNewsPicture", answer => reply = answer)));
            // Without a usable picture, the coloured box stays at its reserved size.
            if (!reply.isSuccess) yield break;
            var picture = Host.Art.FromBytes(reply.callBackData, news.id);
            if (picture.IsMissing) yield break;
            // Keeps the picture's proportions at the inner width of 706 - 32 = 674: one of 1348 by
            // 760 becomes 380 high. Piece and frame are then resized to match.
            var height = (width - 2 * Border) * picture.Size.Y / picture.Size.X;
            Object.Get<Area>().SetSize(new(width, Top + height + Border + 6));
            _frame.Sized(width - 2 * Border, height).AtTop(Top);
            var shown = _frame.Picture(picture).Filling();
            shown.Alpha = 0;
            shown.TweenAlpha(1, 0.2f).InRealTime();
        }
    }
}
