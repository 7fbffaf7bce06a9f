namespace Rimvale.Match;

/// <summary>The victim's board is gone, and balls fly through where it was.</summary>
[CardKind(CARD_TYPE.BACKBOARD_GONE)]
public sealed class BackboardGoneFx : CardFx
{
    protected override void Begin(CardContextData? context) => Post.HideWoodenBoard();

    protected override float End()
    {
        Post.ShowWoodenBoard();
        return 0;
    }
}
