namespace Rimvale.Match;

/// <summary>The large announcements of a match: a tie, and who has won. All times are match seconds.</summary>
public sealed class AnimationManager : Component
{
    /// <summary>How long the winner's banner is shown before a tap can close it.</summary>
    const float ShortestLook = 1.2f;

    /// <summary>How long the winner's banner is shown if <see cref="Continue"/> is set and the player doesn't tap.</summary>
    const float BannerSeconds = 2;

    const float RoomOnBanner = 640;

    /// <summary>The match seconds from the winner's banner to the music. A jingle plays in between.</summary>
    const float MusicStart = 3;

    static readonly TextStyle Announcement = TextStyles.Heading with { Size = 130, OutlineWidth = 12, ShadowDrop = 8 };

    Label _tieBreakerText = null!;

    /// <summary>The action with which <see cref="GoOn"/> continues. If it is null, another match starts.</summary>
    public Action? Continue { get; set; }

    /// <summary>Whether the match has continued with its results, or with what else follows it.</summary>
    public bool HasContinued { get; private set; }

    public void PlayTieBreakerStartAnimation(Action? endCallback)
    {
        _tieBreakerText.Object.IsOn = true;
        _tieBreakerText.Alpha = 1;
        _tieBreakerText.Object.Scale = Vector2.Zero;
        _tieBreakerText.Object.Sequence()
            .Add(_tieBreakerText.Object.TweenScale(1, FromMatchSeconds(0.75f)).Ease(Easing.OutBack))
            .Pause(FromMatchSeconds(0.5f))
            .Add(_tieBreakerText.TweenAlpha(0, FromMatchSeconds(0.5f)))
            .Then(() =>
            {
                _tieBreakerText.Object.IsOn = false;
                endCallback?.Invoke();
            });
    }

    public void PlayYouWinAnimation()
    {
        ShowBanner("match/banner-win", LocalizationManager.Of(Host).GetText("match_won"), shade: 0.2f,
            SoundMusicId.SOUND_ID_SFX_RIMVALE_MUSIC_WIN);
        Host.Find<Crowd>()?.EndMatch(hasPlayerWon: true);
        // Two confetti cannons below the lower corners.
        var height = 1100 + Host.View.Margin.Y;
        Fire(DesignSheet.At(120, height), (62, 82));
        Fire(DesignSheet.At(1800, height), (98, 118));
    }

    /// <param name="winner">The winner's name, or empty if there was no opponent.</param>
    public void PlayYouLoseAnimation(string winner)
    {
        var texts = LocalizationManager.Of(Host);
        var text = winner is "" ? texts.GetText("match_lost") : texts.GetTextWithOneParameter("match_lost_to", winner);
        ShowBanner("match/banner-loss", text, shade: 0.45f, SoundMusicId.SOUND_ID_SFX_RIMVALE_MUSIC_LOOSE);
        Host.Find<Crowd>()?.EndMatch(hasPlayerWon: false);
    }

    protected override void OnCreated()
    {
        Object.Add(new SortingGroup { SortingOrder = HUDManager.SortingOrder + 5 });
        _tieBreakerText = ScoreBoard.AddLabel(Object, "TieBreaker", 960, 470, Announcement);
        _tieBreakerText.Text = LocalizationManager.Of(Host).GetText("match_tie");
        _tieBreakerText.Object.IsOn = false;
    }

    /// <param name="picture">The name of the banner's picture.</param>
    /// <param name="text">The text on the banner.</param>
    /// <param name="shade">How dark the court gets. After a win it stays brighter, to show the celebrating crowd.</param>
    /// <param name="music">The music after the jingle.</param>
    void ShowBanner(string picture, string text, float shade, SoundMusicId music)
    {
        // The shade is below the HUD, so that the score stays bright.
        var evening = Object.Parent!.Add("Shade").Add(new Box
        {
            Size = View.Cover * DesignSheet.UnitsPerPoint,
            Color = ScoreBoard.Ink.WithAlpha(0),
            SortingOrder = HUDManager.SortingOrder - 1,
        });
        evening.TweenColor(ScoreBoard.Ink.WithAlpha(shade), FromMatchSeconds(0.3f));
        var banner = DesignSheet.Add(Object, picture, 960, 470).Object;
        var words = ScoreBoard.AddLabel(banner, "Text", 960, 470, Announcement with { Size = 96 });
        (words.Text, words.Box, words.SmallestSize) = (text, new Vector2(RoomOnBanner, 0) * DesignSheet.UnitsPerPoint, 36);
        banner.Scale = Vector2.Zero;
        banner.TweenScale(1, FromMatchSeconds(0.35f)).Ease(Easing.OutBack);
        Run(WaitForTap());
        if (Continue is null) After(FromMatchSeconds(MusicStart), () => SoundManager.Of(Host).playMusic(music, 0.5f));
    }

    void Fire(Vector2 from, RandomRange direction)
    {
        var cannon = Object.Add("Confetti");
        cannon.Position = from;
        cannon.Add(new Particles
        {
            Pictures = Confetti.PicturesOf(Host),
            Bursts = [(0, 50), (0.5f, 30)],
            Duration = 1,
            Direction = direction,
            Speed = (8, 19),
            Gravity = new(0, -7),
            Drag = 0.7f,
            Life = (3, 5),
            Rotation = (0, 360),
            Spin = (-300, 300),
        });
    }

    IEnumerator<Wait> WaitForTap()
    {
        yield return Wait.Seconds(FromMatchSeconds(ShortestLook));
        if (Continue is null)
        {
            var hint = ScoreBoard.AddLabel(Object, "Hint", 960, 690, TextStyles.Heading with { Size = 36 });
            hint.Text = LocalizationManager.Of(Host).GetText("match_again");
            hint.Alpha = 0;
            hint.TweenAlpha(1, FromMatchSeconds(0.3f));
        }
        var end = Clock.Now + FromMatchSeconds(BannerSeconds - ShortestLook);
        yield return Wait.Until(() =>
            Continue is not null && Clock.Now >= end ||
            Host.Input.Fingers.Any(static finger => finger.Phase == FingerPhase.Start)
            || Host.Input.Strokes.Any(static stroke => stroke.Key == Key.Enter));
        GoOn();
    }

    /// <summary>Continues after the end of play, usually by leaving the match. Further calls do nothing.</summary>
    public void GoOn()
    {
        if (HasContinued) return;
        HasContinued = true;
        if (Continue is { } next)
        {
            next();
            return;
        }
        SoundManager.Of(Host).playSound(SoundId.SOUND_ID_SFX_RIMVALE_BUTTON_TAP);
        Host.Scenes.Load(GameScene.Name);
    }
}
