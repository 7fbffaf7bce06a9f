namespace Rimvale.Game;

/// <summary>The panel that welcomes the player once their saved game is linked to their account. The first time, it has a gift.</summary>
public sealed class FBSuccessPanel : AccountSheet
{
    const float FaceSize = 306;

    static readonly TextStyle NameStyle = TextStyles.Heading with { Size = 68, UpperCase = false };

    /// <summary>
    /// Whether the player can still get the gift for signing in. They may have signed in before, but without getting it, for example
    /// because the game was closed.
    /// </summary>
    bool callRewardAPI => !game.gameSessionManager.SpecialStats.fb_login_reward;

    /// <summary>
    /// Closes the panel without signing the player out, and claims the gift if there is one. The player sees it when the server has sent
    /// it.
    /// </summary>
    public override void OnClose()
    {
        if (IsClosing) return;
        if (callRewardAPI) game.serverGameState.OnFbLoginRewardClaim(gift => RewardScreen.Give(game, gift, "FacebookLoginReward"));
        Leave(goesOn: false);
    }

    protected override void OnCreated()
    {
        var news = game.Servers.IsOnThisMachine ? "account_linked" : "account_safe";
        BuildSheet(Palette.Gold, "account_welcome", callRewardAPI ? $"{news}_gift" : news);
        AddPlayer();
        if (callRewardAPI) AddGift();
        else AddGoat();
        var button = Sheet.MainButton(callRewardAPI ? "account_open" : "continue", OnClose).Sized(ColumnWidth, 120).At(ColumnX, -256);
        button.Face!.FindBelow<Label>()!.Size = 52;
    }

    protected override void OnStarted() => SoundManager.Of(Host).playSound(SoundId.SOUND_ID_FEEDBACK_POSITIVE);

    void AddPlayer()
    {
        Sheet.Picture("teams/portrait-frame").Object.Position = new(-368, 124);
        Sheet.Part("Face").Object.Add(new PlayerFace(game, FaceSize)).At(-368, 124).ShowOwn();
        Sheet.Text(game.gameSessionManager.ProfileName, NameStyle).Sized(420, 90).At(-368, -154);
        var pill = Sheet.Part("Pill", 184, 56).At(-376, -240);
        pill.Picture("kit/pill").Filling().Color = Palette.Dusk;
        pill.Words("account_signed_in", TextStyles.TextOnDark with { Weight = FontWeight.SemiBold }).Filling(16, 0, 16, 4);
    }

    void AddGift()
    {
        var tile = Sheet.Part("Gift", ColumnWidth, 344).At(ColumnX, 24);
        tile.Picture("kit/tile-grape").Filling();
        Rays.Build(tile, 0, 1.9f, 0.8f);
        var shadow = tile.Picture("boxes/shadow").Object;
        (shadow.Position, shadow.Scale) = (new(0, -136), new(1.5f, 1));
        var marmot = tile.Picture("results/guest-marmot");
        (marmot.Object.Position, marmot.IsMirrored) = (new(190, -136), true);
        var crate = tile.Picture("boxes/crate-large").Object;
        (crate.Position, crate.Scale) = (new(0, -136), new(0.78f));
        crate.PunchScale(new(0.06f), 0.5f, 2).Delay(0.4f).InRealTime();
        Sparkles.Build(tile, (-204, 84, 0.9f), (-156, 124, 0.5f), (212, 90, 0.7f));
    }

    void AddGoat()
    {
        var goat = Sheet.Picture("home/goat").At(ColumnX, 10).Object;
        goat.Scale = new(1.9f);
    }
}
