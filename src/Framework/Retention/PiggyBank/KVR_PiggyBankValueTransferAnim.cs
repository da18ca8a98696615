namespace quillmoor.piggybank.runtime;

/// <summary>
/// The notice that something goes into the piggy bank: puts it in, counts it up and goes by itself. All of it
/// in real time: the game may stand still.
/// </summary>
public sealed class KVR_PiggyBankValueTransferAnim : KVR_UIElement
{
    KVR_PiggyBankConfig? _config;
    Routine? _delayCoroutine;
    Tween? counting;
    int _targetValue;
    bool preCloseAssigned;

    public void Initialize(KVR_PiggyBankConfig config)
    {
        _config = config;
        SetTexts(["0"]);
        _delayCoroutine?.Stop();
        if (config.delayStart > 0)
            _delayCoroutine = Run(StartLater(config.delayStart));
        else
            StartAnimation();
    }

    IEnumerator<Wait> StartLater(float delay)
    {
        yield return Wait.RealSeconds(delay);
        StartAnimation();
    }

    void StartAnimation()
    {
        _targetValue = _config!.valuesPerLevel;
        if (KVR_PiggyBankManager.Instance.OrNull() is { } bank)
        {
            bank.AddToPiggyBankOnWin(_targetValue);
            // The bank has rules of its own, and what streaks and leaders brought went in silently.
            _targetValue = bank.TakeUntold();
        }
        if (_targetValue <= 0)
        {
            ForceClose();
            return;
        }
        ForceOpen();
        CountUp();
        if (!preCloseAssigned)
            PreCloseAction.Add(StopTextAnimation);
        preCloseAssigned = true;
        CloseTimer(_config!.activeDuration);
    }

    void CountUp()
    {
        if (counting is { IsRunning: true })
            return;
        var shown = 0;
        counting = Tween
            .Value(() => shown, value => ShowValue(shown = value), _targetValue, _config!.textAnimDuration)
            .Ease(Ease.Linear)
            .RealTime()
            .Link(this);
    }

    void ShowValue(int value) => SetTexts([NumberText.Of(value)]);

    void StopTextAnimation()
    {
        if (counting is not { IsRunning: true })
            return;
        counting.Kill();
        ShowValue(_targetValue);
    }
}
