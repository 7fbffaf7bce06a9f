using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The card of a quest, with its goal, progress and reward. When the reward can be claimed, the card is gold. The cards of unfinished
/// quests have a pin, with which the player chooses the quest that the main menu shows.
/// </summary>
/// <param name="isMain">Whether this is the first quest whose reward can be claimed. Its button is the most prominent one.</param>
public sealed class QuestItem(MainGameHandler game, UserQuests quest, QuestItem.Shape shape, bool isMain) : Component, IUIParent
{
    /// <summary>
    /// The shape of a card: for a daily quest, for the quest to finish all daily ones, or a wide one for all other quests.
    /// </summary>
    public enum Shape { Daily, Prize, Wide }

    /// <summary>The opacity of the layer that covers the card of a claimed quest.</summary>
    const float Veil = 0.56f;
    const float FillSeconds = 0.5f;

    static readonly Color Sand = Color.FromHex("#F5EAD8");
    static readonly Color Dusk = Color.FromHex("#5A3C9C");

    static readonly TextStyle NameStyle = TextStyles.Text with { Size = 26, Weight = FontWeight.SemiBold };
    static readonly TextStyle CountStyle = TextStyles.Button with { Size = 26, OutlineWidth = 5.5f, ShadowDrop = 0 };

    Area _content = null!;

    public static Vector2 SizeOf(Shape shape) => shape switch
    {
        Shape.Daily => new(200, 376),
        Shape.Prize => new(256, 392),
        _ => new(432, 184),
    };

    /// <summary>The button that claims the reward, or null if there is nothing to claim.</summary>
    public Button? ClaimButton { get; private set; }

    /// <summary>The red pin, if this is the quest that the main menu shows.</summary>
    public SceneObject? Pin { get; private set; }

    bool IsDark => shape == Shape.Prize && !quest.IsReadyToClaim;

    public static Wording NameOf(UserQuests quest) => NameOf(quest.Details, quest.goal);

    public static Wording NameOf(QuestMainDetails quest, long goal) =>
        Wording.Plain(quest.questName.Replace("{0}", goal.ToString("N0", CultureInfo.CurrentCulture), StringComparison.Ordinal));

    /// <summary>Returns a text with a quest's progress, such as "3/10".</summary>
    public static string CountOf(UserQuests quest) => string.Create(CultureInfo.CurrentCulture, $"{quest.progress:N0}/{quest.goal:N0}");

    /// <summary>Animates the card as if it were turned over to its front.</summary>
    public void TurnOver(float delay)
    {
        Object.Scale = new(0, 1);
        Object.TweenScale(1, 0.22f).Ease(Easing.OutBack).Delay(delay).InRealTime();
    }

    /// <summary>Lets the red pin fly to this card from another one.</summary>
    /// <param name="from">Where the pin was before, in world coordinates.</param>
    public void BringPin(Vector2 from)
    {
        var place = Pin!.Position;
        Pin.WorldPosition = from;
        Pin.TweenPosition(place, 0.25f).Ease(Easing.InOutQuad).InRealTime();
        // Draw this card last, so that the pin flies above the other cards.
        Object.Order = Object.Parent!.Children.Count;
    }

    protected override void OnCreated()
    {
        AddFace();
        _content = this.Part("Content").Filling();
        var isWide = shape == Shape.Wide;
        // The daily quests have one common clock above them.
        var hasClock = isWide && quest is { end_time: > 0, IsFinished: false };
        QuestRewardItem.Build(_content, game, quest.reward_id, shape == Shape.Prize ? 185 : isWide ? 134 : 150)
            .At(isWide ? -128 : 0, isWide ? 8 : shape == Shape.Prize ? 74 : 88);
        var name = _content.Paragraph(NameOf(quest), isWide ? 212 : shape == Shape.Prize ? 220 : 184, isWide ? 72 : 100,
            IsDark ? NameStyle with { Fill = Palette.Paper } : NameStyle)
            .At(isWide ? 66 : 0, isWide ? hasClock ? 48 : 38 : shape != Shape.Prize ? -44 : quest.IsReadyToClaim ? -52 : -66);
        if (isWide) name.Align = Align.Start;

        if (quest.claim_status)
            this.Part("Veil").Filling(8, 14, 8, 18).Object.Add(new Box { Color = (shape == Shape.Prize ? Dusk : Sand).WithAlpha(Veil) });

        if (hasClock) AddClock();
        var (x, y) = isWide ? (76, hasClock ? -14 : -40) : (0, shape == Shape.Prize ? -138 : -136);
        if (quest.claim_status) this.Picture("kit/done").At(isWide ? 184 : x, y);
        else if (quest.IsFinished) AddClaim(x, y);
        else AddBar(x, y);
        if (!quest.IsFinished) AddPin();
    }

    void AddFace()
    {
        if (quest.IsReadyToClaim)
        {
            var face = this.Part("Face").Filling(shape == Shape.Daily ? -4 : 0, shape == Shape.Daily ? -8 : 0,
                shape == Shape.Daily ? -4 : 0, shape == Shape.Daily ? -8 : 0);
            face.Picture("kit/shadow").Filling(0, 8, 0, -8);
            face.Picture("kit/tile-gold").Filling();
            Rays.Build(face, 80, 0.9f, 0.7f);
        }
        else if (shape == Shape.Prize)
        {
            this.Picture("kit/tile-dusk").Filling();
            Rays.Build(this, 72, 1, 0.35f);
        }
        else
        {
            this.Picture("kit/list-row").Filling();
        }
    }

    void AddClock()
    {
        var time = TimeLeft.Build(_content, game, quest.end_time, "", NameStyle with { Size = 24 });
        (time.Object.Get<Area>().Pivot, time.Object.Position) = (new(0, 0.5f), new(-40, -56));
    }

    void AddBar(float x, float y)
    {
        var bar = _content.Bar(shape switch { Shape.Daily => 168, Shape.Prize => 208, _ => 232 }, shape == Shape.Prize ? "gold" : "sky")
            .At(x, y);
        bar.Text(CountOf(quest), CountStyle).Filling(8, -2, 8, 0);
        if (quest.progress > 0) bar.TweenValue(quest.CompletedFraction, FillSeconds).Delay(0.2f).InRealTime();
    }

    void AddClaim(float x, float y)
    {
        ClaimButton = isMain ? this.MainButton("claim", Claim) : this.ConfirmButton("claim", Claim);
        ClaimButton.IsMain = isMain;
        ClaimButton.Sized(shape switch { Shape.Daily => 176, Shape.Prize => 216, _ => 224 }, shape == Shape.Wide ? 72 : 80).At(x, y);
        ClaimButton.Face!.FindBelow<Label>()!.Filling(10, 10, 10, 18);
    }

    void AddPin()
    {
        var isTracked = game.quests.Tracked == quest;
        var place = this.Part("Pin", 64, 64);
        (place.Object.Position, place.Object.Order) = (SizeOf(shape) / 2 - new Vector2(26, 34), 5);
        var pin = place.Picture(isTracked ? "quests/pin" : "quests/pin-off");
        (pin.Object.Position, pin.Object.Scale) = (new(0, -8), new(isTracked ? 0.8f : 0.5f));
        // The red pin is on a button, too, so that the keyboard focus stays there after the press that has made it red.
        var button = place.MakeButton(() => game.quests.Track(quest));
        if (isTracked) (Pin, button.Sound) = (pin.Object, null);
    }

    void Claim() => game.quests.Claim(quest, static _ => { });
}
