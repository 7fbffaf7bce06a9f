/*
 * Supplies the fixed pool from which Rival.Generate draws the bots that don't come from the match
 * profiles; those drawn here get an empty picture. Generation stops early once its copy of this
 * pool is used up, so the pool's size also limits how many bots one call can return.
 */
namespace Rimvale.Server;

/// <summary>The names of bots in leagues and tournaments, in addition to those of the bots in matches.</summary>
static class RivalNames
{
    /// <summary>
    /// Order and length are part of what makes a seed repeatable: Generate picks a place as a
    /// random number modulo the names left, so 1000 gives place 0 among 250 names but place 247
    /// among 251. Adding, removing or moving a name can therefore change the bots of seeds already
    /// in use. Each name should occur once, because a draw removes only its own place. The list is
    /// built once and shared, so Generate removes names from a copy.
    /// </summary>
    public static IReadOnlyList<string> All { get; } =
    [
        "Alva", "Amara", "Anouk", "Arlo", "Asha", "Axel", "Basti", "Bea", "Benno", "Birk", "Bo", "Bodil", "Cato",
        "Cleo", "Coco", "Dagny", "Dario", "Dilan", "Dora", "Ebba", "Eino", "Elif", "Elio", "Emre", "Enzo", "Esme", "Ezra", "Falk", "Fenna",
        "Finn", "Fleur", "Frida", "Gaia", "Gil", "Gregor", "Greta", "Hana", "Hedda", "Hugo", "Idris", "Ilse", "Imani", "Inka", "Iris",
        "Isko", "Ivo", "Jalil", "Jana", "Jari", "Jette", "Jonah", "Juno", "Kaia", "Karim", "Katla", "Keiko", "Kian", "Kira", "Lale", "Lars",
        "Leif", "Lena", "Lino", "Lotte", "Luca", "Ludo", "Lumi", "Maeve", "Maja", "Malik", "Mara", "Marek", "Matteo", "Mika", "Mina",
        "Miro", "Moritz", "Nadia", "Nala", "Naoki", "Neva", "Nico", "Nina", "Noa", "Nuri", "Odin", "Olga", "Omar", "Orla", "Osman", "Paavo",
        "Paloma", "Paolo", "Pepe", "Petra", "Pia", "Pilar", "Quinn", "Rafa", "Rania", "Remy", "Rhea", "Rico", "Riku", "Rosa", "Ruben",
        "Runa", "Sami", "Sanna", "Selim", "Sefa", "Silas", "Sol", "Sora", "Stella", "Sven", "Tara", "Tarek", "Teo", "Thea", "Tilda", "Timo",
        "Tove", "Uma", "Ursel", "Vega", "Vera", "Vito", "Wanda", "Wim", "Yara", "Yuki", "Yusuf", "Zazie", "Zoe", "Zuri", "AirAnouk",
        "BankShot_Bo", "BigLars", "BounceHouse", "Brickmaster", "ButterBall", "CapDagny", "CaptainHoop", "Cheesecake7", "CloudNine",
        "CoachPepe", "CrossoverKid", "DeepThree", "DocDunk", "DonutKing", "Downtown_Leo", "DribbleDad", "ElGatoLoco", "FastFenna",
        "FlyingFinn", "FunkyRim", "GhostPass", "GoatFriend", "GrandmaSwish", "HangTime88", "HoopDream", "HoopHelga", "Hooplala",
        "IceColdIvo", "JumpinJuno", "KaiTheSky", "KingOfKnee", "LadyLayup", "LaLuna", "LefTy", "LuckyLotte", "MisterMiss", "MonkeyBars",
        "MoonBoots", "NachoNils", "NetNinja", "NightOwl", "NoLookNoa", "NothingButNed", "OffTheGlass", "OneMoreGame", "OopsyDaisy",
        "PapaPelota", "PineconePete", "PuraVida", "RainbowRosa", "RebootRemy", "RimRattler", "RockyRoad", "SirBounce", "SlamSam",
        "SlowMoJoe", "SnackBreak", "SneakerSepp", "SofaChamp", "SplashSis", "SunnySide3", "SwishSwoosh", "TallTeo", "TeaAndHoops",
        "TheRealZoe", "TinyTitan", "TorToro", "TripleT", "TurboTante", "UncleBuckets", "UpAndUnder", "VamosVito", "WaffleWim",
        "WildWanda", "WobblyWes", "YetiYuki",
        "ZenZone", "ZigZagZuri",
    ];
}
