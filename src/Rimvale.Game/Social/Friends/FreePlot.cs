namespace Rimvale.Game;

/// <summary>The free plot at the end of the street of friends. Its button copies a link with which somebody can become a friend.</summary>
sealed class FreePlot(MainGameHandler game) : Component, IUIParent
{
    static readonly TextStyle Words = TextStyles.TextOnDark with { Weight = FontWeight.SemiBold, Fill = Color.FromHex("#D9CCF7") };

    Area _plot = null!;

    public void Rise(float delay) => FriendVsFriendItem.Rise(_plot, delay);

    protected override void OnCreated()
    {
        this.Sized(FriendVsFriendItem.Width, FriendVsFriendItem.Height);
        _plot = this.Part("Ground").At(0, FriendVsFriendItem.Foot);
        _plot.Picture("friends/plot").Object.Position = new(0, 4);
        _plot.Picture("icons/plus", 120, 120).At(0, 448);
        var coins = game.rgVDDataHolder.RGMasterValues.Fb_friend_JoinCost;
        _plot.Paragraph(coins > 0 ? new Wording("get_coins_for_each_fb", Parameter: coins) : "friends_plot", 150, 80, Words).At(0, 300);
        _plot.SecondaryButton("friends_invite", game.rVDeeplinkManager.ShareFriendRequestWithPublicUrl).Sized(208, 84).At(0, 158);
    }
}
