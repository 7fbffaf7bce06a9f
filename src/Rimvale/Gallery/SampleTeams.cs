/*
 * Answers requests about teams and rankings from fixed lists. Each list goes through Answer, which
 * hands it over after a short wait, so callers must cope with an answer that comes later. Search
 * and the look-up of one team build on ExistingRoomClans_ and filter its result. A request for a
 * team's users goes to the base class.
 */
using Rimvale.Game;
using Rimvale.Rules;

namespace Rimvale;

/// <summary>Sample data instead of the server's responses about teams and players.</summary>
sealed class SampleTeams(MainGameHandler game) : TeamAPIHandler(game)
{
    const float AnswerSeconds = 0.3f;

    /// <summary>
    /// Needed becomes the points for joining. The position sets the team's ID: 4821, then 4858, up
    /// to 5080 for the eighth.
    /// </summary>
    static readonly (string Name, string Badge, int Members, int Trophies, int Needed, TeamType Type, string Motto)[] Found =
    [
        ("Bear With Us", "05", 24, 18_205, 600, TeamType.Open, "We lose slowly and win loudly. Snacks on Sundays."),
        ("Night Owls", "03", 29, 24_310, 900, TeamType.Invite, "Sleepers miss the best shots."),
        ("Harbour Foxes", "04", 21, 11_480, 0, TeamType.Open, "Quick paws, quick hoops."),
        ("Snow Way", "13", 17, 12_940, 1500, TeamType.Open, "Cold hands, warm hearts."),
        ("Tower Power", "12", 26, 16_075, 300, TeamType.Closed, "The door is up there."),
        ("Cheese Rollers", "14", 12, 8200, 0, TeamType.Invite, "It all rolls downhill from here."),
        ("Los Lanzadores Nocturnos", "06", 30, 7900, 400, TeamType.Open,
            "Un lema bastante largo, para ver si todas estas palabras caben también en la hoja de un equipo del puerto."),
        ("<b>Bold</b> & <size=90>Co", "07", 1, 120, 0, TeamType.Open, "<color=red>Tags</color> are plain text here."),
    ];

    /// <summary>
    /// Keep these sorted by trophies, because the position gives the rank. The last one must stay
    /// above 14,350, where the numbered teams go on.
    /// </summary>
    static readonly (string Name, string Badge, int Members, int Trophies)[] Best =
    [
        ("Night Owls", "03", 29, 24_310), ("Lighthouse Crew", "09", 30, 22_940), ("Comet Club", "11", 28, 21_875),
        ("Acorn Army", "08", 27, 20_460), ("Old Mill Five", "10", 25, 19_980),
        ("Peak Players", "02", 30, 19_120), ("Stubborn Goats", "01", 24, 18_640), ("Bear With Us", "05", 24, 18_205),
        ("Flash Frogs", "07", 22, 17_310), ("Tower Power", "12", 26, 16_075),
    ];

    /// <summary>
    /// The position gives the rank, and the empty name stands for the player, at rank 11.
    /// </summary>
    static readonly string[] People =
        ["Gruff", "Ida", "Bram", "Rusk", "Tuva", "Otto", "Nils", "Bruno", "Kofi", "Wren", "", "Pim", "Noor", "Tomo"];

    readonly MainGameHandler _game = game;

    /// <summary>
    /// After the teams of Found come 42 numbered ones. Their IDs run from 6000 to 6041, clear of
    /// those above, and their trophies fall from 7000 to 850.
    /// </summary>
    public override void ExistingRoomClans_(Action<IReadOnlyList<ExistingClans>?> answered) => Answer(answered,
    [
        .. Found.Select(static (team, place) => new ExistingClans(
            $"{4821 + 37 * place}", team.Name, team.Badge, team.Motto, (int)team.Type, team.Members, trophiesCnt: team.Trophies,
            joiningPoints: team.Needed)),
        .. Enumerable.Range(0, 42)
            .Select(static place => new ExistingClans($"{6000 + place}", $"Team {place + 1}", $"{place % 16 + 1:00}", "One more.", 1,
                3 + place % 27, trophiesCnt: 7000 - 150 * place)),
    ]);

    /// <summary>
    /// At most ten teams come back, in the order of the full list. Searching for "team 1" finds
    /// Team 1 and Team 10 to Team 19, of which the last is cut off. An empty text matches each name
    /// and so gives the first ten teams.
    /// </summary>
    public override void SearchClansWithString(string searchName, Action<IReadOnlyList<ExistingClans>?> answered) =>
        ExistingRoomClans_(teams =>
            answered([.. teams!.Where(team => team.name.Contains(searchName, StringComparison.CurrentCultureIgnoreCase)).Take(10)]));

    public override void selectedClanUsers(bool getUsers, string clanId, Action<ClanUserInfoModel?> answered)
    {
        // Without users, the team comes with an empty list of them. An ID that isn't in the list
        // gives null.
        if (getUsers) base.selectedClanUsers(getUsers, clanId, answered);
        else ExistingRoomClans_(teams => answered(teams!.FirstOrDefault(team => team.clanId == clanId) is { } team ? new(team, []) : null));
    }

    /// <summary>
    /// The badge "01" marks the player's own team, which must carry SampleTeam.Id to be known as
    /// such. The numbered teams take the ranks 11 to 100, with 14,350 down to 1000 trophies.
    /// </summary>
    public override void GlobalLeaderBoardTeamRanking(Action<IReadOnlyList<ExistingClans>?> answered) => Answer(answered,
    [
        .. Best.Select((team, place) => new ExistingClans(
            team.Badge == "01" ? SampleTeam.Id : team.Name, team.Name, team.Badge, user_cnt: team.Members,
            trophiesCnt: team.Trophies, rank: place + 1)),
        .. Enumerable.Range(11, 90)
            .Select(static place => new ExistingClans($"{place}", $"Team {place}", $"{place % 16 + 1:00}", user_cnt: 3 + place % 27,
                trophiesCnt: 16_000 - 150 * place, rank: place)),
    ]);

    public override void GlobalLeaderBoardPlayerRanking(Action<IReadOnlyList<User>?> answered) => Answer(answered,
    [
        .. Enumerable.Range(0, 100)
            .Select(place => place < People.Length ? Make(People[place], place) : Make($"Player{4711 + 37 * place}", place)),
    ]);

    /// <summary>
    /// Trophies fall by 123 for each of the first ten steps and then by 5, so the order always fits
    /// the rank: 2418 at place 0, 1188 at place 10 and 743 at place 99.
    /// </summary>
    User Make(string name, int place) => new()
    {
        un = name is "" ? _game.gameSessionManager.UserID : name, name = name is "" ? "Mila" : name, rank = place + 1,
        trophies = $"{2418 - 118 * Math.Min(place, 10) - 5 * place}", colour = place % 10,
        profile_pic = place < People.Length ? BotDetails.PictureOf(name) : "",
    };

    void Answer<T>(Action<IReadOnlyList<T>?> answered, IReadOnlyList<T> entries)
    {
        // The entries are already built when the wait begins, so they show the state at the time
        // of the request.
        _game.Run(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return Wait.RealSeconds(AnswerSeconds);
            answered(entries);
        }
    }
}
