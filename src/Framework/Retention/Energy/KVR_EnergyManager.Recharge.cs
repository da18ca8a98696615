namespace quillmoor.offlinerewards.runtime;

/// <summary>Energy that comes back with time.</summary>
public sealed partial class KVR_EnergyManager
{
    Routine? recharging;

    static long Now => KVR_OfflineRewardPersistence.Now;

    long Interval => Math.Max(1, config!.rechargeMins * 60L);

    bool ComesWithTime => EnergyActive && config!.rechargeMode != EnergyRechargeMode.AdsOnly;

    void BeginInterval(long secondsAgo = 0)
    {
        lastRechargeTimestamp = Now - secondsAgo;
        persistence!.SetLastEnergyRecharge(lastRechargeTimestamp);
        persistence.SaveData();
    }

    /// <summary>What came back while the game was closed.</summary>
    void CatchUp()
    {
        if (!ComesWithTime || Inventory is not { } owned)
            return;
        var last = persistence!.Data.lastEnergyRechargeTime;
        if (last <= 0)
            BeginInterval();
        else
            Recharge(owned, owned.GetQuantity(EnergyName), Now - last);
    }

    void StartRechargeLoop()
    {
        recharging?.Stop();
        if (ComesWithTime)
            recharging = Run(RechargeEachSecond());
    }

    IEnumerator<Wait> RechargeEachSecond()
    {
        while (true)
        {
            RechargeOverTime();
            yield return Wait.Seconds(1);
        }
    }

    void RechargeOverTime()
    {
        if (!ComesWithTime || Inventory is not { } owned)
            return;
        var elapsed = SinceRecharge();
        if (elapsed < 0)
            BeginInterval(); // the clock was set back
        if (cachedEnergy >= GetMaxEnergy())
            OnRechargeTimeUpdated.Raise(TimeSpan.Zero);
        else if (elapsed < Interval)
            OnRechargeTimeUpdated.Raise(TimeSpan.FromSeconds(Interval - Math.Max(0, elapsed)));
        else if (Recharge(owned, cachedEnergy, elapsed))
            OnEnergyFull.Raise();
    }

    long SinceRecharge()
    {
        var last = persistence!.Data.lastEnergyRechargeTime;
        return last > 0 ? Now - last : 0;
    }

    /// <summary>
    /// Adds what came back in this time. The part of an interval that has run already counts on.
    /// </summary>
    /// <returns>It is full now, and was not before.</returns>
    bool Recharge(KVR_Inventory owned, int held, long elapsed)
    {
        var units = elapsed / Interval;
        var added = (int)Math.Clamp(units, 0, Math.Max(0, GetMaxEnergy() - held));
        var rest = Math.Max(0, elapsed - units * Interval);
        PlayerPrefsKVR.Together(() =>
        {
            if (added > 0)
                owned.AddItem(EnergyName, added);
            BeginInterval(rest);
        });
        if (added > 0)
            Count(held + added);
        OnRechargeTimeUpdated.Raise(TimeSpan.FromSeconds(Math.Max(0, Interval - rest)));
        return added > 0 && held + added >= GetMaxEnergy();
    }

    public TimeSpan GetTimeToNextEnergy() =>
        IsFull ? TimeSpan.Zero : TimeSpan.FromSeconds(Math.Max(0, Interval - SinceRecharge() % Interval));

    public TimeSpan GetTimeToFullEnergy()
    {
        if (IsFull)
            return TimeSpan.Zero;
        var others = GetMaxEnergy() - Inventory!.GetQuantity(EnergyName) - 1;
        return TimeSpan.FromSeconds(Math.Floor(GetTimeToNextEnergy().TotalSeconds) + Interval * others);
    }

    /// <summary>Nothing comes with time.</summary>
    bool IsFull =>
        !ComesWithTime || Inventory is not { } owned || owned.GetQuantity(EnergyName) >= GetMaxEnergy();
}
