namespace Rimvale.Game;

/// <summary>Opens links to web pages and mails in other programs.</summary>
public static class OutsideLinks
{
    /// <summary>
    /// Opens a link in the player's browser or mail program. If that fails, offers to copy the address, so that the player can use it
    /// elsewhere.
    /// </summary>
    public static void OpenLink(this MainGameHandler game, string link)
    {
        var opening = game.RVNativeHelper.OpenLink(link);
        var steps = game.Run(TellIfUnopened());
        // Lock the button that the player pressed, or impatient clicks would bring the same alert several times.
        game.Host.CurrentAction?.Await(steps);

        IEnumerator<Wait> TellIfUnopened()
        {
            yield return Wait.For(opening);
            if (opening.Result) yield break;
            const string Mail = "mailto:";
            const string Copy = "copy";
            // Don't show the parameters of a page, or the text of a mail, because they can be long.
            var address = link.Split('?')[0];
            if (link.StartsWith(Mail, StringComparison.OrdinalIgnoreCase)) link = address = Uri.UnescapeDataString(address[Mail.Length..]);
            game.CreateAlertAfterMatch(new(new("link_unopened", Parameter: address), [RVConstants.Cancel, new(Copy, "link_copy")], answer =>
            {
                if (answer == Copy) game.Host.Input.Clipboard.Text = link;
            }));
        }
    }
}
