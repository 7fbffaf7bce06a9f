using System.Globalization;

namespace Rimvale.Game;

/// <summary>The poster of a way to play. One for challenges tells how long they last, and what the player has for them.</summary>
public sealed class GameSelectionModeItem(
    MainGameHandler game, GAME_MODE mode, List<ActiveChallengeData> challenges, Action<GameSelectionModeItem> onClickItemCallBack) : Component
{
    const float RiseSeconds = 0.3f;

    static readonly Color Aside = Color.FromHex("#B3A8D6");

    readonly List<(Area Area, Vector2 Aside, Vector2 Middle, float Scale)> _things = [];
    ScrollItem _place = null!;
    Area _plate = null!;
    Sprite _bright = null!;
    Label _name = null!;
    Tint _light = null!;
    Label? _clock;
    Area? _tag;
    Area? _spend;

    public GAME_MODE Mode => mode;

    public List<ActiveChallengeData> challengeItemInfoList => challenges;

    /// <summary>What the clock counts down to.</summary>
    public QUEST_TIME TimerType { get; private set; } = QUEST_TIME.NONE;

    /// <summary>What the paper below says.</summary>
    public Wording About => mode switch
    {
        GAME_MODE.ONE_VS_ONE => "play_1v1_about",
        GAME_MODE.PLAY_VS_FRIENDS => "vs_friends_about",
        _ => Wording.Plain(challenges[0].mainConfigInfo.challengeName),
    };

    public void TimerUpdate((QUEST_TIME Type, long Seconds) left)
    {
        TimerType = left.Type;
        _clock!.Text = left.Seconds < 0 ? "" : TimerManager.DisplayTimer(left.Seconds);
        _clock.Object.Parent!.IsOn = _clock.Text != "";
        var tickets = challenges[0].sessionInfo.free_tickets;
        _tag!.Object.IsOn = left.Type == QUEST_TIME.END_TIME && tickets > 0;
        _spend!.Object.IsOn = left.Type == QUEST_TIME.GRACE_TIME;
        _tag.Object.FindBelow<TextLocalizer>()!.Wording =
            new(tickets == 1 ? "free_ticket" : "free_tickets", Parameter: tickets.ToString(CultureInfo.CurrentCulture));
    }

    /// <summary>Comes up from below.</summary>
    public void Rise(float delay)
    {
        _place.Face.Object.Position = new(0, -700);
        _place.Face.Object.TweenPosition(Vector2.Zero, RiseSeconds).Ease(Easing.OutBack).Delay(delay).InRealTime();
    }

    protected override void OnCreated()
    {
        _place = Object.Get<ScrollItem>();
        var face = _place.Face;
        var poster = face.Part("Poster", 560, 560).At(0, 104);
        _light = poster.Object.Add(new Tint());
        poster.Picture(game.commonCardResourceManager.GetGameTypeIcon(mode)).Object.Position = Vector2.Zero;
        var button = poster.Pressable(() => onClickItemCallBack(this));
        _things.Add((poster, new(0, 104), new(0, 104), 0.95f));

        _plate = face.Part("Plate", 416, 96);
        _plate.Picture("kit/shadow").Filling(0, 10, 0, -10);
        _plate.Picture("kit/tile-night").Filling();
        _bright = _plate.Picture("kit/tile-dusk").Filling();
        _name = _plate.Words(
            mode switch { GAME_MODE.ONE_VS_ONE => "play_1v1", GAME_MODE.PLAY_VS_FRIENDS => "vs_friends", _ => "challenge" },
            TextStyles.Heading).Filling(20, 8, 20, 16);
        if (mode == GAME_MODE.CHALLENGE) AddChallenge(face);
        _place.Moved += Show;
        Show();
    }

    void AddChallenge(Area face)
    {
        var clock = face.Part("Clock", 232, 64);
        clock.Picture("kit/chip").Filling();
        clock.Picture("icons/clock", 72, 72).AtLeft(-14);
        _clock = clock.Text("", TextStyles.Button with { Size = 32, UpperCase = false }).Filling(64, 0, 20, 0);
        _things.Add((clock, new(8, -184), new(330, -150), 1));
        _tag = AddTag(face, "Tickets", "leaf", "icons/ticket", "free_tickets");
        _spend = AddTag(face, "Points", "gold", "icons/star", "spend_points");
    }

    Area AddTag(Area face, string name, string color, string icon, string words)
    {
        var tag = face.Part(name, 232, 72);
        tag.Picture("kit/shadow").Filling(0, 10, 0, -10);
        tag.Picture($"kit/tile-{color}").Filling();
        var sign = tag.Picture(icon, 80, 80).AtLeft(-8, 6);
        sign.Object.Rotation = 8;
        tag.Words(words, TextStyles.Button with { Size = 32 }).Filling(72, 4, 14, 12);
        tag.Object.Rotation = -8;
        _things.Add((tag, new(196, 290), new(250, 340), 1));
        return tag;
    }

    /// <summary>Aside, posters are smaller and stand in the evening's light.</summary>
    void Show()
    {
        var nearness = _place.Nearness;
        var share = 0.75f + 0.25f * nearness;
        foreach (var (area, aside, middle, scale) in _things)
        {
            area.Object.Position = Vector2.Lerp(aside, middle, nearness);
            area.Object.Scale = new(scale == 1 ? 1 : scale * share);
        }
        _light.Color = Color.Mix(Aside, Color.White, nearness);
        _plate.SetSize(Vector2.Lerp(new(344, 80), new(416, 96), nearness));
        _plate.Object.Position = new(0, float.Lerp(-92, -156, nearness));
        _bright.Alpha = nearness;
        _name.Object.Scale = new(float.Lerp(0.78f, 1, nearness));
    }
}
