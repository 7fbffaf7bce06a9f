namespace Rimvale.Game;

/// <summary>The card that waits for its place in the deck. It hovers until one is tapped, or it is drawn there; a tap on it lets it go.</summary>
/// <param name="moved">Hears where it is held.</param>
/// <param name="dropped">Hears where it was let go, and answers whether it waits no longer.</param>
/// <param name="cancelled">The player thought better of it.</param>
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
        // Where a finger lets go of it is a click, too.
        if (!pointer.IsDragging) cancelled();
    }

    public void OnDragBegin(Pointer pointer)
    {
        _hover?.Stop();
        _offset = Object.WorldPosition - pointer.Start;
        // It would lie over the places.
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
