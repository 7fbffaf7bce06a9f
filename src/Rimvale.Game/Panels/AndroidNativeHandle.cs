namespace Rimvale.Game;

/// <summary>
/// The back stack: the handlers for the back key, such as those that close the open panels. The key calls the topmost handler.
/// </summary>
public sealed class AndroidNativeHandle(Holds holds) : Component
{
    readonly List<BackContainer> callBacks = [];

    /// <summary>
    /// Adds a handler to the back stack. If the panel's name is on the stack already, the handler joins the one there.
    /// </summary>
    /// <param name="panelName">The name of the panel.</param>
    /// <param name="handler">Called once, when the player goes back. The handler is off the stack by then.</param>
    /// <param name="order">The order of the panel's canvas. Panels on a higher canvas are closed first, even if they were opened
    /// earlier.</param>
    /// <returns>The handler's entry. Dispose it to take the handler off the stack.</returns>
    public BackEntry Subscribe(string panelName, Action handler, int order = 0)
    {
        var container = callBacks.Find(container => container.panelName == panelName);
        if (container is null)
        {
            container = new(panelName, order);
            callBacks.Insert(callBacks.FindLastIndex(other => other.Order <= order) + 1, container);
        }
        var entry = new BackEntry(this, container, handler);
        container.callBacks.Add(entry);
        return entry;
    }

    /// <summary>Whether there is no handler on the back stack.</summary>
    public bool IsEmpty => callBacks is [];

    public bool ContainsEvent(string panelName) => callBacks.Exists(container => container.panelName == panelName);

    /// <summary>Goes one step back. Returns false if the back stack is empty or the back key is locked.</summary>
    public bool OnBackButtonAction()
    {
        if (holds.lockBackBtnAction.IsTaken || callBacks is not [.., var top]) return false;
        callBacks.Remove(top);
        foreach (var entry in top.callBacks) entry.Handler();
        return true;
    }

    /// <summary>Goes back once for each panel name that is on the back stack now.</summary>
    public void CloseAllPopups()
    {
        for (var left = callBacks.Count; left > 0; left--) OnBackButtonAction();
    }

    protected override void OnFrame()
    {
        if (Host.Focus.WentBack) OnBackButtonAction();
    }

    internal void Remove(BackEntry entry)
    {
        // If the back key is calling this entry's handler right now, its container is already off the stack.
        if (!callBacks.Contains(entry.Container)) return;
        entry.Container.callBacks.Remove(entry);
        if (entry.Container.callBacks is []) callBacks.Remove(entry.Container);
    }

    internal bool Has(BackEntry entry) => callBacks.Contains(entry.Container) && entry.Container.callBacks.Contains(entry);
}

/// <summary>All handlers with the same panel name. The back key calls them together.</summary>
sealed record BackContainer(string panelName, int Order)
{
    public List<BackEntry> callBacks { get; } = [];
}

/// <summary>A handler on the back stack. Disposing it takes the handler off.</summary>
public sealed class BackEntry : IDisposable
{
    readonly AndroidNativeHandle _handle;

    internal BackEntry(AndroidNativeHandle handle, BackContainer container, Action handler) =>
        (_handle, Container, Handler) = (handle, container, handler);

    /// <summary>Whether the handler is still on the back stack.</summary>
    public bool IsWaiting => _handle.Has(this);

    internal BackContainer Container { get; }

    internal Action Handler { get; }

    public void Dispose() => _handle.Remove(this);
}
