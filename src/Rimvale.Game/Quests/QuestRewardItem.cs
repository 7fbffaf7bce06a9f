using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// A picture of a reward, 150 × 150 points before scaling. All rewards but boxes show their amount. A click on a box, a card or a ball
/// opens its details.
/// </summary>
public sealed class QuestRewardItem(MainGameHandler game, SG_REWARD_TYPE type, string id, int count) : Component, IUIParent
{
    public const float Size = 150;

    const float IconSize = 128;

    static readonly TextStyle AmountStyle = TextStyles.Button with { Size = 40 };

    /// <summary>
    /// The difficulty of the challenge that gives this reward, or null if none does. It affects what boxes contain, and what their details
    /// show.
    /// </summary>
    public CHALLENGE_MODETYPE? Challenge { get; init; }

    /// <summary>Adds the first two rewards of a list. If there are two, they are smaller and side by side.</summary>
    /// <param name="rewards">The codes of the rewards, such as "oc2-o1-100,oc23-o277-1".</param>
    /// <param name="size">The width and height of a single reward, in points.</param>
    public static Area Build(IUIParent on, MainGameHandler game, string rewards, float size,
        CHALLENGE_MODETYPE? challenge = null)
    {
        const float Apart = 0.36f;
        var place = on.Part("Rewards", size, size);
        var shown = Codes.SplitRewards(rewards).Take(2).ToList();
        for (var i = 0; i < shown.Count; i++)
        {
            var item = place.Part($"{shown[i].Type}", Size, Size).At(shown.Count == 1 ? 0 : (2 * i - 1) * Apart * size, 0);
            item.Object.Scale = new(size / Size * (shown.Count == 1 ? 1 : 0.7f));
            item.Object.Add(new QuestRewardItem(game, shown[i].Type, shown[i].Id, shown[i].Count) { Challenge = challenge });
        }
        return place;
    }

    protected override void OnCreated()
    {
        switch (type)
        {
            case SG_REWARD_TYPE.COINS or SG_REWARD_TYPE.CASH or SG_REWARD_TYPE.TICKET:
                this.Picture(game.commonCardResourceManager.GetCoinOrGemIcon(type)!).Sized(IconSize, IconSize).At(0, 0);
                break;
            case SG_REWARD_TYPE.BOX:
                DrawBox();
                break;
            case SG_REWARD_TYPE.CARD when game.rgVDDataHolder.GetCardItemWithID(id) is { } card:
                var face = SelectedCard.Build(this, card, game).Object;
                (face.Scale, face.Rotation) = (new(0.8f), 6);
                break;
            case SG_REWARD_TYPE.BALL:
                BallPicture.Build(this, id, IconSize * 0.9f);
                break;
        }
        if (type != SG_REWARD_TYPE.BOX) AddAmount();
        if (type is SG_REWARD_TYPE.BOX or SG_REWARD_TYPE.CARD or SG_REWARD_TYPE.BALL) Object.Get<Area>().MakeButton(ShowDetails);
    }

    void DrawBox()
    {
        var look = game.CommonBoxTextureManager.GetBoxMaterialInfo(id);
        var box = this.Picture($"boxes/{look.Name}");
        box.Object.Scale = new(0.91f * look.SlotScale);
        var area = box.Object.Get<Area>();
        // The image's pivot is at the bottom of the box. Move the box so that it is centred.
        box.Object.Position = -area.Center * box.Object.Scale;
    }

    void AddAmount()
    {
        var number = count.ToString("N0", CultureInfo.CurrentCulture);
        var amount = this.Text(type is SG_REWARD_TYPE.CARD or SG_REWARD_TYPE.BALL ? $"×{number}" : number, AmountStyle)
            .Sized(Size, 52).At(-4, -44);
        amount.Align = Align.End;
        amount.Object.Order = 100;
    }

    void ShowDetails()
    {
        if (type == SG_REWARD_TYPE.BOX)
            game.OpenPanel(new BoxInfoUIHandler(id, game.Courts.Highest!.ID, Object) { Challenge = Challenge });
        else if (type == SG_REWARD_TYPE.CARD && game.rgVDDataHolder.GetCardItemWithID(id) is { } card)
            game.OpenPanel(new CardInfoPanel(card, Object));
        else if (game.rgVDDataHolder.GetBallItemWithID(id) is { } ball) game.OpenPanel(new BallinfoPanel(ball, from: Object));
    }
}
