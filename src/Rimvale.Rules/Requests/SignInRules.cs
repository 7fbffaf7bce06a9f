namespace Rimvale.Rules;

/// <summary>
/// The rules for the names and passwords of social accounts, and the codes with which the server explains why it refused a request.
/// </summary>
public static class SignInRules
{
    public const int ShortestPassword = 8;
    public const int LongestPassword = 100;

    public const string BadName = "bad_name";
    public const string BadPassword = "bad_password";
    /// <summary>No account has the name, and the player hasn't asked for a new account yet.</summary>
    public const string NewName = "new_name";

    public const string WrongPassword = "wrong_password";
    public const string TooManyTries = "too_many_tries";

    /// <summary>The token that kept the player signed in is no longer valid.</summary>
    public const string SignedOut = "signed_out";

    /// <summary>Returns why no account can have this name or password, or null if both are allowed.</summary>
    public static string? FindFault(string name, string password) =>
        !PlayerName.IsValid(name) ? BadName
        : password.Length is < ShortestPassword or > LongestPassword ? BadPassword
        : null;
}
