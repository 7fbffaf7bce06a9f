namespace Rimvale.Game;

/// <summary>
/// The round profile picture of a player. It can switch to another player at any time. For a player without a picture it shows a ball on a
/// disc in the player's colour.
/// </summary>
/// <param name="hasEdge">Whether the picture has a dark edge.</param>
public sealed class PlayerFace(MainGameHandler game, float size, bool hasEdge = false) : Component, IUIParent
{
    const float Edge = 8;

    Sprite _disc = null!;
    Sprite _ball = null!;
    Portrait _picture = null!;
    string _shown = "";

    /// <summary>The width and height of the picture, in points.</summary>
    public float Size => size;

    /// <summary>Shows the picture of this game's own player.</summary>
    public void ShowOwn()
    {
        _shown = game.gameSessionManager.UserID;
        Show(game.runTimeInfoHandler.profilePic, game.runTimeInfoHandler.selectedProfileColor);
    }

    public void Show(User user)
    {
        if (user.un == game.gameSessionManager.UserID)
        {
            ShowOwn();
            return;
        }
        _shown = user.un;
        var color = FindColor(user.colour);
        Show(null, color);
        // The picture is available at once, unless it must be downloaded. The game runs the search, because this object may be switched off
        // while the picture flies to another panel.
        if (user.profile_pic is not "") game.Run(new PlayerPictures(game).Find(user.profile_pic, Take));
        else if (user.facebookId is not "") game.fbManager.GetProfilePic(user.facebookId, Take, IsSkipLoggedIn: true);

        void Take(Picture? picture)
        {
            if (picture is not null && !IsDestroyed && _shown == user.un) Show(picture, color);
        }
    }

    /// <summary>Shows a player whose picture is already loaded, or who has none.</summary>
    public void Show(string id, int colour, Picture? picture)
    {
        _shown = id;
        Show(picture, FindColor(colour));
    }

    protected override void OnCreated()
    {
        this.Sized(size, size);
        _disc = this.Picture("portraits/plain", size, size);
        _ball = this.Picture("portraits/ball", size, size);
        _picture = this.Portrait(Host.Art["portraits/ball"], size, hasFrame: false);
        if (hasEdge) this.Picture("kit/round-frame", size + Edge, size + Edge);
    }

    Color FindColor(int place)
    {
        var colors = game.runTimeInfoHandler.profileColors;
        return colors[Math.Clamp(place, 0, colors.Count - 1)];
    }

    void Show(Picture? picture, Color color)
    {
        _disc.Color = color;
        _disc.Object.IsOn = _ball.Object.IsOn = picture is null;
        _picture.Object.IsOn = picture is not null;
        if (picture is not null) _picture.Picture = picture;
    }
}
