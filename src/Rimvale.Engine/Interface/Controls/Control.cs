namespace Rimvale.Engine;

/// <summary>An object to which elements of the interface can be added.</summary>
public interface IUIParent
{
    SceneObject Object { get; }
}

/// <summary>An element of the interface that the player can use.</summary>
public abstract class Control : Component, IUIParent
{
    bool _isEnabled = true;

    public Area Area => Object.Get<Area>();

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

    /// <summary>The colour of the object's <see cref="Tint"/>, if it has one, while the control is disabled.</summary>
    public Color FadedTint { get; init; } = new(170, 170, 170);

    protected override void OnSwitchedOn() => Refresh();

    /// <summary>Updates the look to match the state.</summary>
    protected virtual void Refresh()
    {
        if (Object.Find<Tint>() is { } tint) tint.Color = IsEnabled ? Color.White : FadedTint;
    }
}

/// <summary>A control that can have the keyboard focus.</summary>
public interface IFocusable
{
    SceneObject Object { get; }

    bool CanFocus { get; }

    /// <summary>Whether the control only closes its screen. The focus starts on another one if possible.</summary>
    bool IsCloseButton => false;

    /// <summary>Whether most players want to press this control next. The focus starts on it, unless it is costly or final.</summary>
    bool IsMain => false;

    /// <summary>Whether a press costs something or can't be undone. No screen opens with the focus on such a control.</summary>
    bool IsCostlyOrFinal => false;

    /// <summary>
    /// Handles a key or text that was typed while the control has the focus. Returns whether it was used; otherwise the key may move the
    /// focus.
    /// </summary>
    bool TryHandle(Stroke stroke);

    /// <summary>Called when the control gets or loses the focus.</summary>
    void FocusChanged(bool hasFocus) { }
}
