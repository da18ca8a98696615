namespace Duskline.Framework;

/// <summary>
/// Lets content change how a piece comes and goes: first it sets a value here, then it hands it to a piece by
/// number.
/// </summary>
public partial class KVR_MusicManager
{
    public float Volume = 1;
    public float FadeIn = 2;
    public float FadeOut = 2;
    public float DelayTimeFadeOut;
    public bool StartBeggining = true;

    public void SetVolume(int Value) => Volume = Value;

    public void SetFadeIn(int Value) => FadeIn = Value;

    public void SetFadeOut(int Value) => FadeOut = Value;

    public void SetDelayTimeFadeOut(int Value) => DelayTimeFadeOut = Value;

    /// <summary>0 is no.</summary>
    public void SetStartBeginning(int Value) => StartBeggining = Value != 0;

    public void AssignVolume(int Value) => Change(Value, group => group.Volume = Volume);

    public void AssignFadeIn(int Value) => Change(Value, group => group.FadeIn = FadeIn);

    public void AssignFadeOut(int Value) => Change(Value, group => group.FadeOut = FadeOut);

    public void AssignDelayTimeFadeOut(int Value) =>
        Change(Value, group => group.DelayTimeFadeOut = DelayTimeFadeOut);

    public void AssignStartBeginning(int Value) =>
        Change(Value, group => group.StartBeggining = StartBeggining);

    void Change(int index, Action<KVRMusicManagerGroup> change)
    {
        if (Find(index) is { } group)
            change(group);
    }

    /// <summary>Gets every piece ready that must be loaded, one after the other.</summary>
    public IEnumerator<Wait> PreloadMusicClipsAsync()
    {
        foreach (var group in MusicGroup)
        {
            if (group.Clip is not null || group.ClipName == "")
                continue;
            Prepare(group);
            yield return Wait.Until(() => !group.Loading);
            if (group.Source.Alive())
                Log.Info($"Preloaded music clip: {group.ClipName}");
        }
        Log.Info("All music clips preloaded successfully!");
    }
}
