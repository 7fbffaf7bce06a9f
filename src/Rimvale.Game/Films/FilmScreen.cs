namespace Rimvale.Game;

/// <summary>The screen that plays a film and shows the time left. The cross and the back key close it at once.</summary>
/// <param name="ended">Called when the screen has closed, with whether the film was seen to its end.</param>
public sealed class FilmScreen(Film film, Action<bool>? ended = null) : VaziRiza
{
    const float FadeSeconds = 0.3f;

    readonly List<Voice> _voices = [];
    Film.Stage _stage = null!;
    Sprite _ring = null!;
    Label _left = null!;
    ArtLoad _pictures = null!;
    Task _sounds = null!;
    float _time;

    public override string panelName => nameof(FilmScreen);

    /// <summary>Whether the film was seen to its end.</summary>
    public bool IsSeen => _time >= film.Seconds;

    /// <summary>Whether the film has begun. It does so once its pictures and sounds are ready.</summary>
    public bool HasBegun => _pictures.IsDone && _sounds.IsCompleted;

    protected internal override PlayUiAnimation MakeMotion() => new FadeMotion(seconds: FadeSeconds);

    protected override void OnCreated()
    {
        // Dark bars fill the rest of windows whose shape differs from the film's.
        this.Part("Dark", View.Cover.X, View.Cover.Y).Object.Add(new Box { Color = Palette.Ink });
        var sheet = this.Part("Sheet", View.Size.X, View.Size.Y);
        (sheet.TakesTouches, sheet.ClipsContent) = (true, true);
        _stage = new(sheet, film);
        _stage.Show(0);
        _pictures = Host.Art.Load(_stage.Pictures);
        _sounds = Task.Run(_stage.Rehearse);

        var clock = this.Part("Clock", 152, 152).AtTopLeft(28, 28);
        clock.Object.Scale = new(0.8f);
        clock.Picture("match/clock-plate");
        _ring = clock.Picture("match/clock-ring-full");
        _ring.FillDirection = FillDirection.CounterClockwise;
        _left = clock.Text("", TextStyles.Text with { Size = 60, Weight = FontWeight.Bold, Slant = 8 }).Sized(110, 80).At(0, 0);
        var cross = this.RoundButton("icons/cross", "danger", OnClose).AtTopRight(64, 60);
        cross.Object.Scale = new(1.2f);
        cross.IsCloseButton = true;
        ShowRest();
        // The music that was playing continues silently.
        Object.TweenNumber(1, 0, FadeSeconds, volume => Host.Sound.Music.Volume = volume).InRealTime();
    }

    protected override void OnFrame()
    {
        if (IsSeen || IsClosing || !HasBegun) return;
        _stage.Play(_time, Hear);
        // Limit the step, so that no part of the film is skipped after the window was hidden or the game stalled.
        _time += Math.Min(Clock.RealDelta, Clock.LongestFrame);
        ShowRest();
        if (IsSeen) OnClose();
    }

    protected override void OnRvDestroy()
    {
        foreach (var voice in _voices) voice.Stop(FadeSeconds);
        Host.Sound.Music.Volume = 1;
        ended?.Invoke(IsSeen);
    }

    void Hear(Clip sound, float volume, bool isMusic)
    {
        var sounds = SoundManager.Of(Host);
        // The film's music plays on the effects channel, because the music channel is muted.
        if (isMusic ? sounds.IsMusicOn : sounds.IsSFXOn) _voices.Add(Host.Sound.Effects.Play(sound, volume));
    }

    void ShowRest()
    {
        var rest = Math.Max(0, film.Seconds - _time);
        _ring.Fill = rest / film.Seconds;
        _left.Text = $"{MathF.Ceiling(rest)}";
    }
}
