namespace Rimvale.Game;

/// <summary>The box that the player won. It falls onto the court, and usually the court's animal comes to look at it.</summary>
sealed class WonBox(MainGameHandler game, MatchEnd end, BoxesSessionInfo box, ResultsStage stage) : Component
{
    static readonly Vector2 Ground = new(950, 740);

    Area _place = null!;

    BoxLook Look => game.CommonBoxTextureManager.GetBoxMaterialInfo(box.box_type);

    /// <summary>The area that opens the box's details. Null until the box can be pressed.</summary>
    public Area? Place { get; private set; }

    protected override void OnCreated()
    {
        stage.AddShadow(960, 738, 360);
        _place = stage.Part("BoxPlace");
        var model = Build(isGrey: !box.HasContents());
        var ground = model.Object.Position;
        model.Object.Position = ground with { Y = 700 + Host.View.Margin.Y };
        stage.Move(model.Object.TweenPosition(ground, 0.35f).Ease(Easing.InQuad)).Then(() => Land(model));
        if (box.HasContents()) Tell(model);
        else Run(AwaitContents(model));
    }

    BoxModel Build(bool isGrey)
    {
        var model = BoxModel.Build(_place, Look, $"{end.Court.Index + 1}", isGrey).OnSheet(Ground.X, Ground.Y);
        model.Object.Scale = new(Look.StageScale * 0.8f);
        return model;
    }

    void Land(BoxModel model)
    {
        model.Squash(3);
        SoundManager.Of(Host).Play(Sounds.BoxLands);
    }

    /// <summary>Shows the box in grey and without its name until the server has sent the contents.</summary>
    IEnumerator<Wait> AwaitContents(BoxModel grey)
    {
        const float WobbleSeconds = 0.8f;
        var spinner = stage.Spinner().OnSheet(960, 796).Object;
        spinner.Scale = new(0.6f);
        while (!box.HasContents())
        {
            var next = Clock.RealNow + WobbleSeconds;
            yield return Wait.Until(() => box.HasContents() || Clock.RealNow >= next);
            grey.Rattle(0.4f);
        }
        spinner.Destroy();
        grey.Object.Destroy();
        var model = Build(isGrey: false);
        Land(model);
        Tell(model);
    }

    void Tell(BoxModel model)
    {
        var isHomeless = box.slot_number == BoxesSessionInfo.NoSlot;
        stage.Caption(
            960, stage.Text(game.CommonBoxTextureManager.GetRewardBoxName(box.box_type), TextStyles.Heading with { Size = 44 }),
            stage.Words(isHomeless
                ? "results_no_slot"
                : new Wording("results_to_open",
                    Parameter: game.timerManager.DisplayTimer(box.GetSecondsLeft(game.serverTimer.ServerTimeStamp))), ResultsStage.Line));
        // After a forfeit, the animal waves goodbye to the opponent instead.
        if (!end.IsForfeit) AddGuest(model);
        Place = stage.Part("Box", 440, 440).OnSheet(960, 632);
        Place.MakeButton(() => game.OpenPanel(new BoxInfoUIHandler(box.box_type, box.entity_id, model.Object)));
    }

    /// <summary>Lets the court's animal fly onto the box's lid.</summary>
    void AddGuest(BoxModel model)
    {
        const float Size = 1.2f;
        var guest = stage.Picture(game.menuResourceManagement.GetAnimal(end.Court)).OnSheet(1500, -80).Object;
        guest.Scale = new(-Size, Size);
        var lid = DesignSheet.OnScreen(Ground.X, Ground.Y) + Look.Top * model.Object.Scale;
        stage.Move(guest.TweenPosition(lid, 0.8f).Ease(Easing.InOutQuad).Delay(0.2f)).Then(() => model.Squash(1));
    }
}
