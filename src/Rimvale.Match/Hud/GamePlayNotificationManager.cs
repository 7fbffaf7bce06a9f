namespace Rimvale.Match;

/// <summary>
/// The speech bubble beside the opponent's name. While an opponent's card restricts how the player can throw, the bubble shows this rule,
/// or the newest one if there are several. Otherwise, it announces new attacks one after the other. In a match without an opponent, a plain
/// sign shows the rules.
/// </summary>
public sealed class GamePlayNotificationManager : Component
{
    const float Unit = DesignSheet.UnitsPerPoint;

    // Match seconds.
    const float Appear = 0.3f;
    const float Whole = 2.4f;
    const float Vanish = 0.2f;

    // Points of the design sheet.
    const float Left = 290;
    const float Top = 20;
    const float Tail = 40;
    const float Margin = 36;
    const float MinWidth = 200;
    const float BubbleHeight = 110;
    const float SignHeight = 84;

    /// <summary>The maximum width, which reaches up to the scores.</summary>
    const float MaxWidth = 424;

    static readonly TextStyle Title = TextStyles.Heading with { Size = 44 };
    static readonly TextStyle Advice = TextStyles.TextOnDark with { Size = 24 };

    readonly Queue<Card> _attacks = new();
    GameManager _gameManager = null!;
    SceneObject _bubble = null!;
    float _tail = Tail;
    float _height = BubbleHeight;
    Sprite _paper = null!;
    Picture _shout = null!;
    Picture _rule = null!;
    Label _title = null!;
    Label _advice = null!;
    Card? _shown;

    /// <summary>When the next attack can be announced, in game seconds.</summary>
    double _freeAt;

    public void Init(GameManager gameManager)
    {
        _gameManager = gameManager;
        Listen(gameManager.gameEventManager.OnCardActivated, CardActivated);
    }

    /// <summary>Shows only the rules, on a sign instead of a bubble, because there is no opponent who could say them.</summary>
    /// <param name="middle">The middle of the sign, on the design sheet.</param>
    public void UseSign(Vector2 middle)
    {
        (_tail, _height) = (0, SignHeight);
        _bubble.Position = DesignSheet.At(middle.X, middle.Y);
        _rule = Host.Art["kit/chip"];
        _paper.Pivot = new(0.5f, 0.5f);
    }

    protected override void OnCreated()
    {
        _bubble = Object.Add("Bubble");
        _bubble.Position = DesignSheet.At(Left, Top + 53);
        _bubble.Depth = -3;
        (_shout, _rule) = (Host.Art["match/attack-shout"], Host.Art["match/rule-shout"]);
        _paper = _bubble.Add("Paper").Add(new Sprite { Picture = _shout, Pivot = new(0, 57 / BubbleHeight) });
        _title = _bubble.Add("Title").Add(new Label { Style = Title, SmallestSize = 22 });
        _advice = _bubble.Add("Advice").Add(new Label { Style = Advice, SmallestSize = 16 });
        _bubble.IsOn = false;
    }

    protected override void OnFrame()
    {
        // Show a rule at once, even during another announcement: its card lasts only a few seconds.
        var next = FindRuling();
        if (next is null)
        {
            if (Clock.Now < _freeAt) return;
            if (_shown is not null)
            {
                Hide();
                (_shown, _freeAt) = (null, Clock.Now + FromMatchSeconds(Vanish));
                return;
            }
            // Skip attacks that have ended while they waited for their turn.
            while (_attacks.TryDequeue(out next) && next.markedToDeactivate) { }
        }
        if (next == _shown) return;
        _shown = next;
        Announce(next!);
    }

    void CardActivated(Card card)
    {
        if (card is { isEnemyCard: true, cardFx.Prompt: null } && card.IsAttackCard() && !_gameManager.isSinglePlayerGame)
            _attacks.Enqueue(card);
    }

    /// <summary>Returns the opponent's newest card that restricts how the player can throw, or null.</summary>
    Card? FindRuling()
    {
        var cards = _gameManager.gsm.EnemyPlayerState.activeCards;
        for (var i = cards.Count - 1; i >= 0; i--)
            if (cards[i] is { suppresed: false, markedToDeactivate: false, cardFx.Prompt: not null })
                return cards[i];
        return null;
    }

    void Announce(Card card)
    {
        var texts = LocalizationManager.Of(Host);
        var advice = card.IsBreakable ? texts.GetText("match_break") : "";
        if (card.cardFx!.Prompt is { } rule)
        {
            Say(_rule, texts.GetText(rule), advice);
            _freeAt = 0;
            return;
        }
        Say(_shout, texts.GetTextWithOneParameter("match_attack", card.localizedCardName), advice);
        _freeAt = Clock.Now + FromMatchSeconds(Whole - Vanish);
    }

    void Say(Picture paper, string title, string advice)
    {
        _bubble.StopTweens();
        _bubble.IsOn = true;
        _paper.Picture = paper;
        (_title.Text, _advice.Text) = (title, advice);
        (_title.Box, _advice.Box) = (Vector2.Zero, Vector2.Zero);
        // The bubble is as wide as its text, but must not reach the scores.
        var room = MaxWidth - _tail - 2 * Margin;
        var words = Math.Clamp(Math.Max(_title.Measure().X, _advice.Measure().X) / Unit, MinWidth - _tail - 2 * Margin, room);
        (_title.Box, _advice.Box) = (new(words * Unit, 0), new(words * Unit, 0));
        var width = words + _tail + 2 * Margin;
        _paper.Size = new Vector2(width, _height) * Unit;
        var middle = _tail > 0 ? (width + _tail) / 2 : 0;
        _title.Object.Position = new Vector2(middle, advice is "" ? 4 : 12) * Unit;
        _advice.Object.Position = new Vector2(middle, -27) * Unit;
        _bubble.Scale = new(0, 0.6f);
        // Only the text overshoots its final size. If the bubble did too, it would cover the score.
        _bubble.TweenScale(Vector2.One, FromMatchSeconds(Appear)).Ease(Easing.OutCubic);
        _title.Object.StopTweens();
        _title.Object.Scale = new(0.5f);
        _title.Object.TweenScale(1, FromMatchSeconds(Appear)).Ease(Easing.OutBack).Delay(FromMatchSeconds(Appear / 3));
    }

    void Hide()
    {
        _bubble.StopTweens();
        _bubble.TweenScale(new Vector2(0, 0.6f), FromMatchSeconds(Vanish)).Ease(Easing.InQuad).Then(() => _bubble.IsOn = false);
    }
}
