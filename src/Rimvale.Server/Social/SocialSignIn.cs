namespace Rimvale.Server;

/// <summary>
/// The sign-in to the social network by name and password. If nobody has the name, a new account is created, unless the game wants to ask
/// the player first. Hashing a password takes as long as hundreds of requests, so it isn't done on the thread that changes the data: all
/// other changes would have to wait.
/// </summary>
sealed class SocialSignIn(Database database, Func<Players, RequestContext> createContext, Limits limits)
{
    public static readonly string Path = RestAttribute.GetAddress(RestAttribute.Of(typeof(SignInRequest)).Path, RestCallAttribute.GameCode);

    /// <summary>Limits how many passwords are hashed at the same time. Otherwise, a game on the same machine could freeze.</summary>
    static readonly SemaphoreSlim Places = new(2);

    public async Task<Answer> Do(HttpContext context, Caller caller)
    {
        if (caller.Id is null) throw new RequestException("The request doesn't prove who sent it.", StatusCodes.Status401Unauthorized);
        var form = context.Request.HasFormContentType ? await RestApi.ReadForm(context.Request) : FormCollection.Empty;
        var (name, password) = (form[nameof(SignInRequest.name)].ToString().Trim(), form[nameof(SignInRequest.password)].ToString());
        if (SignInRules.FindFault(name, password) is { } fault) throw SocialNetwork.Refuse(fault);
        if (!limits.TryAcquirePasswordAttempt(context, SocialAccounts.MakeKey(name))) throw SocialNetwork.Refuse(SignInRules.TooManyTries);

        var known = await database.ForPlayers.Run(players => SocialAccounts.FindByName(players.File, name));
        var mustExist = RequestValue.Read(form[nameof(SignInRequest.mustExist)].ToString(), typeof(bool)) is true;
        if (known is null && mustExist) throw SocialNetwork.Refuse(SignInRules.NewName);
        PasswordHash? hash;
        await Places.WaitAsync(context.RequestAborted);
        try
        {
            hash = await Task.Run(() => known is null ? PasswordHash.Make(password)
                : known.Password.Fits(password) ? known.Password
                : null);
        }
        finally
        {
            Places.Release();
        }
        if (hash is null) throw SocialNetwork.Refuse(SignInRules.WrongPassword);

        return await database.Change(players =>
        {
            // Somebody else may have taken the name at the same moment.
            var account = known ?? SocialAccounts.Add(players.File, name, ChooseFace(createContext(players).Game), hash);
            return account is null ? throw SocialNetwork.Refuse(SignInRules.WrongPassword)
                : Answer.Json(SocialNetwork.Describe(account, SocialAccounts.AddToken(players.File, account)));
        });
    }

    static string ChooseFace(RG_VDDataHolder game)
    {
        string[] names = [.. game.botProfiles.SelectMany(static bot => bot.Bot_Names).Distinct()];
        return BotDetails.PictureOf(names[Random.Shared.Next(names.Length)]);
    }
}
