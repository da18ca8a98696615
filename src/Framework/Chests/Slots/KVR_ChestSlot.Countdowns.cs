using System.Globalization;
using Duskline.Framework;

namespace quillmoor.chestsytem.runtime;

/// <summary>
/// Clocks that run on while the game is closed: a chest's, the place's own if it lasts only a while, and that of a
/// chest that won't stay. They keep what is left and when it ends.
/// </summary>
public sealed partial class KVR_ChestSlot
{
    const float LateShare = 0.2f;
    static readonly TimeSpan second = TimeSpan.FromSeconds(1);
    static readonly Color late = new(1, 0, 0);

    public bool useTimerTextForCountdown = true;
    public bool useFillImageForCountdown = true;
    public Text? countdownText;
    public SceneObject? countdownTextGO;
    public Image? slotCountDownImage;

    /// <summary>Away on a place that the player still has to earn.</summary>
    public SceneObject? slotCountDownGO;

    /// <summary>Says how long a chest will take whose clock has not been started.</summary>
    public Text? neededText;

    /// <summary>There is a countdown to show.</summary>
    [State] public bool isSlotCountdownActive;

    /// <summary>Left until the chest is ready, or until it goes; zero while its clock stands.</summary>
    [State] public TimeSpan chestTimeSpan;

    [State] public DateTime chestScheduledTime;

    /// <summary>Left to the place itself.</summary>
    [State] public TimeSpan slotTimeSpan;

    [State] public DateTime slotScheduledTime;

    Routine? timerCoroutine,
        slotCoroutine,
        destroyCoroutine;
    Color? textColor,
        fillColor;

    DateTime Now => Clock.GetLocalNow().DateTime;

    /// <summary>The countdown's own object may sleep: behind another page, or while he fights.</summary>
    static Routine RunAwake(IEnumerator<Wait> steps) => World.Host.Run(steps);

    /// <summary>
    /// By the clock on the wall, but never more than was left: who sets that clock back must not wait longer.
    /// </summary>
    TimeSpan Left(TimeSpan most, ref DateTime end)
    {
        var left = end - Now;
        if (left <= most)
            return left;
        end = Now + most;
        return most;
    }

    // ---- A chest

    /// <summary>Its end is set already.</summary>
    public void StartChestCountdown(KVR_ChestData ChestData)
    {
        timerCoroutine?.Stop();
        rvImage.OrNull()?.SetActive(true);
        chestState = ChestState.OnCountdown;
        ChangeChestSprite();
        chestSystem.CountdownStartedEvent.Raise(ChestData.timerInMinutes);
        timerCoroutine = RunAwake(ChestCountdown(TimeSpan.FromMinutes(ChestData.timerInMinutes)));
    }

    IEnumerator<Wait> ChestCountdown(TimeSpan whole)
    {
        chestTimeSpan = Left(chestTimeSpan, ref chestScheduledTime);
        while (chestTimeSpan > TimeSpan.Zero)
        {
            ShowTime(chestTimeSpan, whole);
            yield return Wait.RealSeconds(1);
            if (!this.Alive() || chestState != ChestState.OnCountdown)
                yield break;
            chestTimeSpan = Left(chestTimeSpan - second, ref chestScheduledTime);
        }
        ChestReadyToOpen();
    }

    void ChestReadyToOpen()
    {
        timerCoroutine?.Stop();
        rvImage.OrNull()?.SetActive(false);
        isSlotCountdownActive = false;
        chestTimeSpan = TimeSpan.Zero;
        chestState = ChestState.ReadyToOpen;
        ChangeChestSprite();
        ChestReadyAnim.OrNull()?.PlayNext();
        chestSystem.Save(false);
    }

    /// <summary>A chest whose time has passed meanwhile is ready.</summary>
    public void CheckChestSchedule()
    {
        if (isOccupied && chestState == ChestState.OnCountdown && chestScheduledTime < Now)
            ChestReadyToOpen();
    }

    // ---- A place that lasts only a while

    public void StartSlotCountdown()
    {
        slotCoroutine?.Stop();
        // A chest whose clock stands says at the same spot how long it takes.
        TimerVisualControl(chestState is ChestState.Empty or ChestState.OnCountdown);
        var whole = TimeSpan.FromMinutes(chestSystem.temporarySlotTimerInMinutes);
        if (slotTimeSpan == TimeSpan.Zero)
            slotTimeSpan = whole;
        slotScheduledTime = Now + slotTimeSpan;
        slotCoroutine = RunAwake(SlotCountdown(whole));
    }

    IEnumerator<Wait> SlotCountdown(TimeSpan whole)
    {
        isSlotCountdownActive = true;
        while (slotTimeSpan > TimeSpan.Zero)
        {
            // Both clocks share the labels; the chest's is the one he waits for.
            if (chestState != ChestState.OnCountdown)
                ShowTime(slotTimeSpan, whole);
            yield return Wait.RealSeconds(1);
            if (!this.Alive() || !isActive)
                yield break;
            slotTimeSpan = Left(slotTimeSpan - second, ref slotScheduledTime);
        }
        DeactivateSlot();
    }

    public void CheckSlotSchedule()
    {
        if (isDefaultSlot || !isActive || slotScheduledTime >= Now)
            return;
        ChestReadyAnim.OrNull()?.PlayNext();
        DeactivateSlot();
    }

    /// <summary>Its time is up: it goes, or stays until its chest has been opened.</summary>
    public void DeactivateSlot()
    {
        isSlotCountdownActive = isActive = false;
        isLate = true;
        slotTimeSpan = TimeSpan.Zero;
        if (chestState != ChestState.OnCountdown)
            ShowTime(TimeSpan.Zero, TimeSpan.Zero, isLate: true);
        if (isOccupied)
            chestSystem.Save(false);
        else
            chestSystem.RemoveTemporarySlot(this);
        slotCoroutine?.Stop();
    }

    // ---- A chest that won't stay

    public void StartDestroyTimer(int minutesFromNow)
    {
        destroyCoroutine?.Stop();
        if (chestTimeSpan == TimeSpan.Zero)
        {
            chestTimeSpan = TimeSpan.FromMinutes(minutesFromNow);
            chestScheduledTime = Now + chestTimeSpan;
        }
        chestState = ChestState.OnCountdown;
        if (chestSystem.showIntervalChestTimerCountdown)
        {
            isSlotCountdownActive = true;
            if (!isAwaited && (!chestSystem.useSlotsOpenCloseAnim || forSlottingAnim))
                TimerVisualControl(true);
        }
        destroyCoroutine = RunAwake(ChestDestroyCountdown());
    }

    IEnumerator<Wait> ChestDestroyCountdown()
    {
        var whole = TimeSpan.FromMinutes(chestSystem.destroySlottedIntervalChestAfterTimeInMinutes);
        chestTimeSpan = Left(chestTimeSpan, ref chestScheduledTime);
        while (chestTimeSpan > TimeSpan.Zero)
        {
            ShowTime(chestTimeSpan, whole, isLate: chestTimeSpan <= whole * LateShare);
            yield return Wait.RealSeconds(1);
            if (!this.Alive() || chestState != ChestState.OnCountdown)
                yield break;
            chestTimeSpan = Left(chestTimeSpan - second, ref chestScheduledTime);
        }
        CheckChestDestroySchedule();
    }

    /// <summary>A chest that has stayed its time goes, unopened.</summary>
    public void CheckChestDestroySchedule()
    {
        if (forSlottingAnim || ChestData is not { } chest || chestScheduledTime > Now)
            return;
        destroyCoroutine?.Stop();
        isSlotCountdownActive = false;
        RemoveChest(chest);
        ChestReadyAnim.OrNull()?.PlayNext();
    }

    // ---- What the player sees of it

    /// <summary>Until the chest is ready, if its clock runs or were to start now.</summary>
    internal string TimeLeft =>
        TimeText(
            chestTimeSpan != TimeSpan.Zero
                ? chestTimeSpan
                : TimeSpan.FromMinutes(ChestData?.timerInMinutes ?? 0)
        );

    static string TimeText(TimeSpan left) => left.ToString(@"hh\:mm\:ss", CultureInfo.InvariantCulture);

    void ShowTime(TimeSpan left, TimeSpan whole, bool isLate = false)
    {
        if (useTimerTextForCountdown && countdownText.OrNull() is { } text)
        {
            textColor ??= text.Color;
            text.Color = isLate ? late : textColor.Value;
            text.Text = TimeText(left);
        }
        if (!useFillImageForCountdown || slotCountDownImage.OrNull() is not { } fill)
            return;
        fillColor ??= fill.Color;
        fill.Color = isLate ? late : fillColor.Value;
        fill.Fill = whole > TimeSpan.Zero ? (float)(left / whole) : 1;
    }

    /// <summary>How long it takes, and whether a tap would start its clock now.</summary>
    internal void ShowNeeded()
    {
        if (neededText.OrNull() is not { } text || ChestData is not { } chest)
            return;
        var isLong = chest.timerInMinutes >= 60;
        var number = NumberText.Of(isLong ? chest.timerInMinutes / 60 : chest.timerInMinutes);
        var term = (chestSystem.MayStartClock ? "Start" : "") + (isLong ? "Hours" : "Minutes");
        text.Text = chestSystem.Localize(term, text, number, number);
    }

    public void TimerVisualControl(bool activate)
    {
        if (useFillImageForCountdown)
            slotCountDownImage.OrNull()?.Object.SetActive(activate);
        if (useTimerTextForCountdown)
            countdownTextGO.OrNull()?.SetActive(activate);
    }

    /// <summary>For a place that holds a chest: shows its countdown if there is one, or hides it.</summary>
    public void TempTimerTextControl(bool activate)
    {
        if (isOccupied && (isSlotCountdownActive || !activate))
            TimerVisualControl(activate);
    }
}
