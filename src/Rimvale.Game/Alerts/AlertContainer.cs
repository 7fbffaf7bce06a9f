namespace Rimvale.Game;

/// <summary>
/// A message or question that the player must close or answer before they go on. For example:
/// <c>new("Alert_Want_To_Quit", ["no", "yes"], answer => …)</c>.
/// </summary>
/// <param name="Description">The alert's text.</param>
/// <param name="Buttons">The answers to choose from. If there are none, the player can only close the alert.</param>
/// <param name="CallBack">
/// Called once with the id of the pressed button. If the player closes the alert without pressing one, the answer is that of the back key,
/// or "close" without buttons. If the game closes it, the answer is "OnForceClose".
/// </param>
public sealed record AlertContainer(Wording Description, IReadOnlyList<AlertButton> Buttons, Action<string>? CallBack = null) : IPending
{
    public enum Priority { Normal, High }

    public AlertContainer(Wording description) : this(description, [])
    {
    }

    public Wording Title { get; init; } = RVConstants.Alert;

    /// <summary>
    /// The id of the button that the back key stands for. By default, this is the button with the id "cancel" or "no". If there is none,
    /// the player must choose a button.
    /// </summary>
    public string? BackAnswer
    {
        get => field ?? Find(RVConstants.Cancel) ?? Find(RVConstants.No);
        init;
    }

    /// <summary>
    /// An alert of high priority closes the shown alert and all waiting ones, unless the shown one has high priority too.
    /// </summary>
    public Priority priority { get; init; }

    /// <summary>
    /// Identifies the alert, whatever its text. <see cref="RVConstants.Alert_No_internet"/> is reported to analytics, and its panel gets a
    /// picture.
    /// </summary>
    public string AnalyticsId { get; init; } = Description.Text;

    /// <summary>
    /// Called with the id of the pressed button, while the alert is still open. Use it to save a decision at once: the program may end
    /// before <see cref="CallBack"/> is called.
    /// </summary>
    public Action<string>? Pressed { get; init; }

    /// <summary>Returns whether the alert still applies. Once it returns false, the alert closes by itself.</summary>
    public Func<bool>? IsStillValid { get; init; }

    /// <summary>The real seconds after which the alert closes by itself. By default, it waits for the player.</summary>
    public double Seconds { get; init; } = double.PositiveInfinity;

    /// <summary>
    /// Adds something to the alert's panel or around it, such as the face of the player who asks. It can also move the panel.
    /// </summary>
    public Action<IUIParent, Area>? Decorate { get; init; }

    /// <summary>
    /// Whether the alert was answered, and everything that the answer started has finished. Also true if the game has reloaded meanwhile.
    /// </summary>
    public bool IsDone { get; internal set; }

    /// <summary>Returns whether the panels of both alerts would look and work the same, except for what the answers do.</summary>
    public bool LooksLike(AlertContainer other) =>
        (Title, Description, AnalyticsId, BackAnswer, priority)
            == (other.Title, other.Description, other.AnalyticsId, other.BackAnswer, other.priority)
        && Buttons.SequenceEqual(other.Buttons) && (Pressed, other.Pressed, Decorate, other.Decorate) is (null, null, null, null);

    string? Find(string answer) => Buttons.Any(button => button.Id == answer) ? answer : null;
}

/// <summary>A button of an alert.</summary>
/// <param name="Id">The answer that is passed to the alert's callback. It also decides the button's colour.</param>
/// <param name="Label">The button's text.</param>
/// <param name="Icon">An image before the text, such as the gem of a price.</param>
public sealed record AlertButton(string Id, Wording Label, string? Icon = null)
{
    public static implicit operator AlertButton(string id) => new(id, id);
}
