namespace Rimvale.Match;

/// <summary>
/// The physics of a match. It runs in steps of equal length, however long the frames are, so that a throw has the same result on every
/// machine.
/// </summary>
public sealed class PhysicsManager : Component
{
    /// <summary>The length of a physics step in game seconds.</summary>
    public const float StepTime = 0.0167f;

    const float CourtFriction = 0.4f;

    /// <summary>The maximum number of steps in a frame. After a longer frame, the balls are late instead of jumping ahead.</summary>
    const int MaxStepsInFrame = 12;

    PhysicsWorld _world = null!;
    float _timer;
    float _backBoardBounciness;
    float _rimBounciness;

    /// <summary>Raised after each step, when all contacts of the step have been reported. The outcome of balls is decided here.</summary>
    public Signal<Action> Stepped { get; } = new();

    // The local player plays on the left hoop.
    public PhysicsMaterial leftCourtBackBoardMaterial { get; private set; } = null!;
    public PhysicsMaterial leftCourtRimMaterial { get; private set; } = null!;
    public PhysicsMaterial rightCourtBackBoardMaterial { get; private set; } = null!;
    public PhysicsMaterial rightCourtRimMaterial { get; private set; } = null!;

    /// <summary>
    /// Returns the velocity that must be added to a throw. Otherwise the physics steps would let the ball fall slightly below the parabola
    /// that the aim shows and the bot calculates with.
    /// </summary>
    public Vector2 GetLaunchCorrection(float gravityShare) => _world.Gravity * (-gravityShare * StepTime / 2);

    public void CreateMaterials(CourtModel? court)
    {
        var isSpecific = court is { useSpecificCourtParameters: true };
        _backBoardBounciness = isSpecific ? court!.backBoardBounciness : RimvaleGameConstants.defaultBackBoardBounciness;
        _rimBounciness = isSpecific ? court!.rimBounciness : RimvaleGameConstants.defaultRimBounciness;
        leftCourtBackBoardMaterial = new(CourtFriction, _backBoardBounciness);
        rightCourtBackBoardMaterial = new(CourtFriction, _backBoardBounciness);
        leftCourtRimMaterial = new(CourtFriction, _rimBounciness);
        rightCourtRimMaterial = new(CourtFriction, _rimBounciness);
    }

    public void SetLocalBallBounciness(float bounciness) =>
        leftCourtBackBoardMaterial.Bounciness = leftCourtRimMaterial.Bounciness = bounciness;

    public void SetEnemyBallBounciness(float bounciness) =>
        rightCourtBackBoardMaterial.Bounciness = rightCourtRimMaterial.Bounciness = bounciness;

    public void RevertLocalBallToDefaultBounciness() =>
        (leftCourtBackBoardMaterial.Bounciness, leftCourtRimMaterial.Bounciness) = (_backBoardBounciness, _rimBounciness);

    public void RevertEnemyBallToDefaultBounciness() =>
        (rightCourtBackBoardMaterial.Bounciness, rightCourtRimMaterial.Bounciness) = (_backBoardBounciness, _rimBounciness);

    protected override void OnCreated()
    {
        _world = Object.Get<PhysicsWorld>();
        // A ball hits its own side's hoop and the floor, but neither other balls nor the opponent's hoop.
        Separate(RimvaleGameConstants.LocalBallLayer, RimvaleGameConstants.enemyPlayerLayer);
        Separate(RimvaleGameConstants.EnemyBallLayer, RimvaleGameConstants.localPlayerLayer);
        Separate(RimvaleGameConstants.LocalBallLayer, RimvaleGameConstants.EnemyBallLayer);
        Separate(RimvaleGameConstants.LocalBallLayer, RimvaleGameConstants.LocalBallLayer);
        Separate(RimvaleGameConstants.EnemyBallLayer, RimvaleGameConstants.EnemyBallLayer);
        Separate(RimvaleGameConstants.LocalBallLayer, RimvaleGameConstants.UIInputLayer);
        Separate(RimvaleGameConstants.EnemyBallLayer, RimvaleGameConstants.UIInputLayer);

        void Separate(int layer, int other) => _world.SetMeets(layer, other, meets: false);
    }

    protected override void OnFrame()
    {
        _timer = MathF.Min(_timer + Clock.Delta, MaxStepsInFrame * StepTime);
        for (; _timer >= StepTime; _timer -= StepTime)
        {
            _world.Step(StepTime);
            Stepped.Listeners?.Invoke();
        }
        _world.Interpolate(_timer / StepTime);
    }
}

/// <summary>The friction and bounciness of a surface. Changes take effect when <see cref="GiveTo"/> is called again.</summary>
public sealed class PhysicsMaterial(float friction, float bounciness)
{
    public float Friction { get; set; } = friction;

    public float Bounciness { get; set; } = bounciness;

    public void GiveTo(Collider collider) => (collider.Friction, collider.Bounce) = (Friction, Bounciness);
}
