using System;

/// <summary>The reason why an action failed: a code for which the application has a message, and its subject.</summary>
class Failure : Exception
{
    public readonly string Subject;

    public Failure(string code, string subject = null) : base(code)
    {
        Subject = subject;
    }
}
