namespace quillmoor.piggybank.runtime;

/// <summary>Tells the analytics what happens to the piggy bank, where there are any.</summary>
static class PiggyBankEvents
{
    public static void Send(string eventName, params (string Name, object? Value)[] parameters) =>
        KVR_Analytics
            .Instance.OrNull()
            ?.SendCustomEvent(eventName, parameters.ToDictionary(one => one.Name, one => one.Value));
}
