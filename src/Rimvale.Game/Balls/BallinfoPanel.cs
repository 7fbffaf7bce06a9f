using System.Globalization;

namespace Rimvale.Game;

/// <summary>All about a ball: what it is like, how many the player has, and where there are more.</summary>
/// <param name="ball">The ball.</param>
/// <param name="select">Chooses it; none where there is nothing to choose, or it is chosen already.</param>
public sealed class BallinfoPanel(BallModel ball, Action? select = null) : VaziRiza
{
    static readonly TextStyle Quiet = TextStyles.Text with { Fill = Color.FromHex("#55607F") };

    public override bool dismissPopupWithoutsideTouch => true;

    protected override void OnCreated()
    {
        var panel = this.Panel(Wording.Plain(ball.Name), 900, 560, OnClose).At(0, 0);
        var color = CommonCardResourceManager.GetcolorType(ball.ballTypeEnum);
        var picture = panel.Part("Ball", 300, 360).At(-260, -10);
        picture.Picture("kit/shelf-tag").Sized(220, 44).At(0, -172).Color = ball.ballTypeEnum == CARD_BALL_TYPE.DEFAULT ? Palette.Mist : color;
        picture.Words($"rarity_{ball.ballTypeEnum.ToString().ToLowerInvariant()}", TextStyles.Text with { Size = 24, Weight = FontWeight.Bold }).Sized(200, 36).At(0, -171);
        BallPicture.Draw(picture, ball.BallID, 260);
        panel.Paragraph(Wording.Plain(ball.Description), 460, 110, Quiet).At(160, 130);
        BallStats.Build(panel).At(160, 6).Show(ball);
        var count = game.gameSessionManager.GetBallCardCount(ball.BallID);
        var isEndless = ball.BallID == BallItem.Classic;
        var isOwned = isEndless || count > 0;
        if (isOwned)
        {
            var left = isEndless ? "ball_endless" : new Wording("you_have", Parameter: count.ToString(CultureInfo.CurrentCulture));
            panel.Words(left, TextStyles.Text with { Weight = FontWeight.Bold }).Sized(460, 40).At(160, -92);
        }
        if (select is not null && isOwned) panel.ConfirmButton("select", Select).Sized(260, 96).At(160, -180);
        else if (!isEndless) panel.Words(new("ball_found", Parameter: FirstCourt + 1), Quiet).Sized(460, 40).At(160, -150);
    }

    /// <summary>The first court whose boxes have it, from 0.</summary>
    int FirstCourt => WagerGateWayInfo.GetStageItemInfo(game.rgVDDataHolder.itemListInfo, Codes.Qualify(VDConstants.BALLS_CATEORY, ball.BallID))?.Index ?? 0;

    void Select()
    {
        select!();
        OnClose();
    }
}
