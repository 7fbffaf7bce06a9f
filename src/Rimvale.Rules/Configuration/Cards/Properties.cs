namespace Rimvale.Rules;

public enum STATSICONS
{
    THREE_POINT_RANGE, BALL_RESPAWN_SPEED, LOAD_TIME, DURATION, SCORE_MODIFIER, SCORE_MULTIPLIER, POINT_SUBSTRACT, BANK_SHOT_MODIFIER,
    STREAK_MODIFIER, POINT_DRAIN, SWISH_MODIFIER, EFFECTIVENESS, ARC_DRAW_LENGTH, NONE,
}

/// <summary>A value of a ball or of a card's level, as the stat views list it.</summary>
public sealed record Properties
{
    public string key { get; set; } = "";
    public string value { get; set; } = "0";

    /// <summary>A stat bar's level, or a text shown with the value.</summary>
    public string infoValue { get; set; } = "0";

    public STATSICONS statsIcons { get; set; } = STATSICONS.NONE;
}
