namespace quillmoor.loginmanager.runtime;

/// <summary>Why a service behind accounts did not do what was asked.</summary>
public enum ServiceFailure
{
    /// <summary>It is out of reach, silent, or talks rubbish.</summary>
    NoAnswer,

    /// <summary>It said no.</summary>
    Refused,

    /// <summary>This way in belongs to another player.</summary>
    AlreadyLinked,

    /// <summary>The player left the sign-in, or began another one.</summary>
    Cancelled,
}

/// <summary>Its message may be logged and shown: it holds no token and no address.</summary>
public sealed class AccountServiceException(ServiceFailure failure, string message, int code = 0)
    : Exception(message)
{
    public ServiceFailure Failure => failure;

    /// <summary>The server's number, or 0.</summary>
    public int Code => code;
}
