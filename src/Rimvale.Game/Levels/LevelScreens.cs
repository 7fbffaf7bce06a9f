using System.Globalization;

namespace Rimvale.Game;

/// <summary>A screen to try out the levels of <see cref="RLevel"/>. It shows their stars and which of them are unlocked.</summary>
public sealed class RLevelManager : Component
{
    const string NoConfiguration = "Please set active configuration";

    RLevel? _levels;

    /// <summary>A label for each level.</summary>
    public required IReadOnlyList<Label> Stars { get; init; }

    /// <inheritdoc cref="Stars"/>
    public required IReadOnlyList<Label> UnlockStatus { get; init; }

    public int Coins { get; set; }

    public bool HaveActiveConfiguration => _levels is { CheckHaveActiveConfig: true };

    /// <exception cref="InvalidOperationException">No list of levels is active.</exception>
    public RLevel Levels => HaveActiveConfiguration ? _levels! : throw new InvalidOperationException(NoConfiguration);

    /// <summary>Loads a level if it is unlocked.</summary>
    public void LoadLevel(string identifier)
    {
        if (Levels.GetLockStatus(identifier) == 1) Levels.LoadLevel(identifier);
        else Log.Info(Coins < Levels.UnLockPrice(identifier) ? "You dont have enough Coins" : "You need to unlock the level");
    }

    /// <summary>Gives the current level the number of stars that was entered, and unlocks the next level.</summary>
    public void SetStars(TextField input)
    {
        if (!int.TryParse(input.Text, CultureInfo.InvariantCulture, out var stars)) return;
        Levels.SetStars(Levels.GetCurrentLevel(), stars);
        if (Levels.FindNext() is { } next) Levels.UnLockLevel(next.LevelIdentifier);
        Show();
    }

    protected override void OnStarted()
    {
        _levels = new(Host);
        if (HaveActiveConfiguration) Show();
        else Log.Error(NoConfiguration);
    }

    void Show()
    {
        foreach (var (level, stars, status) in Levels.Levels.Zip(Stars, UnlockStatus))
        {
            stars.Text = $"Stars {Levels.GetStars(level.LevelIdentifier)}";
            status.Text = Levels.GetLockStatus(level.LevelIdentifier) == 1 ? "Unlocked" : "Locked";
        }
    }
}

/// <summary>The screen that is shown before a level. After two seconds, it loads the level.</summary>
public sealed class LoadingScene : Component
{
    protected override void OnStarted()
    {
        Run(Open());

        IEnumerator<Wait> Open()
        {
            yield return Wait.Seconds(2);
            var levels = new RLevel(Host);
            levels.LoadLevelWithOutLoading(levels.GetCurrentLevel());
        }
    }
}

/// <summary>The screen that introduces the opponents of a level.</summary>
public sealed class LevelStartScreen : Component
{
    /// <summary>The names that the opponent's team can have in each league.</summary>
    static readonly string[][] Clubs =
    [
        ["Harbour Gulls", "Mill Race Owls"],
        ["Summit Goats"],
        ["Lantern Street Foxes", "Quarry Marmots"],
        ["Clock Tower Cats", "Gondola Nine", "Lighthouse Keepers"],
    ];

    public required Label OpponentTeam { get; init; }

    public required Label Coins { get; init; }

    public required Label OpponentCoins { get; init; }

    public void UpdateOpponentTeamnName(int league) => OpponentTeam.Text = Clubs[league][Host.Random.Next(Clubs[league].Length)];

    public void DeductCoins() => Coins.Text = OpponentCoins.Text = "0";
}
