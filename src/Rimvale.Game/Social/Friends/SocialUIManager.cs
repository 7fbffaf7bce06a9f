namespace Rimvale.Game;

/// <summary>The tab with the player's friends.</summary>
public sealed class SocialUIManager : SocialTab
{
    /// <summary>The width at the left of the window that the menu's rail covers.</summary>
    const float Rail = 180;

    /// <summary>
    /// The delay between the opening of the page and the offer to sign in, in real seconds. By then, the page has stopped moving.
    /// </summary>
    const float Rest = 0.5f;

    PlayerFriendsView _street = null!;
    Routine? _question;

    public override Wording Name => "vs_friends";

    public override string Icon => "icons/friends";

    public override IEnumerable<string> Pictures => PlayerFriendsView.Pictures;

    /// <summary>Returns the number of gifts that the player can take.</summary>
    public override int CountNotices(MainGameHandler game) => game.giftController.Waiting;

    public override IEnumerator<Wait> Build()
    {
        _street = this.Part("Friends", View.Size.X, View.Size.Y).Object.Add(new PlayerFriendsView(game, Rail));
        yield break;
    }

    /// <summary>Whether the tab is open. This is also true while the steps before a match cover the tab.</summary>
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
