namespace Rimvale.Engine;

/// <summary>A control that is either checked or not.</summary>
public sealed class Toggle : Control, IPointerClick, IFocusable
{
    bool _isChecked;

    /// <summary>The player or the game has changed it.</summary>
    public event Action<bool>? Changed;

    /// <summary>What is seen while it is checked.</summary>
    public SceneObject? Checked { get; init; }

    /// <summary>What is seen while it isn't.</summary>
    public SceneObject? Unchecked { get; init; }

    /// <summary>The group of which only one is checked.</summary>
    public ToggleGroup? Group
    {
        get;
        init
        {
            field = value;
            value?.Join(this);
        }
    }

    public bool IsChecked
    {
        get => _isChecked;
        set => Set(value, tells: true);
    }

    public bool CanFocus => IsEnabled && IsActiveInHierarchy;

    /// <summary>Changes it without telling anybody.</summary>
    public void SetQuietly(bool isChecked) => Set(isChecked, tells: false);

    public void OnPointerClick(Pointer pointer) => Press();

    public bool TryHandle(Stroke stroke)
    {
        if (stroke.Key != Key.Enter) return false;
        Press();
        return true;
    }

    void Press()
    {
        if (!IsEnabled || _isChecked && Group is { MustHaveOne: true }) return;
        IsChecked = !_isChecked;
        // Another press does the opposite now.
        Host.Pointers.IgnoreQuickPresses(Object);
    }

    protected override void Refresh()
    {
        base.Refresh();
        if (Checked is not null) Checked.IsOn = _isChecked;
        if (Unchecked is not null) Unchecked.IsOn = !_isChecked;
    }

    protected override void OnDestroyed() => Group?.Leave(this);

    void Set(bool isChecked, bool tells)
    {
        if (isChecked == _isChecked) return;
        _isChecked = isChecked;
        if (IsActiveInHierarchy) Refresh();
        if (isChecked) Group?.UncheckOthers(this, tells);
        if (tells) Changed?.Invoke(isChecked);
    }
}

/// <summary>Toggles of which at most one is checked.</summary>
public sealed class ToggleGroup : Component
{
    readonly List<Toggle> _toggles = [];

    /// <summary>Whether the one that is checked can't be unchecked by itself.</summary>
    public bool MustHaveOne { get; init; } = true;

    public Toggle? Checked => _toggles.Find(static toggle => toggle.IsChecked);

    internal void Join(Toggle toggle) => _toggles.Add(toggle);

    internal void Leave(Toggle toggle) => _toggles.Remove(toggle);

    internal void UncheckOthers(Toggle toggle, bool tells)
    {
        foreach (var other in _toggles.ToArray())
        {
            if (other == toggle) continue;
            if (tells) other.IsChecked = false;
            else other.SetQuietly(false);
        }
    }
}
