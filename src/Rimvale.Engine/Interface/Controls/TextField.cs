using System.Globalization;

namespace Rimvale.Engine;

/// <summary>A single-line text input.</summary>
public sealed class TextField : Control, IPointerDown, IDrag, IFocusable
{
    const float BlinkSeconds = 1;

    // Measures the text up to the caret or another position. It is on no object, so it is never drawn.
    readonly Label _ruler = new();
    string _text = "";
    int _caret;
    int _anchor;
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

    /// <summary>The background of the selected text.</summary>
    public required Area Selection { get; init; }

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
        Host.Focus.Set(this);
        MoveCaret(LetterAt(pointer), keepsAnchor: Host.Input.IsHeld(Key.Shift));
    }

    public void OnDrag(Pointer pointer)
    {
        if (IsFocused) MoveCaret(LetterAt(pointer), keepsAnchor: true);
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

    protected override void OnCreated() => Label.Align = Align.Start;

    protected override void OnFrame()
    {
        if (IsFocused) Caret.Object.IsOn = (Clock.RealNow - _shownSince) % BlinkSeconds < BlinkSeconds / 2;
    }

    protected override void Refresh()
    {
        base.Refresh();
        var isFocused = IsFocused;
        Label.Text = Show(_text);
        if (Hint is not null) Hint.IsOn = _text.Length == 0 && !isFocused;
        Caret.Object.IsOn = isFocused;
        Selection.Object.IsOn = isFocused && _caret != _anchor;

        // Scroll a long text so that the caret stays visible.
        var room = Label.Object.Parent!.Get<Area>().Width - Caret.Width;
        var caret = WidthOf(_caret);
        if (!isFocused) _scrolled = 0;
        else _scrolled = Math.Clamp(_scrolled, Math.Max(0, caret - room), caret);
        Label.Object.Get<Area>().Offset = new(-_scrolled, 0);
        Caret.Offset = new(caret - _scrolled + Caret.Width / 2, 0);
        var start = WidthOf(SelectionStart);
        Selection.Width = WidthOf(SelectionEnd) - start;
        Selection.Offset = new(start - _scrolled, 0);
    }

    bool Do(Stroke stroke)
    {
        var keepsAnchor = stroke.HasShift;
        switch (stroke.Key)
        {
            case Key.Left:
                MoveCaret(_caret != _anchor && !keepsAnchor ? SelectionStart : Before(_caret), keepsAnchor);
                break;
            case Key.Right:
                MoveCaret(_caret != _anchor && !keepsAnchor ? SelectionEnd : After(_caret), keepsAnchor);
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

    int LetterAt(Pointer pointer)
    {
        var x = Label.Object.Parent!.ToLocal(pointer.Point).X - Label.Object.Parent!.Get<Area>().Min.X + _scrolled;
        var letter = 0;
        // The caret goes to the nearer side of the letter that was touched.
        for (var next = After(0); letter < _text.Length; next = After(next))
        {
            if (x < (WidthOf(letter) + WidthOf(next)) / 2) break;
            letter = next;
        }
        return letter;
    }

    /// <summary>Returns the width of the text before a character.</summary>
    float WidthOf(int letters)
    {
        // Trailing spaces have no measured width, so measure with a "|" after them.
        return Measure(letters) - Measure(0);

        float Measure(int length)
        {
            _ruler.Style = Label.Style;
            _ruler.SetText($"{Show(_text[..length])}|");
            return _ruler.Measure().X;
        }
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
