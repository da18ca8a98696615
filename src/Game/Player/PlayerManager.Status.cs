namespace Duskline.Game;

/// <summary>
/// He gets hungry and thirsty. Who lets it come to the end has a few seconds left to eat or drink.
/// </summary>
public sealed partial class PlayerManager
{
    const string HungerKey = "PlayerHunger";
    const string ThirstKey = "PlayerThirst";

    /// <summary>Who was saved starving comes back with so much.</summary>
    const float LeastAtStart = 10;

    [State] public float hunger = 100;
    public float maxHunger = 100;
    [State] public float thirst = 100;
    public float maxThirst = 100;
    public float statusDrainPerMinute = 5;
    public float statusDrainStartDelay = 1;
    public float statusDrainTickInterval = 1;

    /// <summary>Seconds of the last countdown.</summary>
    public float statusDeathGracePeriod = 10;

    /// <summary>From this share on a value is worth a warning.</summary>
    public float statusCriticalThreshold = 0.3f;
    [State] public bool statusDrainActive;
    [State] public bool needToEatShown;
    [State] public bool needToDrinkShown;
    [State] public KVR_UIElement? hungerInGameUiElement;
    [State] public KVR_UIElement? thirstInGameUiElement;
    [State] public RadialDial? hungerSlider;
    [State] public RadialDial? thirstSlider;
    public KVR_AudioPlay? needToEatSFX;
    public KVR_AudioPlay? needToDrinkSFX;

    /// <summary>Raised with "Hunger", "Thirst" or "Health".</summary>
    public SceneEvent<string> StatusChanged = new();
    Tween? hungerCountdown;
    Tween? thirstCountdown;

    public bool isHungerCritical => hunger <= maxHunger * statusCriticalThreshold;
    public bool isThirstCritical => thirst <= maxThirst * statusCriticalThreshold;
    public bool ishealthCritical =>
        _health.OrNull() is { } health && health.CurrentHealth <= health.MaxHealth * statusCriticalThreshold;

    // Falling.

    public void StartStatusDrain()
    {
        if (statusDrainActive)
            return;
        statusDrainActive = true;
        Later(nameof(DrainStatus), statusDrainStartDelay, DrainStatus, statusDrainTickInterval);
    }

    public void StopStatusDrain()
    {
        statusDrainActive = false;
        CancelLater(nameof(DrainStatus));
    }

    public void DrainStatus()
    {
        float loss = statusDrainPerMinute / 60 * statusDrainTickInterval;
        var (hungerBefore, thirstBefore) = (hunger, thirst);
        hunger = Math.Clamp(hunger - loss, 0, maxHunger);
        thirst = Math.Clamp(thirst - loss, 0, maxThirst);
        PlayerPrefsKVR.SetFloat(HungerKey, hunger);
        PlayerPrefsKVR.SetFloat(ThirstKey, thirst);
        if (!needToEatShown && isHungerCritical)
        {
            Notice("I need to eat something");
            needToEatShown = true;
            needToEatSFX?.Play();
        }
        if (hungerBefore > 0 && hunger <= 0)
        {
            Notice("I really need to eat something");
            BeginCountdown(hungerInGameUiElement, hungerSlider, DeathFromHungerGracePeriod);
        }
        if (!needToDrinkShown && isThirstCritical)
        {
            Notice("I need to drink something");
            needToDrinkShown = true;
            needToDrinkSFX?.Play();
        }
        if (thirstBefore > 0 && thirst <= 0)
        {
            Notice("I really need to drink something");
            BeginCountdown(thirstInGameUiElement, thirstSlider, DeathFromThirstrGracePeriod);
        }
        if (!isHungerCritical && !isThirstCritical)
            return;
        Game.OrNull()?.SetBackpackNotificationActive(true);
    }

    void BeginCountdown(KVR_UIElement? element, RadialDial? dial, Action step)
    {
        element.OrNull()?.Open();
        if (dial.Alive())
            dial.Value = 1;
        Later(step.Method.Name, 1, step, 1);
    }

    public void DeathFromHungerGracePeriod() =>
        hungerCountdown = CountDown(hungerSlider, hungerInGameUiElement, nameof(DeathFromHungerGracePeriod));

    public void DeathFromThirstrGracePeriod() =>
        thirstCountdown = CountDown(thirstSlider, thirstInGameUiElement, nameof(DeathFromThirstrGracePeriod));

    Tween? CountDown(RadialDial? dial, KVR_UIElement? element, string schedule)
    {
        // Nobody starves while he looks for food in his backpack.
        if (!dial.Alive() || !statusDrainActive)
            return null;
        return Tween
            .Value(() => dial.Value, value => dial.Value = value, dial.Value - 1 / statusDeathGracePeriod, 1)
            .Ease(Ease.Linear)
            .Link(this)
            .OnComplete(() =>
            {
                // The last step may be on its way when he reaches a chest: he would fall under its window.
                if (dial.Value > 0.0001f || !statusDrainActive)
                    return;
                CancelLater(schedule);
                element.OrNull()?.Close();
                if (!IsDead)
                    PlayerDeadFunc();
            });
    }

    // Rising.

    public void IncreaseHunger(float amount)
    {
        hunger = Math.Clamp(hunger + amount, 0, maxHunger);
        StatusChanged.Raise("Hunger");
        needToEatShown &= isHungerCritical;
        EndCountdown(nameof(DeathFromHungerGracePeriod), hungerCountdown, hungerInGameUiElement);
        PlayerPrefsKVR.SetFloat(HungerKey, hunger);
    }

    public void IncreaseThirst(float amount)
    {
        thirst = Math.Clamp(thirst + amount, 0, maxThirst);
        StatusChanged.Raise("Thirst");
        needToDrinkShown &= isThirstCritical;
        EndCountdown(nameof(DeathFromThirstrGracePeriod), thirstCountdown, thirstInGameUiElement);
        PlayerPrefsKVR.SetFloat(ThirstKey, thirst);
    }

    void EndCountdown(string schedule, Tween? step, KVR_UIElement? element)
    {
        CancelLater(schedule);
        // A bite in the last second still saves him.
        step?.Kill();
        if (element.Alive() && element.IsOpen)
            element.Close();
    }

    public void IncreaseHungerPercentage(float percent) => IncreaseHunger(percent / 100 * maxHunger);

    public void IncreaseThirstPercentage(float percent) => IncreaseThirst(percent / 100 * maxThirst);

    public void Heal(float amount)
    {
        _health.OrNull()?.HealthIncrease(amount);
        StatusChanged.Raise("Health");
        StoreHealth();
    }

    public void HealPercentage(float percent) => Heal(percent / 100 * (_health.OrNull()?.Max ?? 0));

    // Beginning.

    public void UpdatePlayerStatus()
    {
        hunger = thirst = 0;
        IncreaseHunger(Stored(HungerKey, maxHunger));
        IncreaseThirst(Stored(ThirstKey, maxThirst));
    }

    static float Stored(string key, float most) =>
        Math.Max(1, Math.Min(most, Math.Max(LeastAtStart, PlayerPrefsKVR.GetFloat(key, most))));

    /// <summary>Finds the two countdowns on the screen.</summary>
    public void AssignStatusInGames()
    {
        if (Game.OrNull()?.currentInGame.OrNull()?.UIElements is not { } parts)
            return;
        Take(parts, 0, ref hungerInGameUiElement, ref hungerSlider);
        Take(parts, 1, ref thirstInGameUiElement, ref thirstSlider);
    }

    static void Take(List<KVR_UIElement> parts, int index, ref KVR_UIElement? element, ref RadialDial? dial)
    {
        if (!element.Alive() && index < parts.Count)
            element = parts[index];
        if (!element.Alive())
            return;
        element.Initialize();
        element.Close();
        if (!dial.Alive() && element.gameObjects is [var first, ..])
            dial = first.OrNull()?.GetInChildren<RadialDial>(inactive: true);
    }
}
