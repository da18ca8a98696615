namespace quillmoor.chestsytem.runtime;

/// <summary>
/// One chest that comes nearer with every level. Each step is shown; after the last one the chest can be claimed.
/// </summary>
public sealed partial class KVR_ChestSystem
{
    public bool intervalBased;

    /// <summary>A new step is shown at once; else when <see cref="InitializeIntervalBasedChest"/> asks for it.</summary>
    public bool spawnIntervalChangeInfoOnNewInterval = true;

    /// <summary>A claimed chest goes into a place; else it opens where it is.</summary>
    public bool addReadyIntervalChestToSlot = true;

    /// <summary>There it stays only a while.</summary>
    public bool destroySlottedIntervalChestAfterTime = true;
    public int destroySlottedIntervalChestAfterTimeInMinutes = 1440;
    public bool showIntervalChestTimerCountdown = true;

    /// <summary>It is full.</summary>
    public SceneEvent IntervalChestReadyEvent = new();

    /// <summary>None until the first step towards it.</summary>
    [State] public KVR_ChestData? currentIntervalChest;

    /// <summary>The level that he had reached last.</summary>
    [State] public int levelInterval;

    [State] public int previousIntervalIndex;

    /// <summary>Steps done towards the chest.</summary>
    [State] public int currentChestIntervalIndex;

    [State] public int currentSequentialChestIndex;

    [State] public bool intervalChestDataLoaded;

    /// <summary>A step is to be shown.</summary>
    [State] public bool intervalChestFillAnimReady;

    /// <summary>The last step has been shown: the next may come.</summary>
    [State] public bool intervalChestInitialized = true;

    string StepKey => SystemName + " Chest Interval Index";
    string PreviousLevelKey => SystemName + " Chest Previous Interval Index";
    string LevelKey => SystemName + " Chest Level Interval Index";
    string IntervalChestKey => SystemName + " Interval Chest ID";

    int StepsNeeded => Math.Max(currentIntervalChest?.intervalNeededToOpen ?? 1, 1);

    /// <summary>How far the chest has come, 0 to 1.</summary>
    public float IntervalShare => Math.Min((float)currentChestIntervalIndex / StepsNeeded, 1);

    /// <summary>Until the chest is there, or the next one while none has been chosen.</summary>
    public int StepsLeft =>
        currentIntervalChest is null
            ? chestDropper.GetPossibleChests().FirstOrDefault()?.intervalNeededToOpen ?? 1
            : Math.Max(0, StepsNeeded - currentChestIntervalIndex);

    /// <summary>Full, and not claimed yet.</summary>
    public bool IsIntervalChestReady =>
        currentIntervalChest is not null && currentChestIntervalIndex >= StepsNeeded;

    /// <summary>He has played before: <see cref="levelInterval"/> counts.</summary>
    public bool HasIntervalData => HasKey(LevelKey);

    /// <summary>One step if he has come further, however much further.</summary>
    public void SetChestInterval(int value)
    {
        if (!MayStep())
            return;
        previousIntervalIndex = levelInterval;
        levelInterval = value;
        if (levelInterval > previousIntervalIndex)
            currentChestIntervalIndex++;
        TakeStep();
    }

    public void IncreaseChestInterval()
    {
        if (!MayStep())
            return;
        currentChestIntervalIndex++;
        if (currentIntervalChest is not null)
            currentChestIntervalIndex = Math.Min(currentChestIntervalIndex, StepsNeeded);
        levelInterval = currentChestIntervalIndex;
        previousIntervalIndex = levelInterval - 1;
        TakeStep();
    }

    bool MayStep()
    {
        if (!intervalBased)
            return false;
        if (!intervalChestDataLoaded)
            Load();
        return intervalChestInitialized;
    }

    void TakeStep()
    {
        // Without a step there is nothing to show, and the next one must not wait for it.
        intervalChestFillAnimReady = levelInterval > previousIntervalIndex;
        intervalChestInitialized = !intervalChestFillAnimReady;
        if (intervalChestFillAnimReady && currentIntervalChest is null)
            ChooseIntervalChest();
        Save(false);
        if (spawnIntervalChangeInfoOnNewInterval)
            InitializeIntervalBasedChest();
    }

    void ChooseIntervalChest()
    {
        currentChestIntervalIndex = 1;
        currentIntervalChest = sequentialChestDropping
            ? chestDropper.RequestSequentialIntervalChest(NextInSequence())
            : chestDropper.RequestWeightedChestWithFilters(this);
    }

    public void SetIntervalChestAnimReady(bool newValue) => intervalChestFillAnimReady = newValue;

    /// <summary>Shows the last step, if it has not been shown.</summary>
    public void InitializeIntervalBasedChest()
    {
        if (!intervalBased || !intervalChestFillAnimReady || previousIntervalIndex >= levelInterval)
            return;
        if (currentIntervalChest is null)
            ChooseIntervalChest();
        SpawnIntervalChangeInfo();
        intervalChestFillAnimReady = false;
        intervalChestInitialized = true;
    }

    void SaveInterval()
    {
        SetInt(StepKey, currentChestIntervalIndex);
        SetInt(PreviousLevelKey, previousIntervalIndex);
        SetInt(LevelKey, levelInterval);
        if (currentIntervalChest is { } chest)
            SetInt(IntervalChestKey, chest.chestID);
        else
            DeleteKey(IntervalChestKey);
    }

    void LoadInterval()
    {
        intervalChestDataLoaded = true;
        currentChestIntervalIndex = GetInt(StepKey, currentChestIntervalIndex);
        previousIntervalIndex = GetInt(PreviousLevelKey, previousIntervalIndex);
        levelInterval = GetInt(LevelKey, levelInterval);
        if (!HasKey(IntervalChestKey))
            return;
        currentIntervalChest = FindChest(GetInt(IntervalChestKey, 0));
        if (currentIntervalChest is not null)
            return;
        Log.Warning(
            $"The chest that {SystemName} was filling doesn't exist any more: another one comes",
            this
        );
        if (currentChestIntervalIndex == 0)
            return;
        var steps = currentChestIntervalIndex;
        ChooseIntervalChest();
        currentChestIntervalIndex = steps;
    }
}
