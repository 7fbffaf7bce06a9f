namespace Rimvale.Game.Tests;

public sealed class LinkPayloadTests
{
    static readonly FriendModel Friend = new("Zoë ???~~~", "ann", GameInviteType.GameIviteAll, "code");

    [Theory]
    [InlineData("{0}")]
    [InlineData("rimvale:{0}")]
    [InlineData("RIMVALE://{0}/")]
    [InlineData("http://127.0.0.1:5080/data/deeplink.html?{0}&utm_source=chat")]
    [InlineData("Play with me: http://127.0.0.1:5080/data/deeplink.html?{0} see you there")]
    public void A_link_can_be_read_in_every_form_in_which_it_arrives(string form)
    {
        // These payloads need different amounts of Base64 padding, and the second needs none.
        foreach (var friend in (FriendModel[])[Friend, Friend with { Code = "cod" }, Friend with { Code = "co" }])
        {
            var payload = LinkPayload.Write(friend);
            foreach (var sent in (string[])[payload, Uri.EscapeDataString(payload), Uri.EscapeDataString(Uri.EscapeDataString(payload)),
                payload.Replace('+', ' '), payload.TrimEnd('=')])
                Assert.Equal(friend, LinkPayload.Read(string.Format(null, form, sent)));
        }
        var invitation = new InviteTeamModel(TeamInviteType.TeamInviteAll, "Ben", "ben", "team");
        Assert.Equal(invitation, LinkPayload.Read(string.Format(null, form, LinkPayload.Write(invitation))));
    }

    [Theory]
    [InlineData("", false)]
    [InlineData("hello", false)]
    [InlineData("rimvale:", true)]
    [InlineData("rimvale:eyJ", true)]
    [InlineData("rimvale:eyJhIjoxfQ==", true)]
    [InlineData("rimvale:eyJOYW1lIjpudWxsfQ==", true)]
    [InlineData("rimvale:%%%2", true)]
    public void Invalid_links_have_no_payload(string link, bool isMeantAsLink)
    {
        Assert.Null(LinkPayload.Read(link));
        Assert.Equal(isMeantAsLink, LinkPayload.IsLink(link));
    }
}
