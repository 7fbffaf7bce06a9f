using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The possible contents of a box. The front shows the amounts, with a field for each kind of content. The back shows the chances of the
/// maximum amounts and of rare items.
/// </summary>
/// <param name="info">The amounts and chances to show.</param>
/// <param name="isRoomy">Whether the fields can be taller, because there is no line about the league's bonus below them.</param>
sealed class BoxOdds(Vd_RewardBoxInfo info, bool isRoomy) : Component, IUIParent
{
    const float Middle = 240;
    const float Top = 324;
    const float Gap = 16;
    const float FieldHeight = 160;
    const float RoomyFieldHeight = 196;
    const float TurnSeconds = 0.12f;

    static readonly Color FieldColor = Color.FromHex("#F5EAD8");
    static readonly Color FieldLip = Color.FromHex("#E6D8C2");
    static readonly TextStyle Amount = TextStyles.Text with { Size = 38, Weight = FontWeight.Bold };
    static readonly TextStyle Bold = TextStyles.Text with { Size = 26, Weight = FontWeight.Bold };
    static readonly TextStyle Chance = TextStyles.Heading with { Size = 30, OutlineWidth = 5, ShadowDrop = 3 };

    SceneObject _contents = null!;
    SceneObject _chances = null!;

    public bool ShowsChances { get; private set; }

    public static BoxOdds Build(Area on, Vd_RewardBoxInfo info, bool isRoomy) =>
        on.Part("Odds").At(Middle, 0).Object.Add(new BoxOdds(info, isRoomy));

    public void Turn(bool showsChances)
    {
        ShowsChances = showsChances;
        var (old, next) = showsChances ? (_contents, _chances) : (_chances, _contents);
        next.Scale = new(0, 1);
        old.TweenScale(new Vector2(0, 1), TurnSeconds).Ease(Easing.InQuad).InRealTime()
            .Then(() => next.TweenScale(1, TurnSeconds).Ease(Easing.OutQuad).InRealTime());
    }

    protected override void OnCreated()
    {
        var things = new List<Thing>();
        Add("icons/coin", "box_coins", info.coinsStartRange, info.coinsEndRange, info.chanceForMaxCoins);
        Add("icons/gem", "box_gems", info.gemsStargeRange, info.gemsEndRange, info.chanceForMaxGems);
        Add("icons/copies", "box_cards", info.cardsStartRange, info.cardsEndRange, info.chanceForMaxCards,
            info.cardRarityPercentage_R, info.cardRarityPercentage_E + info.cardRarityPercentage_L,
            info.chanceForRareCard, info.chanceForEpicCard, info.chanceForLegendaryCard);
        Add("", "box_balls", info.ballsStartRange, info.ballsEndRange, info.chanceForMaxBalls,
            info.ballRarityPercentage_R, info.ballRarityPercentage_E + info.ballRarityPercentage_L,
            info.chanceForRareBall, info.chanceForEpicBall, info.chanceForLegendaryBall);

        var contents = this.Part("Contents");
        for (var i = 0; i < things.Count; i++) AddField(contents, things[i], i, things.Count);
        _contents = contents.Object;
        var chances = this.Part("Chances");
        AddChances(chances, things);
        _chances = chances.Object;
        _chances.Scale = new(0, 1);

        // Leave out kinds that the box never contains.
        void Add(string icon, string words, string? from, string? to, string? chance, float rare = 0, float epic = 0, params float[] odds)
        {
            if (Read(to) > 0) things.Add(new(icon, words, Read(from), Read(to), WriteChance(chance), rare, epic, odds));
        }
    }

    static long Read(string? number) => float.TryParse(number, CultureInfo.InvariantCulture, out var amount) ? (long)amount : 0;

    /// <summary>
    /// Converts a chance, such as "12.5% ", to the number format of the player's language. A chance of 0 was rounded down, so it becomes
    /// "&lt;0.1%".
    /// </summary>
    static string WriteChance(string? chance) => float.TryParse(chance?.TrimEnd('%', ' '), CultureInfo.InvariantCulture, out var percent)
        ? percent == 0 ? $"<{0.1f.ToString(CultureInfo.CurrentCulture)}%" : $"{percent.ToString("0.#", CultureInfo.CurrentCulture)}%"
        : "";

    static string Write(long number) => number.ToString("N0", CultureInfo.CurrentCulture);

    static Area AddPlate(Area on, float width, float height, float x, float y)
    {
        var field = on.Part("Field", width, height).At(x, y);
        field.Picture("kit/field").Filling().Color = FieldLip;
        field.Picture("kit/field").Filling(bottom: 5).Color = FieldColor;
        return field;
    }

    static void AddIcon(Area on, Thing thing, float size, float x, float y)
    {
        if (thing.Icon is "") BallPicture.Build(on.Part("Ball", size, size).At(x, y), BallItem.Classic, size * 0.84f);
        else on.Picture(thing.Icon, size, size).At(x, y);
    }

    void AddField(Area on, Thing thing, int place, int count)
    {
        var height = isRoomy ? RoomyFieldHeight : FieldHeight;
        // A field without a neighbour takes up the whole row.
        var isAlone = place == count - 1 && place % 2 == 0;
        var plate = AddPlate(on, isAlone ? 592 : 288, height, isAlone ? 0 : place % 2 == 0 ? -152 : 152,
            Top - height / 2 - (height + Gap) * (place / 2));
        var field = plate.Part("Inside");
        field.Object.Scale = new(isRoomy ? 1.15f : 1);
        var hasMore = thing.Rare > 0 || thing.Epic > 0;
        var lift = hasMore ? 12 : 0;
        AddIcon(field, thing, 76, 0, 26 + lift);
        field.Text(thing.From == thing.To ? Write(thing.To) : $"{Write(thing.From)}–{Write(thing.To)}", Amount)
            .Sized(264, 48).At(0, -32 + lift);
        if (!hasMore) return;
        object rare = Round(thing.Rare), epic = Round(thing.Epic);
        Wording words = thing switch
        {
            { Epic: 0 } => new("box_at_least_rare", Parameter: rare),
            { Rare: 0 } => new("box_at_least_epic", Parameter: epic),
            _ => new("box_at_least_both", Parameter: new[] { rare, epic }),
        };
        field.Words(words, TextStyles.Text with { Size = 24, Weight = FontWeight.SemiBold }).Sized(isRoomy ? 236 : 272, 32).At(0, -54);
    }

    static int Round(float least) => least <= 0.5f ? 1 : RewardBoxHelper.MyRound(least);

    void AddChances(Area on, List<Thing> things)
    {
        const float Plate = 96;
        const float Right = 236;
        var rarities = new (string Words, CARD_BALL_TYPE Rarity)[]
        {
            ("box_rare", CARD_BALL_TYPE.RARE), ("box_epic", CARD_BALL_TYPE.EPIC), ("box_legendary", CARD_BALL_TYPE.LEGENDRAY),
        };
        var shown = Enumerable.Range(0, rarities.Length).Where(i => things.Exists(thing => thing.Odds.ElementAtOrDefault(i) > 0)).ToArray();
        var step = shown.Length > 2 ? 88 : Plate + 8;
        var percentRight = Right - step * (shown.Length - 1) - (step - 8) / 2 - 20;
        var heading = on.Words("box_chance_of_most", Bold).Sized(percentRight + 292, 40).At((percentRight - 292) / 2, 309);
        heading.Align = Align.Start;
        for (var i = 0; i < shown.Length; i++)
            on.Words(rarities[shown[i]].Words, Bold).Sized(step - 4, 40).At(Right - step * (shown.Length - 1 - i), 309);

        for (var row = 0; row < things.Count; row++)
        {
            var thing = things[row];
            var line = AddPlate(on, 592, 92, 0, 230 - 104 * row);
            AddIcon(line, thing, 64, -248, 3);
            // If there is little space, show only the number: the icon says what it counts.
            var words = shown.Length > 2 ? Wording.Plain(Write(thing.To)) : new Wording(thing.Words, Parameter: Write(thing.To));
            var name = line.Words(words, TextStyles.Text with { Weight = FontWeight.SemiBold })
                .Sized(percentRight + 100, 44).At((percentRight - 304) / 2, 2);
            name.Align = Align.Start;
            var chance = line.Text(thing.Chance, Amount with { Size = 32 }).Sized(120, 44).At(percentRight - 60, 2);
            chance.Align = Align.End;
            for (var i = 0; i < shown.Length; i++)
            {
                var percent = thing.Odds.ElementAtOrDefault(shown[i]);
                if (percent <= 0) continue;
                var plate = line.Part("Chance", step - 8, 64).At(Right - step * (shown.Length - 1 - i), 4);
                plate.Picture("kit/field").Filling().Color = CommonCardResourceManager.GetcolorType(rarities[shown[i]].Rarity);
                plate.Text($"{percent.ToString("0.#", CultureInfo.CurrentCulture)}%", Chance).Filling(2, 4, 2, 4);
            }
        }
    }

    /// <summary>One kind of content: coins, gems, cards or balls.</summary>
    /// <param name="Rare">The guaranteed number of rare items.</param>
    /// <param name="Epic">The guaranteed number of epic and legendary items.</param>
    /// <param name="Odds">The chances in percent that an item beyond the guaranteed ones is rare, epic or legendary, in this order.</param>
    sealed record Thing(string Icon, string Words, long From, long To, string Chance, float Rare, float Epic, float[] Odds);
}
