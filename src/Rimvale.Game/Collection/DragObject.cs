namespace Rimvale.Game;

/// <summary>
/// A card that waits for a slot in the deck. It hovers until the player taps a slot or drags the card to one. A tap on the card itself
/// cancels.
/// </summary>
/// <param name="moved">Called with the pointer's position while the card is dragged.</param>
/// <param name="dropped">Called with the position where the card is dropped. Returns false if the card must go on waiting.</param>
/// <param name="cancelled">Called when the player taps the card or its cross.</param>
sealed class DragObject(MainGameHandler game, CardModel card, Action<Vector2> moved, Func<Vector2, bool> dropped, Action cancelled)
    : Component, IUIParent, IDragBegin, IDrag, IDragEnd, IPointerClick
{
    const float Size = 0.86f;

    Label _question = null!;
    Tween? _hover;
    Vector2 _rest;
    Vector2 _offset;

    public CardModel Card => card;

    public static DragObject Build(IUIParent on, DragObject card, Vector2 place)
    {
        var area = on.Part("Waiting", CardPicture.Width * Size, CardPicture.Height * Size);
        area.Object.Position = place;
        area.TakesTouches = true;
        return area.Object.Add(card);
    }

    public void OnPointerClick(Pointer pointer)
    {
        // The end of a drag is reported as a click, too.
        if (!pointer.IsDragging) cancelled();
    }

    public void OnDragBegin(Pointer pointer)
    {
        _hover?.Stop();
        _offset = Object.WorldPosition - pointer.Start;
        // The question below the card would cover the slots.
        _question.Object.IsOn = false;
        Object.TweenScale(0.8f, 0.12f).InRealTime();
    }

    public void OnDrag(Pointer pointer)
    {
        Object.WorldPosition = pointer.Point + _offset;
        moved(pointer.Point);
    }

    public void OnDragEnd(Pointer pointer)
    {
        if (dropped(pointer.Point)) return;
        _question.Object.IsOn = true;
        Object.TweenPosition(_rest, 0.25f).Ease(Easing.OutBack).InRealTime().Then(Hover);
        Object.TweenScale(1, 0.2f).InRealTime();
    }

    protected override void OnCreated()
    {
        _rest = Object.Position;
        var glow = this.Picture("match/card-glow");
        glow.Object.Scale = new(1.85f * Size);
        CardPicture.Build(this, game, card).WithState().Object.Scale = new(Size);
        this.RoundButton("icons/cross", "danger", cancelled).AtTopRight(-30, -30).IsCloseButton = true;
        _question = this.Words("deck_where", TextStyles.TextOnDark with { Weight = FontWeight.Bold }).Sized(500, 44)
            .At(0, -CardPicture.Height * Size / 2 - 34);
        Object.Scale = new(0.7f);
        Object.TweenScale(1, 0.25f).Ease(Easing.OutBack).InRealTime();
        Hover();
    }

    void Hover()
    {
        if (!IsActiveInHierarchy) return;
        Object.Position = _rest;
        _hover = Object.TweenPosition(_rest + new Vector2(0, 12), 0.9f).Ease(Easing.InOutQuad).BackAndForth().InRealTime();
    }
}
