namespace Duskline.Game;

/// <summary>
/// How hungry and thirsty he may get, for content and for those who ask him; <see cref="SoldierNeeds"/> does the rest.
/// </summary>
public sealed partial class PlayerManager
{
    public float maxHunger = 100;
    public float maxThirst = 100;
    public float statusDrainPerMinute = 5;
    public float statusDrainStartDelay = 1;
    public float statusDrainTickInterval = 1;

    /// <summary>Seconds of the last countdown.</summary>
    public float statusDeathGracePeriod = 10;

    /// <summary>From this share on a value is worth a warning.</summary>
    public float statusCriticalThreshold = 0.3f;
    public KVR_AudioPlay? needToEatSFX;
    public KVR_AudioPlay? needToDrinkSFX;
    public float statusSlideDuration = 0.25f;

    /// <summary>Bars that appear together slide one after the other.</summary>
    public float statusSlideDelay = 0.15f;

    /// <summary>Of the bars, up to a quarter, up to three quarters, and above.</summary>
    public Color lowStatus = new(1, 0, 0);
    public Color middlingStatus = new(1, 0.92156863f, 0.015686275f);
    public Color goodStatus = Color.White;

    /// <summary>Raised with "Hunger", "Thirst" or "Health".</summary>
    public SceneEvent<string> StatusChanged = new();
    SoldierNeeds? needs;
    StatusBars? bars;

    SoldierNeeds Needs
    {
        get
        {
            if (!needs.Alive())
                needs = Get<SoldierNeeds>().OrNull() ?? Object.Add<SoldierNeeds>();
            return needs;
        }
    }

    StatusBars Bars => bars ??= new(this);

    public float hunger { get => Needs.Hunger.Value; set => Needs.Hunger.Value = value; }
    public float thirst { get => Needs.Thirst.Value; set => Needs.Thirst.Value = value; }
    public bool statusDrainActive => Needs.IsDraining;
    public bool needToEatShown { get => Needs.Hunger.IsTold; set => Needs.Hunger.IsTold = value; }
    public bool needToDrinkShown { get => Needs.Thirst.IsTold; set => Needs.Thirst.IsTold = value; }
    public KVR_UIElement? hungerInGameUiElement { get => Needs.Hunger.Element; set => Needs.Hunger.Element = value; }
    public KVR_UIElement? thirstInGameUiElement { get => Needs.Thirst.Element; set => Needs.Thirst.Element = value; }
    public RadialDial? hungerSlider { get => Needs.Hunger.Dial; set => Needs.Hunger.Dial = value; }
    public RadialDial? thirstSlider { get => Needs.Thirst.Dial; set => Needs.Thirst.Dial = value; }

    public bool isHungerCritical => Needs.IsCritical(Needs.Hunger);
    public bool isThirstCritical => Needs.IsCritical(Needs.Thirst);
    public bool ishealthCritical =>
        _health.OrNull() is { } health && health.CurrentHealth <= health.MaxHealth * statusCriticalThreshold;

    public void StartStatusDrain() => Needs.StartDrain();

    public void StopStatusDrain() => Needs.StopDrain();

    public void DrainStatus() => Needs.Drain();

    public void DeathFromHungerGracePeriod() => Needs.CountDown(Needs.Hunger);

    public void DeathFromThirstrGracePeriod() => Needs.CountDown(Needs.Thirst);

    public void IncreaseHunger(float amount) => Needs.Increase(Needs.Hunger, amount);

    public void IncreaseThirst(float amount) => Needs.Increase(Needs.Thirst, amount);

    public void IncreaseHungerPercentage(float percent) => IncreaseHunger(percent / 100 * maxHunger);

    public void IncreaseThirstPercentage(float percent) => IncreaseThirst(percent / 100 * maxThirst);

    public void Heal(float amount)
    {
        _health.OrNull()?.HealthIncrease(amount);
        StatusChanged.Raise("Health");
        StoreHealth();
    }

    public void HealPercentage(float percent) => Heal(percent / 100 * (_health.OrNull()?.Max ?? 0));

    public void UpdatePlayerStatus() => Needs.Restore();

    public void AssignStatusInGames() => Needs.FindCountdowns();

    /// <summary>Fills the bars now, and keeps them right as long as they live.</summary>
    public void ListenToStatusChanges(
        Dictionary<string, (Slider Bar, Image Fill)> bars,
        SceneEvent refresh,
        SceneEvent<string> changed
    ) => Bars.Listen(bars, refresh, changed);

    public void SetupStatusBarsFirstTime(Dictionary<string, (Slider Bar, Image Fill)> bars) => Bars.FillAll(bars);

    public void SetupStatusAfterChange(string status, Slider bar, Image fill) => Bars.Change(status, bar, fill);

    public void SetSlider(Slider bar, Image fill, float value, float most, int place, bool fromZero) =>
        Bars.Slide(bar, fill, value, most, place, fromZero);

    public void CheckValueThreshold(Image fill, float value, float most) => Bars.Colour(fill, value, most);
}
