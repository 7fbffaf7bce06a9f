namespace Rimvale.Shared;

/// <summary>What the band plays. A line is two bars.</summary>
static class Songs
{
    const string Home = "gmaj7 em7 am7 d9 bm7 em7 am7,d9 g6";

    const string Theme = """
        d5:1.5 b4:.5 d5:1 e5:1    g5:2 e5:1 d5:1
        c5:1.5 e5:.5 a5:1 g5:1    f#5:2.5 -:1.5
        d5:1.5 b4:.5 d5:1 f#5:1   g5:1.5 f#5:.5 e5:1 d5:1

        """;

    const string Question = Theme + "c5:1 e5:1 d5:1 c5:1  b4:3 -:1";
    const string Answer = Theme + "c5:1 e5:1 f#5:1 a5:1  g5:3 -:1";

    const string Bridge = """
        e5:1 g5:1 b5:1.5 a5:.5    a5:1 f#5:1 d5:2
        c5:1 e5:1 g5:1.5 f#5:.5   f#5:1 d5:1 b4:2
        e5:1 g5:1 b5:1 c6:1       b5:1.5 a5:.5 f#5:2
        e5:1 c5:1 e5:1 g5:1       f#5:2 a5:1 -:1
        """;

    const string Triumph = """
        g5:1 b5:.5 d6:1.5 b5:1    e5:1 g5:1 c6:2
        b5:1 g5:.5 b5:1.5 d6:1    a5:3 -:1
        g5:1 b5:.5 e6:1.5 d6:1    c6:1 b5:1 g5:2
        a5:1 c6:1 b5:1 a5:1       g5:3 -:1
        """;

    const string Comfort = """
        b4:2 g4:2                 e5:3 d5:1
        b4:2 d5:2                 a4:3 -:1
        g4:1 b4:1 e5:2            c5:2 a4:2
        g4:1 b4:1 e5:1 d5:1       d5:3 -:1
        """;

    const string Riddle = """
        -:1 e5:.5 g5:.5 -:2       -:4
        -:1 e5:.5 g5:.5 b5:2      -:4
        -:1 e5:.5 g5:.5 -:2       -:1 d5:.5 f#5:.5 -:2
        -:1 c5:.5 e5:.5 g5:1 a5:1 b5:2 -:2
        """;

    /// <summary>The evening in the valley: a tune with a walk to the river in its middle.</summary>
    public static Clip Evening(Random dice) => new Song(
        104,
        new Part(Home, Question, Lead.Vibes),
        new Part(Home, Answer, Lead.Vibes),
        new Part("cmaj7 bm7 am7 gmaj7 cmaj7 bm7 am7 d9", Bridge, Lead.Guitar),
        new Part(Home, Answer, Lead.Vibes | Lead.Guitar)).Play(dice);

    public static Clip Won(Random dice) =>
        new Song(118, new Part("g6 cmaj7 g6 d9 em7 cmaj7 am7,d9 g6", Triumph, Lead.Vibes | Lead.Guitar)).Play(dice);

    /// <summary>It was a good match all the same.</summary>
    public static Clip Lost(Random dice) =>
        new Song(84, new Part("em7 cmaj7 gmaj7 d9 em7 am7 cmaj7 d9", Comfort, Lead.Guitar)).Play(dice);

    /// <summary>Who will it be?</summary>
    public static Clip Search(Random dice) =>
        new Song(122, new Part("em7 a9 em7 a9 cmaj7 bm7 am7 bm7", Riddle, Lead.Vibes)).Play(dice);
}
