using System;

/// <summary>Why nothing was done, by a code that the application has the words for, and what it concerns.</summary>
class Failure : Exception
{
    public readonly string Subject;

    public Failure(string code, string subject = null) : base(code)
    {
        Subject = subject;
    }
}
