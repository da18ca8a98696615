namespace quillmoor.loginmanager.runtime;

/// <summary>Why signing in, linking or renewing failed.</summary>
public enum KVR_LoginError
{
    None = 0,
    NetworkError = 1001,
    InvalidCredentials = 1002,
    TokenExpired = 1003,
    ProviderNotSupported = 1004,
    UserCancelled = 1005,
    ServiceUnavailable = 1006,
    InvalidConfiguration = 1007,
    InitializationFailed = 1008,
    SessionValidationFailed = 1009,
    AccountAlreadyLinked = 1010,
    Unknown = 9999,
}
