namespace Duskline.Game;

/// <summary>Shows health, hunger and thirst in the menus.</summary>
public sealed partial class PlayerManager
{
    static readonly Color low = new(1, 0, 0);
    static readonly Color middling = new(1, 0.92156863f, 0.016f);

    public float statusSlideDuration = 0.25f;

    /// <summary>Bars that appear together slide one after the other.</summary>
    public float statusSlideDelay = 0.15f;

    /// <summary>Fills the bars now, and keeps them right as long as they live.</summary>
    public void ListenToStatusChanges(
        Dictionary<string, (Slider Bar, Image Fill)> bars,
        SceneEvent refresh,
        SceneEvent<string> changed
    )
    {
        SetupStatusBarsFirstTime(bars);
        refresh.Add(Refresh);
        changed.Add(Follow);

        void Refresh()
        {
            if (StillThere())
                SetupStatusBarsFirstTime(bars);
        }

        void Follow(string status)
        {
            if (StillThere() && bars.TryGetValue(status, out var bar))
                SetupStatusAfterChange(status, bar.Bar, bar.Fill);
        }

        bool StillThere()
        {
            foreach (var (bar, _) in bars.Values)
                if (bar.Alive())
                    return true;
            refresh.Remove(Refresh);
            changed.Remove(Follow);
            return false;
        }
    }

    public void SetupStatusBarsFirstTime(Dictionary<string, (Slider Bar, Image Fill)> bars)
    {
        foreach (var (status, (bar, fill)) in bars)
        {
            if (!bar.Alive())
                continue;
            (bar.Min, bar.Max) = (0, 1);
            var (value, most, place) = Status(status);
            SetSlider(bar, fill, value, most, place, true);
        }
    }

    public void SetupStatusAfterChange(string status, Slider bar, Image fill)
    {
        var (value, most, _) = Status(status);
        SetSlider(bar, fill, value, most, 0, false);
    }

    (float Value, float Most, int Place) Status(string name) =>
        name switch
        {
            "Health" => (_health.OrNull()?.CurrentHealth ?? 0, _health.OrNull()?.MaxHealth ?? 1, 1),
            "Hunger" => (hunger, maxHunger, 2),
            "Thirst" => (thirst, maxThirst, 3),
            _ => (0, 1, 0),
        };

    public void SetSlider(Slider bar, Image fill, float value, float most, int place, bool fromZero)
    {
        if (!bar.Alive())
            return;
        var slide = Tween
            .SliderValue(bar, Maths.Remap(value, 0, most, 0, 1), statusSlideDuration)
            .Ease(Ease.OutQuad)
            .Delay(statusSlideDelay * place)
            .OnComplete(() => CheckValueThreshold(fill, value, most));
        if (fromZero)
            slide.From(0);
    }

    public void CheckValueThreshold(Image fill, float value, float most)
    {
        var color =
            value <= most * 0.25f ? low
            : value <= most * 0.75f ? middling
            : Color.White;
        if (fill.Alive())
            Tween.Colour(fill, color, 0.5f).Ease(Ease.OutQuad);
    }
}
