using Duskline.Tests;

namespace Duskline.Framework.Tests;

sealed class SignedIn(string userId) : ICloudSession
{
    public string UserId => userId;

    public Task<bool> EnsureValidTokenAsync() => Task.FromResult(userId != "");

    public string GetAccessToken() => CloudServer.Token;
}
