using System.Globalization;

namespace Rimvale.Engine;

/// <summary>A single-line text input.</summary>
public sealed class TextField : Control, IPointerDown, IDrag, IFocusable
{
    const float BlinkSeconds = 1;

    CaretLine _carets = new([], 0);
    int _faces;
    string _text = "";

    /// <summary>The unfinished text of an input method. It is shown at the caret, but isn't part of the text yet.</summary>
    string _composition = "";
    int _caret;
    int _anchor;
    float _dragStart;
    double _shownSince;
    float _scrolled;

    /// <summary>Raised when the player or the game has changed the text, except by <see cref="SetQuietly"/>.</summary>
    public event Action<string>? Changed;

    /// <summary>Raised when the field loses the focus, for example because the player has pressed Enter or Escape.</summary>
    public event Action<string>? Ended;

    /// <summary>
    /// Raised when the player presses Enter. With a handler, the field keeps the focus, as in a chat; without one, Enter ends the input.
    /// </summary>
    public event Action<string>? Entered;

    public required Label Label { get; init; }

    public required Area Caret { get; init; }

    public required TextSelection Selection { get; init; }

    /// <summary>The placeholder, which is shown while the field is empty and doesn't have the focus.</summary>
    public Label? Hint { get; init; }

    /// <summary>The maximum length of typed text, in characters as the player sees them.</summary>
    public int Limit { get; init; } = 200;

    /// <summary>Whether the text is a password: it is shown as dots and can't be copied.</summary>
    public bool IsSecret
    {
        get;
        set
        {
            field = value;
            if (IsActiveInHierarchy) Refresh();
        }
    }

    /// <summary>Returns whether a character can be typed.</summary>
    public Func<char, bool> Takes { get; init; } = static letter => !char.IsControl(letter);

    public string Text
    {
        get => _text;
        set => Set(value, tells: true);
    }

    public bool IsFocused => Host.Focus.Current == this;

    public bool CanFocus => IsEnabled && IsActiveInHierarchy;

    public string SelectedText => _text[SelectionStart..SelectionEnd];

    /// <summary>Whether the caret is visible. While text is selected, it isn't.</summary>
    bool HasCaret => _caret == _anchor || _composition.Length > 0;

    int SelectionStart => Math.Min(_caret, _anchor);

    int SelectionEnd => Math.Max(_caret, _anchor);

    /// <summary>Changes the text without raising <see cref="Changed"/>.</summary>
    public void SetQuietly(string text) => Set(text, tells: false);

    public void Select(int start, int end)
    {
        _anchor = Math.Clamp(start, 0, _text.Length);
        MoveCaret(end, keepsAnchor: true);
    }

    public void SelectAll() => Select(0, _text.Length);

    public void OnPointerDown(Pointer pointer)
    {
        if (!IsEnabled) return;
        // Getting the focus selects the text and scrolls to its end. The player means the letter that was here before.
        var scrolled = _scrolled;
        Host.Focus.Set(this);
        _scrolled = scrolled;
        _dragStart = Host.Input.IsHeld(Key.Shift) ? _carets.PositionOf(_anchor) : PositionOf(pointer);
        OnDrag(pointer);
    }

    public void OnDrag(Pointer pointer)
    {
        if (!IsFocused) return;
        var (start, end) = _carets.FindRange(_dragStart, PositionOf(pointer));
        Select(start, end);
    }

    public bool TryHandle(Stroke stroke)
    {
        if (stroke.Text is { } text)
        {
            Insert(text);
            return true;
        }
        if (stroke.Key == Key.Enter && Entered is not null)
        {
            Entered(_text);
            return true;
        }
        if (stroke.Key is not (Key.Enter or Key.Back)) return Do(stroke);
        Host.Focus.Set(null);
        return true;
    }

    public void FocusChanged(bool hasFocus)
    {
        if (hasFocus) SelectAll();
        else Select(_caret, _caret);
        if (!hasFocus) Ended?.Invoke(_text);
    }

    /// <summary>Returns the upper and the lower end of the caret, in points of the view.</summary>
    internal (Vector2 Top, Vector2 Bottom) FindCaretEnds()
    {
        var (min, max) = (Caret.Min, Caret.Max);
        return (Caret.Object.ToWorld(new(min.X, max.Y)) + View.Size / 2, Caret.Object.ToWorld(min) + View.Size / 2);
    }

    protected override void OnCreated() => Label.Align = Align.Start;

    protected override void OnFrame()
    {
        // Letters that the game's font lacks get their final width when another font is found.
        if (_faces != Faces.Version || _composition != (IsFocused ? Host.Input.Composition : "")) Refresh();
        Caret.Object.IsOn = IsFocused && HasCaret && (Clock.RealNow - _shownSince) % BlinkSeconds < BlinkSeconds / 2;
    }

    protected override void Refresh()
    {
        base.Refresh();
        var isFocused = IsFocused;
        _composition = isFocused ? Host.Input.Composition : "";
        var (text, start, end, at) = (_text, SelectionStart, SelectionEnd, _caret);
        if (_composition.Length > 0)
        {
            // Like typed text, the composition replaces the selection. It is highlighted like one, with the caret at its end.
            text = string.Concat(text.AsSpan(0, start), _composition, text.AsSpan(end));
            at = end = start + _composition.Length;
        }
        Label.Text = Show(text);
        if (Hint is not null) Hint.IsOn = _text.Length == 0 && !isFocused;
        Caret.Object.IsOn = isFocused && HasCaret;
        Selection.Object.IsOn = isFocused && start != end;

        _faces = Faces.Version;
        _carets = Label.FindCarets(text);
        // Draw the caret on the side where the text goes on, so that it doesn't cover the letter that was typed last.
        var side = _carets.IsRightToLeft ? -Caret.Width : 0;
        // Scroll a long text so that the caret stays visible, or its beginning while the field doesn't have the focus.
        var room = Label.Object.Parent!.Get<Area>().Width - Caret.Width;
        var caret = _carets.PositionOf(isFocused ? at : 0) + side;
        _scrolled = Math.Clamp(_scrolled, caret - room, caret);
        _scrolled = Math.Clamp(_scrolled, _carets.Left + side, Math.Max(_carets.Left, _carets.Right - room) + side);
        Label.Object.Get<Area>().Offset = new(-_scrolled, 0);
        Caret.Offset = new(caret - _scrolled + Caret.Width / 2, 0);
        Selection.Object.Get<Area>().Offset = new(-_scrolled, 0);
        _carets.FindParts(start, end, Selection.Parts);
    }

    bool Do(Stroke stroke)
    {
        var keepsAnchor = stroke.HasShift;
        switch (stroke.Key)
        {
            case Key.Left:
                MoveAside(-1, keepsAnchor);
                break;
            case Key.Right:
                MoveAside(1, keepsAnchor);
                break;
            case Key.Home:
                MoveCaret(0, keepsAnchor);
                break;
            case Key.End:
                MoveCaret(_text.Length, keepsAnchor);
                break;
            case Key.Backspace:
                if (_caret == _anchor) _anchor = Before(_caret);
                Insert("");
                break;
            case Key.Delete:
                if (_caret == _anchor) _anchor = After(_caret);
                Insert("");
                break;
            case Key.A when stroke.HasCommand:
                SelectAll();
                break;
            case Key.C when stroke.HasCommand:
                Copy();
                break;
            case Key.X when stroke.HasCommand:
                // A password can't be copied, so don't remove it either.
                if (IsSecret) break;
                Copy();
                Insert("");
                break;
            case Key.V when stroke.HasCommand:
                Insert(Host.Input.Clipboard.Text);
                break;
            default:
                return false;
        }
        return true;
    }

    void Copy()
    {
        if (_caret != _anchor && !IsSecret) Host.Input.Clipboard.Text = SelectedText;
    }

    /// <summary>
    /// Replaces the selection with a text, or with as much of it as <see cref="Limit"/> allows. Characters that can't be typed are left
    /// out.
    /// </summary>
    void Insert(string text)
    {
        var added = string.Concat(text.Where(Takes));
        var room = Limit - new StringInfo(_text.Remove(SelectionStart, SelectionEnd - SelectionStart)).LengthInTextElements;
        var letters = new StringInfo(added);
        if (letters.LengthInTextElements > room) added = room > 0 ? letters.SubstringByTextElements(0, room) : "";

        var start = SelectionStart;
        var changed = string.Concat(_text.AsSpan(0, start), added, _text.AsSpan(SelectionEnd));
        _caret = _anchor = start + added.Length;
        _shownSince = Clock.RealNow;
        if (changed == _text)
        {
            Refresh();
            return;
        }
        _text = changed;
        Refresh();
        Changed?.Invoke(_text);
    }

    void Set(string text, bool tells)
    {
        if (text == _text) return;
        _text = text;
        _caret = _anchor = text.Length;
        if (IsActiveInHierarchy) Refresh();
        if (tells) Changed?.Invoke(text);
    }

    void MoveCaret(int to, bool keepsAnchor)
    {
        _caret = Math.Clamp(to, 0, _text.Length);
        if (!keepsAnchor) _anchor = _caret;
        _shownSince = Clock.RealNow;
        Refresh();
    }

    /// <summary>Moves the caret to the left (-1) or right (1), or to that end of the selection.</summary>
    void MoveAside(int step, bool keepsAnchor)
    {
        if (keepsAnchor || Selection.Parts is not [var first, ..]) MoveCaret(_carets.Move(_caret, step), keepsAnchor);
        else MoveCaret(_carets.IndexAt(step < 0 ? first.Left : Selection.Parts[^1].Right), keepsAnchor: false);
    }

    /// <summary>Returns the position of a pointer in the text, which may be scrolled.</summary>
    float PositionOf(Pointer pointer)
    {
        var line = Label.Object.Parent!;
        return line.ToLocal(pointer.Point).X - line.Get<Area>().Min.X + _scrolled;
    }

    string Show(string text) => IsSecret ? new('•', text.Length) : text;

    int Before(int at)
    {
        var before = 0;
        for (var next = 0; next < at; next = After(next)) before = next;
        return before;
    }

    int After(int at) => at >= _text.Length ? _text.Length : at + StringInfo.GetNextTextElementLength(_text, at);
}
