namespace Rimvale.Game;

/// <summary>The round face of a player in a list, which can become another one's at any time.</summary>
/// <param name="hasEdge">Whether it has a dark edge of its own.</param>
public sealed class PlayerFace(MainGameHandler game, float size, bool hasEdge = true) : Component, IPlace
{
    const float Edge = 8;

    Sprite _disc = null!;
    Sprite _ball = null!;
    Sprite _picture = null!;
    string _shown = "";

    /// <summary>Its width in points.</summary>
    public float Size => size;

    public void Show(User user)
    {
        var run = game.runTimeInfoHandler;
        var isOwn = user.un == game.gameSessionManager.UserID;
        _disc.Color = isOwn ? run.selectedProfileColor : run.profileColors[Math.Clamp(user.colour, 0, run.profileColors.Count - 1)];
        _shown = user.un;
        Show(isOwn ? run.profilePic : null);
        // It is there at once, unless it has to come from the server.
        if (!isOwn && user.profile_pic is not "") Run(new BotPictures(game).Find(user.profile_pic, picture =>
        {
            if (_shown == user.un) Show(picture);
        }));
    }

    protected override void OnCreated()
    {
        this.Sized(size, size);
        _disc = this.Picture("portraits/plain", size, size);
        _ball = this.Picture("portraits/ball", size, size);
        _picture = this.Picture("portraits/ball", size, size);
        if (hasEdge) this.Picture("kit/round-frame", size + Edge, size + Edge);
    }

    void Show(Picture? picture)
    {
        _disc.Object.IsOn = _ball.Object.IsOn = picture is null;
        _picture.Object.IsOn = picture is not null;
        if (picture is not null) _picture.Picture = picture;
    }
}
