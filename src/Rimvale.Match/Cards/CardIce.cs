namespace Rimvale.Match;

/// <summary>The ice on a frozen card.</summary>
sealed class CardIce : Component
{
    static readonly Color Splinter = Color.FromHex("#DFF6FF");

    SceneObject _cracks = null!;

    public required Card Card { get; init; }

    /// <summary>The game seconds until the ice appears, so that the cards freeze one after the other.</summary>
    public float Delay { get; init; }

    /// <summary>Shakes the ice, because the player has pressed the frozen card.</summary>
    public void Knock()
    {
        Object.StopTweens();
        Object.Position = Vector2.Zero;
        Object.PunchPosition(new(0.05f, 0), FromMatchSeconds(0.2f), swings: 3);
        Card.gameManager.audioManager.PlayOneShotSFX(Sounds.IceKnock.Next, 0.7f);
    }

    /// <summary>Shows cracks, because a basket has shortened the time for which the card stays frozen.</summary>
    public void Crack()
    {
        _cracks.IsOn = true;
        Object.PunchRotation(3, FromMatchSeconds(0.3f), swings: 2);
    }

    public void Shatter()
    {
        foreach (var child in Object.Children) child.IsOn = false;
        var pieces = Object.Add("Splinters");
        pieces.Add(new Particles
        {
            Pictures = [Host.Art["match/spark"]], Bursts = [(0, 16)], EmitterSize = new(0.8f, 1.2f), Speed = (1, 4),
            Gravity = new(0, -9), Life = (0.4f, 0.9f),
            Size = (0.5f, 1.1f), Colors = new(Splinter, Splinter.WithAlpha(0)),
        });
        After(FromMatchSeconds(0.8f), Object.Destroy);
    }

    protected override void OnCreated()
    {
        Object.Depth = -0.2f;
        var ice = Object.Add("Ice").Add(new Sprite { Picture = Host.Art["effects/ice-card"] });
        _cracks = Object.Add("Cracks");
        _cracks.Add(new Sprite { Picture = Host.Art["effects/ice-crack"] });
        _cracks.IsOn = false;
        ice.Object.Scale = new(1, 0.1f);
        ice.Object.TweenScale(Vector2.One, FromMatchSeconds(0.35f)).Ease(Easing.OutBack).Delay(Delay);
        ice.Alpha = 0;
        ice.TweenAlpha(1, FromMatchSeconds(0.2f)).Delay(Delay);
    }
}
