namespace Rimvale.Match;

/// <summary>Steps the match's physics evenly, however long the frames are, so that a throw goes the same way on every machine.</summary>
public sealed class PhysicsManager : Component
{
    /// <summary>The length of a step in game seconds.</summary>
    public const float StepTime = 0.0167f;

    const float CourtFriction = 0.4f;

    /// <summary>A longer frame lets the balls fall behind rather than jump.</summary>
    const int MostStepsInFrame = 12;

    PhysicsWorld _world = null!;
    float _timer;
    float _backBoardBounciness;
    float _rimBounciness;

    /// <summary>Everything has moved on by a step and has been told whom it met. What decides about balls happens here.</summary>
    public Signal<Action> Stepped { get; } = new();

    // The local side plays on the left hoop.
    public PhysicsMaterial leftCourtBackBoardMaterial { get; private set; } = null!;
    public PhysicsMaterial leftCourtRimMaterial { get; private set; } = null!;
    public PhysicsMaterial rightCourtBackBoardMaterial { get; private set; } = null!;
    public PhysicsMaterial rightCourtRimMaterial { get; private set; } = null!;

    /// <summary>
    /// What must be added to the speed of a throw: the steps let a ball fall a little below the parabola that the aim shows and that
    /// the bot reckons with.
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
        // A ball meets its own side's hoop and the floor, and nothing else that flies.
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
        _timer = MathF.Min(_timer + Clock.Delta, MostStepsInFrame * StepTime);
        for (; _timer >= StepTime; _timer -= StepTime)
        {
            _world.Step(StepTime);
            Stepped.Tell?.Invoke();
        }
        _world.Interpolate(_timer / StepTime);
    }
}

/// <summary>How a surface of a court treats balls. Colliders take a change over when their owner has them.</summary>
public sealed class PhysicsMaterial(float friction, float bounciness)
{
    public float Friction { get; set; } = friction;

    public float Bounciness { get; set; } = bounciness;

    public void GiveTo(Collider collider) => (collider.Friction, collider.Bounce) = (Friction, Bounciness);
}
