namespace Duskline.Engine.Tests;

public sealed class SoundTests : IDisposable
{
    readonly TestHost game = new();
    readonly VoiceMixer mixer = World.Current.System<SoundSystem>().Voices;
    readonly float[] block = new float[960];

    public void Dispose() => game.Dispose();

    static Clip Tone(float seconds, int mostAtOnce = 99)
    {
        var samples = new short[(int)(seconds * 48_000)];
        for (int i = 0; i < samples.Length; i++)
            samples[i] = (short)(16_000 * MathF.Sin(i * 2 * MathF.PI * 100 / 48_000));
        return new(1, 48_000, samples.Length, samples) { MostAtOnce = mostAtOnce };
    }

    static AudioSource Source(Clip clip, Vector3 at = default, float blend = 0)
    {
        var o = World.New("Sound");
        o.Position = at;
        var source = o.Add<AudioSource>();
        (source.Clip, source.SpatialBlend, source.MinDistance, source.MaxDistance) = (clip, blend, 2, 60);
        return source;
    }

    /// <summary>
    /// Loudness on both sides over a tenth of a second, after the game has moved by one frame.
    /// </summary>
    (float Left, float Right) Listen()
    {
        // The silent device lets time pass, too; the tones are long enough.
        game.Frames(1);
        mixer.Render(block);
        double left = 0;
        double right = 0;
        for (int n = 0; n < 10; n++)
        {
            mixer.Render(block);
            for (int i = 0; i < block.Length; i += 2)
            {
                left += block[i] * block[i];
                right += block[i + 1] * block[i + 1];
            }
        }
        return ((float)Math.Sqrt(left / 4800), (float)Math.Sqrt(right / 4800));
    }

    [Fact]
    public void Place_distance_and_groups_decide_how_loud_a_sound_is()
    {
        var source = Source(Tone(60), new(5, 0, 0), 1);
        source.Play();
        var right = Listen();
        Assert.True(right.Right > 3 * right.Left);
        source.Object.Position = new(0, 0, 4);
        float near = Listen().Left;
        source.Object.Position = new(0, 0, 8);
        float far = Listen().Left;
        Assert.Equal(0.5f, far / near, 0.02f);

        Assert.True(Mixer.Set("SFXVolume", -20));
        Assert.Equal(0.1f, Listen().Left / far, 0.005f);
        Assert.True(Mixer.Set("GlobalVolume", -80) && Mixer.Get("GlobalVolume", out float dB) && dB == -80);
        Assert.Equal(0, Listen().Left);
        source.Group = SoundGroup.None;
        Assert.Equal(far, Listen().Left, 0.001f);
        Assert.False(Mixer.Set("Nonsense", 0) || Mixer.Get("Nonsense", out _));
        source.Object.Position = new(0, 0, 61);
        Assert.Equal(0, Listen().Left);
    }

    [Fact]
    public void Sounds_end_on_time_in_real_time_and_stand_still_at_pitch_0()
    {
        var shot = Source(Tone(0.5f));
        var slow = Source(Tone(0.5f));
        using var pause = World.Clock.Hold("menu");
        shot.Play();
        shot.Stop(); // at once: not even its end is heard
        mixer.Render(block);
        Assert.All(block, sample => Assert.Equal(0, sample));
        shot.Play();
        slow.Pitch = 0;
        slow.Play();
        game.Run(0.45f);
        Assert.True(shot.IsPlaying);
        shot.Pause();
        game.Run(1);
        Assert.False(shot.IsPlaying);
        shot.Play();
        Assert.True(shot.IsPlaying);
        game.Run(0.1f);
        Assert.True(!shot.IsPlaying && slow.IsPlaying);
        slow.Object.SetActive(false);
        Assert.False(slow.IsPlaying);
        slow.Play();
        Assert.False(slow.IsPlaying);
    }

    [Fact]
    public void Fade_takes_its_time()
    {
        var music = Source(Tone(60));
        (music.Volume, music.Loop) = (0, true);
        music.Play();
        music.FadeTo(0.4f, 2);
        game.Run(1);
        Assert.Equal(0.2f, music.Volume, 0.01f);
        game.Run(1.1f);
        Assert.Equal(0.4f, music.Volume);
    }

    [Fact]
    public void In_a_crowd_the_quietest_make_room_and_loops_stay_and_nothing_clips()
    {
        var music = Source(Tone(9));
        (music.Loop, music.Volume) = (true, 0.01f);
        music.Play();
        var shots = new List<AudioSource>();
        for (int i = 0; i < 60; i++)
        {
            shots.Add(Source(Tone(9)));
            shots[^1].Volume = 0.1f + i * 0.01f;
            shots[^1].Play();
            mixer.Render(block);
            Assert.All(block, sample => Assert.InRange(sample, -1, 1));
        }
        Assert.True(music.IsPlaying && shots[^1].IsPlaying && !shots[0].IsPlaying);
        Assert.Equal(39, shots.Count(s => s.IsPlaying));

        var tail = Tone(3, mostAtOnce: 2);
        var echoes = Enumerable.Range(0, 4).Select(_ => Source(tail)).ToList();
        echoes.ForEach(e => e.Play());
        Assert.Equal([false, false, true, true], echoes.Select(e => e.IsPlaying));
        var far = Source(tail);
        far.Volume = 0.1f;
        far.Play();
        Assert.Equal([true, true, false], echoes[2..].Append(far).Select(e => e.IsPlaying));
        game.Run(2); // they have died away
        far.Play();
        Assert.True(far.IsPlaying);
    }

    [Fact]
    public void Loops_out_of_earshot_leave_their_voices_to_others_and_come_back()
    {
        var fires = Enumerable.Range(0, 40).Select(_ => Source(Tone(1), new(0, 0, 4), 1)).ToList();
        fires.ForEach(fire => fire.Loop = true);
        fires.ForEach(fire => fire.Play());
        Assert.True(Listen().Left > 0);
        var other = Source(Tone(60));
        other.Play();
        Assert.False(other.IsPlaying);

        fires.ForEach(fire => fire.Object.Position = new(0, 0, 61));
        Listen();
        other.Play();
        Assert.True(other.IsPlaying && fires.TrueForAll(fire => fire.IsPlaying));
        other.Stop();
        Listen();
        Assert.Equal(0, Listen().Left);

        fires[0].Stop();
        fires[1].Pause();
        fires.ForEach(fire => fire.Object.Position = new(0, 0, 4));
        Assert.True(Listen().Left > 0);
        Assert.Equal(38, fires.Count(fire => fire.IsPlaying));
    }

    [Fact]
    public void Shot_is_answered_by_its_echo_but_a_volley_by_two_at_most()
    {
        Assert.Equal(2, EchoesOf(5) / EchoesOf(1), 0.1f);

        float EchoesOf(int shots)
        {
            var echo = Tone(1);
            for (int i = 0; i < shots; i++)
            {
                var shot = Source(Tone(0.1f));
                (shot.Echo, shot.Volume) = (echo, 0.1f);
                shot.Play();
            }
            game.Run(0.3f);
            float heard = Listen().Left;
            game.Run(2);
            return heard;
        }
    }

    [Fact]
    public void Sound_files_read_before_the_sound_card_is_open_are_heard_all_the_same()
    {
        var early = Clip.Load(Path.Combine(ContentFolder.Path!, "sounds/radio_3.ogg"));
        Assert.Null(early.Samples);
        try
        {
            Clip.Decoder = _ => [1, 2];
            Assert.True(SpinWait.SpinUntil(() => early.Samples is not null, 10_000));
        }
        finally
        {
            Clip.Decoder = null;
        }
    }

    [Fact]
    public void Sound_files_know_their_length()
    {
        string folder = Path.Combine(ContentFolder.Path!, "sounds");
        var clips = Directory.GetFiles(folder, "*.ogg").Select(Clip.Load).ToList();
        Assert.All(clips, clip => Assert.InRange(clip.Length, 0.02f, 80));
        var shot = Clip.Load(Path.Combine(folder, "gun_rifle_shot_2.ogg"));
        Assert.InRange(shot.Length, 0.2f, 0.6f);
    }
}
