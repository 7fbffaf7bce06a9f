namespace Rimvale.Engine;

/// <summary>Something that parts of the interface can be built on.</summary>
public interface IUIParent
{
    SceneObject Object { get; }
}

/// <summary>A part of the interface that the player can do something with.</summary>
public abstract class Control : Component, IUIParent
{
    bool _isEnabled = true;

    public Area Area => Object.Get<Area>();

    /// <summary>Whether it can be used now.</summary>
    public bool IsEnabled
    {
        get => _isEnabled;
        set
        {
            if (value == _isEnabled) return;
            _isEnabled = value;
            if (IsActiveInHierarchy) Refresh();
        }
    }

    /// <summary>The light in which it stands while it can't be used, if there is a <see cref="Tint"/>.</summary>
    public Color FadedTint { get; init; } = new(170, 170, 170);

    protected override void OnSwitchedOn() => Refresh();

    /// <summary>Brings the look up to date with the state.</summary>
    protected virtual void Refresh()
    {
        if (Object.Find<Tint>() is { } tint) tint.Color = IsEnabled ? Color.White : FadedTint;
    }
}

/// <summary>A control that the keyboard can reach.</summary>
public interface IFocusable
{
    SceneObject Object { get; }

    bool CanFocus { get; }

    /// <summary>Whether it only leads out of what it lies on, so that the focus begins elsewhere there.</summary>
    bool IsCloseButton => false;

    /// <summary>Whether it is what most players want to press next, so that the focus begins there.</summary>
    bool IsMain => false;

    /// <summary>Whether a press costs something or can't be undone. No screen opens with the focus on such a control.</summary>
    bool IsCostlyOrFinal => false;

    /// <summary>Something was typed on it. Answers whether that was for the control; otherwise it may move the focus on.</summary>
    bool TryHandle(Stroke stroke);

    /// <summary>The focus has come or gone.</summary>
    void FocusChanged(bool hasFocus) { }
}
