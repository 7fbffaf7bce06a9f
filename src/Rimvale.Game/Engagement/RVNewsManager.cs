namespace Rimvale.Game;

/// <summary>The news, newest first.</summary>
public sealed class RVNewsManager(List<NewsInfo> news)
{
    public List<NewsInfo> News { get; } = news;
}
