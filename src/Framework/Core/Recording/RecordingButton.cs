namespace Duskline.Framework;

/// <summary>
/// A button on the console that clears the screen for a recording and draws the pointer, until pressed again.
/// </summary>
public sealed class RecordingButton : Component
{
    public Sprite? cursor;
    SceneObject? recording;

    protected override void Start() => KVR_Console.Instance.OrNull()?.SpawnButton("Record", Toggle);

    void Toggle()
    {
        if (recording.Alive())
        {
            World.Destroy(recording);
            return;
        }
        recording = World.New("Recording");
        // The console stays: it ends the recording.
        recording.Add<KVR_RecordingMonitor>().whitelistNames.AddRange([recording.Name, Object.Name]);
        recording.Add<KVR_RecordingCursor>().Configure(cursor, default, default, 1, 0.85f, 20, null);
    }
}
