namespace Rimvale.Rules;

/// <summary>What players were given while they weren't there to take it, such as the reward of a day that is over.</summary>
[SessionPart("getOwedInfo")]
public sealed record OwedInfo
{
    /// <summary>Such as "oc2-o1-100,oc23-o277-1".</summary>
    public string rewards { get; set; } = "";

    public void Add(string reward) => rewards = rewards is "" ? reward : $"{rewards},{reward}";
}

/// <summary>Takes all of it.</summary>
[Update("takeOwed")]
public sealed record TakeOwedRequest : UpdateRequest<Granted>;
