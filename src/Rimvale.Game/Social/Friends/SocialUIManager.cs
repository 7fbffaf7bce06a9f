namespace Rimvale.Game;

/// <summary>The tab with the player's friends.</summary>
public sealed class SocialUIManager : SocialTab
{
    /// <summary>How much of the window the menu's rail covers.</summary>
    const float Rail = 180;

    /// <summary>The real seconds until the page rests, on which the player is asked to sign in.</summary>
    const float Rest = 0.5f;

    PlayerFriendsView _street = null!;
    Routine? _question;

    public override Wording Name => "vs_friends";

    public override string Icon => "icons/friends";

    public override IEnumerable<string> Pictures => PlayerFriendsView.Pictures;

    /// <summary>The gifts that wait.</summary>
    public override int CountNotices(MainGameHandler game) => game.giftController.Waiting;

    public override IEnumerator<Wait> Build()
    {
        _street = this.Part("Friends", View.Size.X, View.Size.Y).Object.Add(new PlayerFriendsView(game, Rail));
        yield break;
    }

    /// <summary>Whether the player sees it, or comes back to it from the steps before a match.</summary>
    public bool IsShown { get; private set; }

    public override void ShowPanel()
    {
        IsShown = true;
        _street.Open();
        _question?.Stop();
        _question = Run(AskToSignIn());

        IEnumerator<Wait> AskToSignIn()
        {
            yield return Wait.RealSeconds(Rest);
            if (game.rgVDDataHolder.RGMasterValues.isVsFriendsEnabled) game.facebookController.Offer();
        }
    }

    public override void HidePanel()
    {
        IsShown = false;
        _question?.Stop();
    }
}
