using System.Globalization;

namespace Duskline.Game;

/// <summary>
/// Notices streaks: three quick head shots, or three quick body shots, are worth a sound and a word.
/// </summary>
public sealed class ComboManager : Component
{
    // Both counts begin at 3, so that the windows clear them once at the start.
    [State] public int comboCount = 3;
    [State] public float comboTimer;
    public float timeForCombo = 3;
    [State] public float killTime;
    [State] public int comboBodyCount = 3;
    [State] public float comboBodyTimer;
    public float timeBodyForCombo = 3;
    [State] public float killBodyTime;
    public string[] HeadShot1Text = [];
    public string[] HeadShot2Text = [];
    public string[] HeadShot3Text = [];
    public string[] BodyKill1Text = [];
    public string[] BodyKill2Text = [];
    public string[] BodyKill3Text = [];
    public string[] BodyShotText = [];
    public string[] LegShotText = [];
    public string[] LostAStarText = [];
    public string[] LastSecondsText = [];
    public string[] LostStealthStarText = [];
    public string[] MultiKillText = [];
    public KVR_AudioPlay? _ComboSound;

    protected override void Update()
    {
        if (comboCount > 0)
        {
            comboTimer += Clock.Delta;
            killTime += Clock.Delta;
            if (comboTimer > timeForCombo)
                ResetCombo();
        }
        if (comboBodyCount > 0)
        {
            comboBodyTimer += Clock.Delta;
            killBodyTime += Clock.Delta;
            if (comboBodyTimer > timeBodyForCombo)
                ResetBodyCombo();
        }
    }

    /// <summary>A head shot.</summary>
    public void EnemyShot()
    {
        switch (++comboCount)
        {
            case 1:
                comboTimer = killTime = 0;
                Say(HeadShot1Text);
                break;
            case 2:
                Say(HeadShot2Text, killTime);
                break;
            default:
                Say(HeadShot3Text, killTime);
                PlayComboSound();
                ResetCombo();
                break;
        }
    }

    public void EnemyBodyShotCombo()
    {
        switch (++comboBodyCount)
        {
            case 1:
                comboBodyTimer = killBodyTime = 0;
                Say(BodyKill1Text);
                break;
            case 2:
                Say(BodyKill2Text);
                break;
            default:
                Say(BodyKill3Text, killBodyTime);
                PlayComboSound();
                ResetBodyCombo();
                break;
        }
    }

    public void BodyShot() => Say(BodyShotText);

    public void LegShot() => Say(LegShotText);

    public void LostAStar() => Say(LostAStarText);

    public void LastTenSeconds() => Say(LastSecondsText);

    public void AlarmStartWarn() => Say(LostStealthStarText);

    public void MultiKill() => Say(MultiKillText);

    public void ResetCombo()
    {
        comboCount = 0;
        comboTimer = killTime = 0;
    }

    public void ResetBodyCombo()
    {
        comboBodyCount = 0;
        comboBodyTimer = killBodyTime = 0;
    }

    /// <summary>Any one of the lines.</summary>
    public string TextReturn(string[] lines) =>
        lines.Length == 0 ? "" : lines[World.Random.Range(0, lines.Length)].Replace("<timetext>", "[value]");

    void PlayComboSound() =>
        _ComboSound?.Play(Here.Player?.Object);

    void Say(string[] lines, float? seconds = null)
    {
        var line = TextReturn(lines);
        if (seconds is { } time)
            line = line.Replace("[value]", time.ToString("F2", CultureInfo.InvariantCulture));
        Here.Game?.SendMessageScreenUI(line, null, Color.White, Color.White);
    }
}
