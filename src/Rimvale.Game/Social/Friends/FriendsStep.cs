namespace Rimvale.Game;

/// <summary>The step after Play in which the player chooses a friend to play against.</summary>
public sealed class FriendsStep : PlayStep
{
    PlayerFriendsView _street = null!;

    public override Wording Heading => "vs_friends";

    /// <summary>
    /// Opens this step. If the player isn't signed in, opens the sign-in panel instead; after the sign-in, this step opens. While matches
    /// with friends are disabled, no sign-in is needed.
    /// </summary>
    public static IEnumerator<Wait> Open(MainGameHandler game, PlayFlow flow)
    {
        if (game.rgVDDataHolder.RGMasterValues.isVsFriendsEnabled && !game.fbManager.IsLoggedIn)
        {
            game.facebookController.Init(null, isForceLogin: false);
            yield break;
        }
        yield return Wait.For(game.Host.Art.Load(PlayerFriendsView.Pictures.Select(name => game.Host.Art[name])));
        flow.Open(new FriendsStep());
    }

    protected override void OnCreated() =>
        _street = this.Part("Friends", View.Size.X, View.Size.Y).Object.Add(new PlayerFriendsView(game, rail: 0));

    protected internal override void Arrive() => _street.Open();
}
