namespace Rimvale.Game;

/// <summary>The television in the main menu. A click on it opens the list of past matches.</summary>
/// <param name="open">Opens the list.</param>
public sealed class MatchesMenuItem(Action open) : Component, IUIParent
{
    public const float Width = 260;
    public const float Height = 250;

    // The minimum and maximum pause until the screen flickers again, in real seconds.
    const float ShortestRest = 3;
    const float LongestRest = 9;

    static readonly TextStyle Name = TextStyles.TextOnDark with { Weight = FontWeight.SemiBold };

    protected override void OnCreated()
    {
        Object.Get<Area>().MakeButton(open);
        this.Picture("boxes/shadow").Sized(250, 34).At(0, -70);
        var set = this.Picture("home/television");
        set.Object.Position = new(0, -73);
        // A light that flickers on the television's screen.
        var light = set.Object.Get<Area>().Part("Light", 112, 76).At(-22, -17).Object.Add(new Box { Color = Palette.Paper.WithAlpha(0) });
        this.Words("matches", Name).Sized(Width, 40).AtBottom(0);
        Run(Flicker());

        IEnumerator<Wait> Flicker()
        {
            while (true)
            {
                yield return Wait.RealSeconds(float.Lerp(ShortestRest, LongestRest, Host.Random.NextSingle()));
                for (var i = 0; i < 3; i++)
                {
                    light.Color = Palette.Paper.WithAlpha(0.15f + 0.35f * Host.Random.NextSingle());
                    yield return Wait.RealSeconds(0.05f);
                    light.Color = Palette.Paper.WithAlpha(0);
                    yield return Wait.RealSeconds(0.06f);
                }
            }
        }
    }
}
