namespace quillmoor.dailyquest.runtime.examples;

/// <summary>A day ends by the clock alone.</summary>
public sealed partial class MultiQuestTypeExample
{
    public void ForceResetAllTimers() { }
}
