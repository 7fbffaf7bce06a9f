using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

/// <summary>Speaks with the server as the game does.</summary>
sealed class TestClient(string address, string signingKey) : IDisposable
{
    /// <summary>The game's own question for the whole session.</summary>
    public const string SessionQuery =
        "{getTutorialInfo{sling_shot,scoring,first_opponent,power_card,card_upgrade,win_streak,weekly_leagues,quests,profile_name, "
        + "post_match, open_shoe_box, bot_game_one, bot_game_two, open_rookie_box, first_pvp, "
        + "events,second_opponent,scoring_timer_fails,first_opponent_fails,power_card_fails}getBallsInfo{balls{ball_id balls_count "
        + "level}}getCardsInfo{cards{card_id cards_count level}}getRewardBoxInfo{regularBoxes{entity_id start_time slot_number coins "
        + "gems cards balls box_type unlock_duration}}specialBoxesInfo{specialBoxes{entity_id start_time slot_number coins gems "
        + "cards balls box_type unlock_duration}}getRoomsInfo{rooms{room_id trophies_won trophies_lost games_won games_lost}}"
        + "getSpecialStats {avgBallPerSec main_win_streak_progress main_win_streak_revive_count available_video_ads "
        + "video_reward_start_time main_win_streak_claim_index streak_win_count main_win_streak_start_time "
        + "main_win_streak_day_reward winStreakDuration leagueId fb_login_reward cycle_details challenge_tickets is_cf_ws}"
        + "getDailyRewards{dailyrewards{entity_id is_claimed purchase_count category_id}}getUserProfile{device_name name facebook_id "
        + "profile_pic country_name music sounds push_notification app_version selected_deck profile_pic_colour scores{cash coins "
        + "level_number trophies} stats{matches_won matches_lost matches_drawn total_game_points best_game_points "
        + "continuous_games_won continuous_games_lost games_won_with_out_booster_cards total_booster_cards_used total_events_won "
        + "total_event_lost pt1_total_goals pt2_total_goals pt3_total_goals pt1_success_goals pt2_success_goals pt3_success_goals "
        + "actual_streak selected_ball_id}challenges{unique_id points reward_progress challenge_id free_tickets end_time}}"
        + "getOfferData{offer{entity_id}}getQuestsInfo{quest{progress goal quest_id claim_status reward_id end_time court_id}}"
        + "getDecksInfo{deck{deck,deck_id}}getEventsInfo{events{start_time challenge_id end_time unique_id}}}";

    readonly HttpClient _http = new() { BaseAddress = new(address) };

    /// <summary>The secrets of the players who logged in here.</summary>
    public ConcurrentDictionary<string, string> Secrets { get; init; } = [];

    public async Task<JsonNode> Start(string username = "")
    {
        using var form = new FormUrlEncodedContent(new Dictionary<string, string>
        {
            ["gameVersion"] = "1.0", ["username"] = username, ["platform"] = "android", ["buildtype"] = "production",
        });
        using var reply = await Post("/users/gameStart.json", form);
        return await Read(reply);
    }

    public Task<HttpResponseMessage> Post(string path, HttpContent content) => _http.PostAsync(path, content);

    /// <summary>A call below the address that carries the game code.</summary>
    /// <param name="asker">Who sends it, if not nobody known.</param>
    public async Task<JsonNode> Call(string call, string? asker = null, string? nonce = null)
    {
        using var reply = await Get(call, asker, nonce);
        return await Read(reply);
    }

    public async Task<HttpResponseMessage> Get(string call, string? asker = null, string? nonce = null)
    {
        using var message = new HttpRequestMessage(HttpMethod.Get, new Uri(_http.BaseAddress!, $"/api/v2/production/rimvale/{call}"));
        Prove(message, asker, nonce ?? NewNonce(), []);
        return await _http.SendAsync(message);
    }

    public Task<string> GetText(string address) => _http.GetStringAsync(new Uri(address, UriKind.Relative));

    /// <summary>Adds a player and gives the id.</summary>
    public async Task<string> AddPlayer(string? nonce = null)
    {
        const string Login = "users/login.json?username=&deviceId=d&facebookId=&installAppVersion=1.0&useridfa=&deviceType=PC&osVersion=Linux&platform=Android";
        var details = (await Call(Login, nonce: nonce))["userDet"]!;
        Secrets[(string)details["username"]!] = (string)details["secret"]!;
        return (string)details["username"]!;
    }

    /// <summary>Runs one signed query and gives its result.</summary>
    public async Task<JsonNode> Ask(string player, string query, string? asker = null)
    {
        using var reply = await Send(Sign(player, query, asker));
        var data = (await Read(reply))["data"]!.AsObject();
        return data.Count == 1 ? data.Single().Value! : data;
    }

    public async Task<HttpStatusCode> GetStatus(string player, string query, string? asker = null)
    {
        using var reply = await Send(Sign(player, query, asker));
        return reply.StatusCode;
    }

    [SuppressMessage("Security", "CA5351", Justification = "The server checks signatures of this kind.")]
    public SignedQuery Sign(string player, string query, string? asker = null, DateTimeOffset? time = null)
    {
        var body = JsonSerializer.SerializeToUtf8Bytes(new { query });
        var nonce = NewNonce(time);
        return new(player, asker ?? player, body, nonce, Convert.ToHexStringLower(MD5.HashData([.. Encoding.UTF8.GetBytes(signingKey + nonce), .. body])));
    }

    public async Task<HttpResponseMessage> Send(SignedQuery query)
    {
        using var message = new HttpRequestMessage(HttpMethod.Post, new Uri(_http.BaseAddress!, "/graphql"))
        {
            Content = new ByteArrayContent(query.Body) { Headers = { { "Content-Type", "application/json" } } },
            Headers =
            {
                { "username", query.Player }, { "gamecode", "rimvale" }, { "buildtype", "1" }, { "apiversion", "v6" },
                { "signature", query.Signature },
            },
        };
        Prove(message, query.Asker, query.Nonce, query.Body);
        return await _http.SendAsync(message);
    }

    public void Dispose() => _http.Dispose();

    static string NewNonce(DateTimeOffset? time = null) => $"{Guid.NewGuid()}{time?.ToUnixTimeSeconds() ?? 1700000000}";

    void Prove(HttpRequestMessage message, string? asker, string nonce, byte[] body)
    {
        message.Headers.Add("nonce", nonce);
        if (asker is null) return;
        message.Headers.Add("asker", asker);
        message.Headers.Add("proof", RequestProof.Make(Secrets.GetValueOrDefault(asker, ""), asker, nonce, message.RequestUri!.PathAndQuery, body));
    }

    static async Task<JsonNode> Read(HttpResponseMessage reply)
    {
        var body = await reply.Content.ReadAsStringAsync();
        return reply.IsSuccessStatusCode ? JsonNode.Parse(body)! : throw new InvalidOperationException(body);
    }
}

sealed record SignedQuery(string Player, string Asker, byte[] Body, string Nonce, string Signature);
