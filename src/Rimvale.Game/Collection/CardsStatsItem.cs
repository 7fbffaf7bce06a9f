namespace Rimvale.Game;

/// <summary>
/// A line of a card's details. The gain of the next level is on a green plate beside the value, and jumps into the value after an upgrade.
/// </summary>
public sealed class CardsStatsItem(MainGameHandler game, CardStat stat) : Component, IUIParent
{
    /// <summary>How long the plate with the gain takes to fly to the value, in real seconds.</summary>
    const float JumpSeconds = 0.3f;

    static readonly Color PlateColor = Color.FromHex("#BFEBC6");
    static readonly TextStyle ValueStyle = TextStyles.Text with { Size = 32, Weight = FontWeight.Bold };

    Label _value = null!;
    Area? _plate;

    /// <summary>Whether the line shows a gain.</summary>
    public bool HasGain => _plate is not null;

    /// <summary>Lets the gain jump into the value, which then changes to that of the next level.</summary>
    public IEnumerator<Wait> StartAnimation()
    {
        if (_plate is not { } plate) yield break;
        _plate = null;
        plate.Object.TweenScale(1.25f, 0.12f).Ease(Easing.OutBack).InRealTime();
        yield return Wait.RealSeconds(0.16f);
        plate.Object.TweenPosition(_value.Object.Position + new Vector2(_value.Object.Get<Area>().Max.X - 40, 0), JumpSeconds)
            .Ease(Easing.InBack).InRealTime();
        yield return Wait.For(plate.Object.TweenScale(0.5f, JumpSeconds).Ease(Easing.InQuad).InRealTime());
        plate.Object.Destroy();
        _value.Text = stat.Next;
        _value.Color = Color.White;
        _value.Style = ValueStyle with { Fill = Palette.DeepLeaf };
        _value.Object.Scale = new(1.35f);
        _value.Object.TweenScale(1, 0.3f).Ease(Easing.OutBack).InRealTime();
    }

    protected override void OnCreated()
    {
        var area = Object.Get<Area>();
        area.MakeButton(() => this.Tooltip(stat.Info, 1));
        this.Picture(game.commonCardResourceManager.GetStatsIcons(stat.Icon)).Sized(54, 54).AtLeft(1);
        var name = this.Words(stat.Name, TextStyles.Text with { Weight = FontWeight.SemiBold }).Sized(250, 44).AtLeft(68);
        name.Align = Align.Start;
        _value = this.Text(stat.Value, ValueStyle).Sized(160, 48).AtRight(128);
        _value.Align = Align.End;
        // The text ends at the right edge, so scale it around a point near that edge.
        _value.Object.Get<Area>().MovePivot(new(0.8f, 0.5f));
        if (stat.Gain is "") return;
        _plate = this.Part("Gain", 96, 52).AtRight(4);
        _plate.Picture("kit/field").Filling().Color = PlateColor;
        _plate.Text(stat.Gain, ValueStyle with { Fill = Palette.DeepLeaf }).Filling(6, 2, 6, 2);
    }
}
