using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// A win of the streak, shown as a cloud with the win's prize. Clouds that the balloon has passed have a flame, and the ones ahead of it a
/// large picture of the prize.
/// </summary>
/// <param name="isTaken">Whether the player has claimed the prize for this win in the present period.</param>
public sealed class WinStreakItem(MainGameHandler game, WinStreaksList step, int number, WinStreakItem.Place place, bool isTaken)
    : Component, IUIParent
{
    /// <summary>The position of the cloud relative to the balloon: passed, directly below, or still ahead.</summary>
    public enum Place { Behind, Below, Ahead }

    const float SmallestFlame = 0.88f;
    const float FlameStep = 0.07f;

    static readonly TextStyle PaleStyle = TextStyles.TextOnDark with { Size = 24, Weight = FontWeight.Bold };

    SceneObject? _flame;

    bool IsLast => number == game.winStreak.Steps.Count;

    /// <summary>Animates the flame, so that it lights up.</summary>
    public void Light(float delay)
    {
        if (_flame is null) return;
        var scale = _flame.Scale;
        _flame.Scale = Vector2.Zero;
        _flame.TweenScale(scale, 0.35f).Ease(Easing.OutBack).Delay(delay).InRealTime();
    }

    /// <summary>Animates the flame, so that it goes out.</summary>
    public void GoOut(float delay) => _flame?.TweenScale(0, 0.2f).Ease(Easing.InQuad).Delay(delay).InRealTime();

    protected override void OnCreated()
    {
        switch (place)
        {
            case Place.Behind:
                DrawBehind();
                break;
            case Place.Below:
                AddCloud(game.winStreak.Progress.CanRevive ? "streak/cloud-rain" : "streak/cloud-done", 1.5f);
                break;
            default:
                DrawBefore();
                break;
        }
    }

    void DrawBehind()
    {
        AddCloud("streak/cloud-done", 0.9f);
        if (step.HasReward)
        {
            var (type, id, count) = Codes.SplitRewards(step.Reward).First();
            var prize = game.CommonBoxTextureManager.GetRewardItemSprite(type == SG_REWARD_TYPE.BOX ? id : step.rewardID)!;
            var icon = this.Picture(prize).Sized(50, 50 * prize.Size.Y / prize.Size.X).At(52, 40);
            icon.Alpha = 0.7f;
            if (type != SG_REWARD_TYPE.BOX)
                this.Text(count.ToString(CultureInfo.CurrentCulture), PaleStyle).Sized(80, 30).At(119, 40).Align = Align.Start;
            if (isTaken) this.Picture("kit/done", 28, 28).At(70, 24);
        }
        _flame = this.Picture("icons/flame").At(0, 62).Object;
        _flame.Scale = new(SmallestFlame + FlameStep * (number - 1));
        AddNumber(32);
    }

    void DrawBefore()
    {
        if (IsLast)
        {
            var rays = this.Picture("results/prize-rays").At(0, 110);
            (rays.Object.Scale, rays.Alpha) = (new(1.1f), game.winStreak.Progress.CanRevive ? 0.3f : 0.5f);
            rays.Object.TweenRotation(360, 80).Loop().InRealTime();
        }
        AddCloud("streak/cloud", IsLast ? 1.4f : 1.1f);
        AddNumber(36);
        if (!step.HasReward) return;
        var (type, _, count) = Codes.SplitRewards(step.Reward).First();
        if (type == SG_REWARD_TYPE.BOX)
        {
            QuestRewardItem.Build(this, game, step.Reward, IsLast ? 230 : 190).At(0, IsLast ? 108 : 82);
        }
        else
        {
            this.Picture(game.commonCardResourceManager.GetCoinOrGemIcon(type)!).Sized(104, 104).At(-46, 62);
            this.Text(count.ToString("N0", CultureInfo.CurrentCulture), TextStyles.Button with { Size = 44 }).Sized(160, 56)
                .At(94, 62).Align = Align.Start;
        }
        if (isTaken) this.Picture("kit/done", 48, 48).At(IsLast ? 84 : 60, IsLast ? 190 : 110);
    }

    void AddCloud(string picture, float scale)
    {
        var cloud = this.Picture(picture).Object;
        (cloud.Position, cloud.Scale) = (Vector2.Zero, new(scale));
    }

    void AddNumber(float size) =>
        this.Text(number.ToString(CultureInfo.CurrentCulture), TextStyles.Button with { Size = size }).Sized(80, 48)
            .At(-1, IsLast ? -30 : -14);
}
