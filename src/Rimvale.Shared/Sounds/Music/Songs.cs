/*
 * Melodies and chords are written as text, which Part turns into notes and bars while the static
 * songs are built. An unknown kind of chord or a length that isn't a number therefore throws when
 * the songs are first needed, not when the bar is due. The chords decide how long a part is, so
 * notes beyond its last bar are never played. Each method starts a new Band on a shared Song,
 * which stays unchanged because the band shuffles its own copy of the parts.
 */
namespace Rimvale.Shared;

/// <summary>The songs of the band. Each line of a melody has two bars.</summary>
public static class Songs
{
    /// <summary>
    /// The comma puts two chords into one bar, two beats each, so these are eight bars, as in
    /// Question and Answer.
    /// </summary>
    const string Home = "gmaj7 em7 am7 d9 bm7 em7 am7,d9 g6";

    /// <summary>
    /// These six bars need the empty line at the end: without its line break, "d5:1" and the "c5:1"
    /// that follows in Question would merge into one word that can't be parsed.
    /// </summary>
    const string Theme = """
        d5:1.5 b4:.5 d5:1 e5:1    g5:2 e5:1 d5:1
        c5:1.5 e5:.5 a5:1 g5:1    f#5:2.5 -:1.5
        d5:1.5 b4:.5 d5:1 f#5:1   g5:1.5 f#5:.5 e5:1 d5:1

        """;

    const string Question = Theme + "c5:1 e5:1 d5:1 c5:1  b4:3 -:1";
    const string Answer = Theme + "c5:1 e5:1 f#5:1 a5:1  g5:3 -:1";

    /// <summary>
    /// The guitar plays an octave lower than written and ignores the lengths, which only set when
    /// the next note begins.
    /// </summary>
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

    /// <summary>
    /// A rest adds no note but moves the time on: counting from 0, the first e5 falls on beat 1 and
    /// g5 on 1.5.
    /// </summary>
    const string Riddle = """
        -:1 e5:.5 g5:.5 -:2       -:4
        -:1 e5:.5 g5:.5 b5:2      -:4
        -:1 e5:.5 g5:.5 -:2       -:1 d5:.5 f#5:.5 -:2
        -:1 c5:.5 e5:.5 g5:1 a5:1 b5:2 -:2
        """;

    const string Stroll = """
        e5:.5 g5:.5 b5:1 a5:.5 g5:.5 e5:1   -:1 g5:.5 a5:.5 g5:1 e5:1
        e5:.5 g5:.5 b5:1 d6:.5 b5:.5 a5:1   g5:1.5 e5:.5 -:2
        e5:1 g5:1 b5:1.5 g5:.5              d5:1 f#5:1 a5:2
        c5:1 e5:1 g5:1 e5:1                 f#5:1 e5:1 d5:1 -:1
        """;

    /// <summary>
    /// At 104 beats a minute, four beats on the vibes take 2.3 seconds plus 1.4 to fade, within
    /// Instruments.LongestNote.
    /// </summary>
    const string Breath = """
        g5:4                      b5:2 d5:2
        c5:3 e5:1                 g5:4
        e5:2 g5:2                 f#5:3 d5:1
        e5:2 c5:2                 d5:3 -:1
        """;

    const string Dance = """
        d5:.5 e5:.5 g5:.5 b5:1 a5:.5 g5:1   -:1 b5:.5 a5:.5 g5:1 e5:1
        e5:.5 g5:.5 c6:1 b5:1 g5:1          a5:1.5 f#5:.5 d5:2
        d5:.5 e5:.5 g5:.5 b5:1 d6:.5 b5:1   c6:.5 b5:.5 g5:1 e5:2
        c5:.5 e5:.5 a5:1 f#5:.5 a5:.5 c6:1  b5:.5 g5:1.5 -:2
        """;

    const string Porch = """
        b4:.5 d5:.5 e5:1 -:2      -:4
        g5:.5 e5:.5 d5:1 -:2      -:2 f#5:.5 e5:.5 d5:1
        b4:.5 d5:.5 e5:1 -:2      -:2 e5:.5 g5:.5 a5:1
        c5:.5 e5:.5 g5:1 e5:2     d5:1 -:3
        """;

    /// <summary>The music of the menu and the matches: a theme, with livelier and calmer parts in between.</summary>
    static readonly Song _evening = new(
        104,
        new(Home, Question, Lead.Vibes),
        new(Home, Answer, Lead.Vibes | Lead.Guitar),
        new("cmaj7 bm7 am7 gmaj7 cmaj7 bm7 am7 d9", Bridge, Lead.Guitar),
        new("em7 a9 em7 a9 cmaj7 bm7 am7 d9", Stroll, Lead.Guitar),
        new("cmaj7 gmaj7 am7 em7 cmaj7 gmaj7 am7 d9", Breath, Lead.Vibes, IsQuiet: true),
        new("g6 em7 cmaj7 d9 g6 em7 am7,d9 g6", Dance, Lead.Vibes),
        new("em7 em7 cmaj7 d9 em7 em7 am7 d9", Porch, Lead.Guitar));

    /// <summary>
    /// With a single part there is nothing to shuffle, so the same eight bars repeat, about 16
    /// seconds a round.
    /// </summary>
    static readonly Song _won = new(118, new Part("g6 cmaj7 g6 d9 em7 cmaj7 am7,d9 g6", Triumph, Lead.Vibes | Lead.Guitar));

    /// <summary>The music after a defeat. It comforts the player.</summary>
    static readonly Song _lost = new(84, new Part("em7 cmaj7 gmaj7 d9 em7 am7 cmaj7 d9", Comfort, Lead.Guitar));

    /// <summary>The music during the search for an opponent.</summary>
    static readonly Song _search = new(122, new Part("em7 a9 em7 a9 cmaj7 bm7 am7 bm7", Riddle, Lead.Vibes));

    public static Band Evening() => new(_evening, new Random());

    public static Band Won() => new(_won, new Random());

    public static Band Lost() => new(_lost, new Random());

    public static Band Search() => new(_search, new Random());
}
