namespace Rimvale.Match;

/// <param name="Width">How wide it is.</param>
/// <param name="LeastDistance">How far its middle stands from the hoop at least.</param>
/// <param name="Priority">Who has the lowest stands next to the hoop.</param>
public readonly record struct Footprint(float Width, float LeastDistance = 0, int Priority = 0);

/// <summary>
/// What one card does while it works: what is seen and heard of it, what balls meet, and its say in the match. One is made when its
/// card is played, and it is gone when that has ended; a card in the hand has none.
/// <para>
/// Its object is a court of its own: everything below it is placed and built as on the local player's court, whose hoop stands left,
/// and appears mirrored and pale if the card acts on the opponent's. Balls of that side meet its colliders, others don't.
/// </para>
/// </summary>
public class CardFx : Component
{
    /// <summary>How puffs of dust and steam come and go. They stay whole while they shrink: one that faded would look like glass.</summary>
    protected static readonly Curve PuffSizes = new((0, 0.4f), (0.2f, 1), (0.6f, 0.8f), (1, 0));

    readonly List<SceneObject> _onHoops = [];
    readonly List<Clip> _loops = [];
    SceneObject? _seat;
    LastFlight? _lastFlight;

    /// <summary>Where the animal belongs that it has brought along.</summary>
    Backdrop? _home;

    public Card Card { get; private set; } = null!;

    protected GameManager Game { get; private set; } = null!;

    /// <summary>The value of the card at its level.</summary>
    protected float Value => Card.cardvalue;

    /// <summary>Whether it acts on the opponent of whoever plays it. Boosters act on the own side.</summary>
    protected virtual bool targetSideIsOpponent => Card.IsAttackCard();

    /// <summary>The side on which it acts.</summary>
    public MatchSide Side { get; private set; } = null!;

    /// <summary>The hoop of that side.</summary>
    protected BasketPost Post => Side.Hoop;

    public bool IsFxActive { get; private set; }

    /// <summary>Whether it comes from the other side, against the one on which it acts.</summary>
    public bool IsAttack => Card.Side != Side;

    // What its card goes by.

    /// <summary>How long the card works, in match seconds.</summary>
    public virtual float Duration => Card.cardData.cD;

    /// <summary>How many throws of its owner the card lasts, in place of its time; -1 for all that have one.</summary>
    public virtual int Attempts => -1;

    /// <summary>Whether the time that is left is shown.</summary>
    public virtual bool ShowsTimer => true;

    /// <summary>The key of the text that tells the player how to throw while the opponent's card works, if it wants that.</summary>
    public virtual string? Prompt => null;

    /// <summary>Whether it only rests while another card overrides it. All others end then.</summary>
    public virtual bool MayPause => false;

    /// <summary>Whether the points of the side on which it acts go to the card, until it ends.</summary>
    public virtual bool CollectsPoints => false;

    /// <summary>Whether the side that played it settles these points, and not the other one.</summary>
    public virtual bool CasterSettles => true;

    /// <summary>What the collected points are multiplied by at first.</summary>
    public virtual int FirstFactor => 1;

    /// <summary>What they are multiplied by after another ball.</summary>
    public virtual int NextFactor(int factor, bool hasScored) => factor;

    /// <summary>Whether a simulated opponent plays no cards while it works.</summary>
    public virtual bool HoldsBackCards => false;

    /// <summary>Called before an attack on its owner begins to work. Returns whether it drives the attack away.</summary>
    public virtual bool Repels(Card attack) => false;

    /// <summary>What must be known of the moment in which the card is played.</summary>
    public virtual CardContextData? CreateContextData() => null;

    // What the match asks all effects that act on a side. Those that rest while another card overrides theirs aren't asked.

    /// <summary>How long the path is that the player sees while aiming, as a factor.</summary>
    public virtual float AimLength => 1;

    /// <summary>The zone in which all balls appear: 1, 2 or 3.</summary>
    public virtual int? BallZone => null;

    /// <summary>Changes the wait for the next ball, in match seconds.</summary>
    public virtual float BallWait(float wait) => wait;

    /// <summary>How hard waiting balls throw themselves, as a factor. The player can only push them in the air then.</summary>
    public virtual float? AutoThrow => null;

    /// <summary>How hard balls of a zone are thrown at the floor, as a factor, where they have to bounce before they count.</summary>
    /// <param name="zone">1, 2 or 3.</param>
    public virtual float? FloorThrow(int zone) => null;

    /// <summary>How much heavier balls are in the air, in shares of their weight.</summary>
    public virtual float ExtraGravity => 0;

    /// <summary>How balls are pushed away from the hoop in the air, in world units a game second, each game second.</summary>
    public virtual float Wind => 0;

    /// <summary>How much stronger than usual a rubber rim flings a ball away that touches it first.</summary>
    public virtual float? RimBounce => null;

    /// <summary>
    /// Whether balls must meet something on their way before they may score. Nothing else disturbs them then, and they have missed only well
    /// below the rim.
    /// </summary>
    public virtual bool NeedsDetour => false;

    /// <summary>Whether a ball that falls through the hoop counts.</summary>
    public virtual bool MayScore(RGBall ball) => true;

    /// <summary>Whether it counts for balls that were thrown while it worked, and not for those that land then.</summary>
    public virtual bool GoesWithBall => false;

    /// <summary>The zone for which a basket counts.</summary>
    public virtual int BasketZone(int zone) => zone;

    /// <summary>What the other side loses with each basket, in points.</summary>
    public virtual int TakenPoints => 0;

    /// <summary>Whether a miss ends the card.</summary>
    public virtual bool EndsWithMiss => false;

    /// <summary>Tells a simulated player what else to do in order to hit.</summary>
    public virtual void Advise(ref ShotAdvice advice) { }

    // Its room on the court, in world units, as on the local player's court.

    /// <summary>
    /// The room that it takes along the floor, if it shares that with others: they stand side by side, so none hides in another.
    /// </summary>
    public virtual Footprint? Footprint => null;

    /// <summary>Moves what takes the <see cref="Footprint"/>. Called before <see cref="Begin"/>, and when others come or leave.</summary>
    /// <param name="x">The middle of its room.</param>
    public virtual void StandAt(float x) { }

    /// <summary>Where balls may not appear while it works. Asked whenever effects come, leave or move over.</summary>
    /// <param name="zones">The list that they join.</param>
    public virtual void AddExclusionZones(List<ExclusionZone> zones) { }

    internal void Setup(GameManager game, Card card)
    {
        (Game, Card) = (game, card);
        Side = targetSideIsOpponent ? card.Side.Other : card.Side;
        Object.Layer = Side.Layer;
        Object.Scale = new(Side.Direction, 1);
        // Nearer or farther than hoop and balls on both courts alike.
        Object.Depth = Side.Depth;
        Build();
    }

    internal void FadeInAnimation(CardContextData? context)
    {
        IsFxActive = true;
        Begin(context);
    }

    /// <summary>Ends it. The object goes when that has been shown.</summary>
    internal void FadeOutAnimation()
    {
        if (!IsFxActive) return;
        IsFxActive = false;
        _lastFlight?.Object.Destroy();
        foreach (var loop in _loops) Game.audioManager.RemoveLoopedSoundSourceForEffect(loop);
        Run(Vanish(End() * RimvaleConstants.timeScaleCorrection));
    }

    // What a kind does. Durations of motions are game seconds: match seconds times RimvaleConstants.timeScaleCorrection.

    /// <summary>Makes everything that the effect will need, so that nothing stutters later.</summary>
    protected virtual void Build() { }

    /// <summary>The card works from now on. Whatever is changed here, <see cref="End"/> changes back.</summary>
    protected virtual void Begin(CardContextData? context) { }

    /// <summary>The card works no more: all is at once as it was before, apart from what is still seen of it.</summary>
    /// <returns>The match seconds until nothing is seen of it any more.</returns>
    protected virtual float End() => 0;

    /// <summary>Called in each frame while the card works.</summary>
    public virtual void UpdateWithDelta(float gameSeconds) { }

    /// <summary>Another card of its owner keeps it from working for now.</summary>
    public virtual void Suppress() { }

    public virtual void Unsuppress() { }

    /// <summary>A ball of either side waits for its throw.</summary>
    public virtual void BallGenerated(RGBall ball) { }

    /// <summary>A ball of either side was thrown.</summary>
    public virtual void BallThrown(RGBall ball) { }

    /// <summary>A ball of either side scored.</summary>
    public virtual void BasketScored(RGBall ball, BallThrowResult result) { }

    public virtual void BasketNotScored(RGBall ball, BallThrowResult result) { }

    /// <summary>Cards of its owner leave the ceiling no more than this room, in world units.</summary>
    public virtual void ConstrainCardValueToRange(float minValue, float maxValue) { }

    // The arm that holds the hoop has room for one. Whoever comes there while others sit on it sits down on their heads.

    /// <summary>How tall who sits on the hoop's arm is, in points, or 0 if nobody does.</summary>
    internal float HeightOnArm { get; private set; }

    /// <summary>Moves who sits on the hoop's arm.</summary>
    /// <param name="height">How high above the arm, in points.</param>
    /// <param name="scale">How large.</param>
    internal void SitAt(float height, float scale)
    {
        var place = (1 - scale) * DesignSheet.At(204, 280) + new Vector2(0, height * DesignSheet.UnitsPerPoint);
        if (Post.kidsHoop is not null) place += KidsHoop.FromArm;
        if (IsFxActive)
        {
            _seat!.TweenPosition(place, FromMatchSeconds(0.4f)).Ease(Easing.OutBounce);
            _seat!.TweenScale(scale, FromMatchSeconds(0.4f)).Ease(Easing.OutBounce);
        }
        else (_seat!.Position, _seat.Scale) = (place, new(scale));
    }

    /// <summary>Lets something that was drawn on the hoop's arm share it with others.</summary>
    protected void SitOnArm(SceneObject it, float height)
    {
        _seat ??= Object.Add("Seat");
        it.SetParent(_seat, keepPlace: false);
        HeightOnArm = MathF.Max(HeightOnArm, height);
    }

    // What most kinds need.

    /// <summary>A picture in the colours of the court on which it acts.</summary>
    protected Picture Shown(string picture) => Side.Show(Host.Art[picture]);

    /// <summary>Puts a picture on the court, at a point of the design sheet.</summary>
    protected Sprite Draw(string picture, float x, float y)
    {
        var it = Object.Add(picture[(picture.LastIndexOf('/') + 1)..]);
        it.Position = DesignSheet.At(x, y);
        return it.Add(new Sprite { Picture = Shown(picture) });
    }

    /// <summary>Adds a picture to a thing that is made of several, in points to the right and down from it.</summary>
    protected SceneObject AddPart(SceneObject thing, string picture, float x, float y, float scale = 1, float depth = 0)
    {
        var it = thing.Add(picture);
        (it.Position, it.Scale, it.Depth) = (new Vector2(x, -y) * DesignSheet.UnitsPerPoint, new(scale), depth);
        it.Add(new Sprite { Picture = Shown(picture) });
        return it;
    }

    /// <summary>Adds something to a part of a hoop. It goes with the effect.</summary>
    protected SceneObject AddTo(SceneObject part, string name)
    {
        var it = part.Add(name);
        _onHoops.Add(it);
        return it;
    }

    /// <summary>Puts a picture on a part of a hoop, with which it moves from then on. It goes with the effect.</summary>
    /// <param name="part">What begins where the post does: <see cref="BasketPost.BeforeBoard"/>, the hoop group or its visual.</param>
    /// <param name="picture">The picture.</param>
    /// <param name="x">A point of the design sheet, where the hoop is at rest.</param>
    /// <param name="y">The other half of it.</param>
    protected Sprite DrawOn(SceneObject part, string picture, float x, float y)
    {
        var it = AddTo(part, picture[(picture.LastIndexOf('/') + 1)..]);
        it.Position = DesignSheet.At(x, y) - BasketPost.Place;
        return it.Add(new Sprite { Picture = (part.Layer == Side.Layer ? Side : Side.Other).Show(Host.Art[picture]) });
    }

    /// <summary>Puts something around the hoop's rim: a part behind the balls that drop through, and one before them.</summary>
    protected SceneObject DrawAroundRim(string back, string front)
    {
        var it = AddTo(Post.hoopGroup.hoopsVisual, "AroundRim");
        DrawOn(it, back, 398, 390);
        DrawOn(it, front, 398, 390).Object.Depth = BasketPost.FrontDepth;
        it.IsOn = false;
        return it;
    }

    /// <summary>Shows the player how the last ball flew that the card has led astray. To be called with each one that is thrown.</summary>
    protected void ShowFlight(RGBall ball)
    {
        if (!ActsOn(ball) || !Side.IsOwn) return;
        _lastFlight ??= Object.Add("LastFlight").Add<LastFlight>();
        _lastFlight.Follow(ball);
    }

    /// <summary>Lets a picture pop up somewhere in the world for a moment.</summary>
    protected void Flash(string picture, Vector2 place, float size)
    {
        var it = Object.Add("Flash");
        it.Depth = BasketPost.FrontDepth - 0.2f;
        it.WorldPosition = place;
        it.Scale = new(0.2f * size);
        it.Rotation = Random.Shared.Next(-25, 25);
        it.Add(new Sprite { Picture = Shown(picture) });
        it.Sequence().Add(it.TweenScale(size, FromMatchSeconds(0.1f)).Ease(Easing.OutBack)).Pause(FromMatchSeconds(0.12f))
            .Add(it.TweenScale(0, FromMatchSeconds(0.1f))).Then(it.Destroy);
    }

    protected override void OnDestroyed()
    {
        foreach (var it in _onHoops) it.IfAlive()?.Destroy();
        _home.IfAlive()?.AnimalReturns();
    }

    /// <summary>The folder with the pictures of what lies behind the court.</summary>
    string Scenery => Backdrop.Find(Host, Game.gameStartParameters);

    /// <summary>Where the wall behind the court ends, on the design sheet.</summary>
    protected float WallTop
    {
        get
        {
            var wall = Host.Art[Host.Art.Has($"{Scenery}/wall") ? $"{Scenery}/wall" : "courts/valley/wall"];
            return wall.Pivot.Y - wall.Size.Y;
        }
    }

    /// <summary>Puts the animal of the court on it, at a point of the design sheet.</summary>
    protected SceneObject DrawAnimal(float x, float y, float scale = 1)
    {
        var it = Draw(CourtAnimals.GuestOf(Scenery), x, y).Object;
        it.Scale = new(scale);
        if (_home is null) (_home = Host.Find<Backdrop>())?.AnimalLeaves();
        return it;
    }

    /// <summary>Whether it is heard from the opponent's court. What happens to both sides is as near as can be.</summary>
    protected virtual bool IsFar => !Side.IsOwn;

    /// <summary>Plays a sound on its court. The player's own one is nearer.</summary>
    protected void Play(ClipVariations sound, float volume = 1) =>
        Game.audioManager.PlayOneShotSFXPannedToEnemySide(sound.Next, IsFar, IsFar ? 0.4f * volume : volume);

    /// <summary>Plays a sound again and again until the card ends.</summary>
    protected void Loop(ClipVariations sound, float volume = 1)
    {
        _loops.Add(sound[0]);
        Game.audioManager.RegisterLoopedSoundSourceForEffect(sound[0], IsFar ? 0.3f * volume : volume);
    }

    /// <summary>Lets a thing come to where it is.</summary>
    protected static void Arrive(SceneObject it, Vector2 from)
    {
        var place = it.Position;
        it.Position += from;
        it.TweenPosition(place, FromMatchSeconds(0.45f)).Ease(Easing.OutBack);
    }

    /// <summary>Lets something pop up where it stands, as if it had been hidden there.</summary>
    protected static void PopUp(SceneObject it)
    {
        var size = it.Scale;
        it.Scale = size with { Y = 0 };
        it.TweenScale(size, FromMatchSeconds(0.35f)).Ease(Easing.OutBack);
    }

    protected static void DuckDown(SceneObject it) =>
        it.TweenScale(it.Scale with { Y = 0 }, FromMatchSeconds(0.3f)).Ease(Easing.InBack).Then(() => it.IsOn = false);

    protected static void Leave(SceneObject it, Vector2 to) =>
        it.TweenPosition(it.Position + to, FromMatchSeconds(0.4f)).Ease(Easing.InBack);

    /// <summary>A place in the world, as it lies below this object.</summary>
    protected Vector2 OnCourt(Vector2 place) => Side.Mirror(place);

    /// <summary>Whether a ball is of the side on which it acts.</summary>
    protected bool ActsOn(RGBall ball) => ball.Side == Side;

    /// <summary>The ball that this side has yet to throw.</summary>
    protected RGBall? WaitingBall => Side.Court.ball is { isThrown: false } ball ? ball : null;

    IEnumerator<Wait> Vanish(float gameSeconds)
    {
        yield return Wait.Seconds(gameSeconds);
        Object.Destroy();
    }
}

/// <summary>What a simulated player needs to know of what stands in its way.</summary>
public struct ShotAdvice
{
    /// <summary>How much higher than usual a ball must rise at least, in world units.</summary>
    public float ExtraHeight { get; set; }

    /// <summary>Whether it must stay low.</summary>
    public bool IsLow { get; set; }

    /// <summary>Whether only balls off the board count.</summary>
    public bool MustBankShot { get; set; }

    /// <summary>How much worse than usual one aims, because little is seen of the hoop or all shakes, as a share.</summary>
    public float Blur { get; set; }

    /// <summary>What the ball must hit first, in the world. From there it goes on to the hoop by itself.</summary>
    public Vector2? Via { get; set; }
}
