namespace Duskline.Framework;

/// <summary>Counts up to a number and says when it is reached.</summary>
public class KVR_Mission : Component
{
    /// <summary>The count to reach.</summary>
    public int MissionNumber;
    public SceneEvent MissionCompleted = new();
    public SceneEvent MissionIncreased = new();
    public SceneEvent MissionDecreased = new();
    public bool MissionCompletedOk;
    public int MissionIncreaserNum;

    /// <summary>Counts nothing while set.</summary>
    public bool MissionsCancel;

    public void MissionIncrease()
    {
        if (MissionsCancel)
            return;
        MissionIncreaserNum++;
        MissionIncreased.Raise();
        if (MissionIncreaserNum == MissionNumber)
            MissionComp();
    }

    public void MissionDecrease()
    {
        if (MissionsCancel || MissionCompletedOk)
            return;
        MissionIncreaserNum--;
        MissionDecreased.Raise();
    }

    public void MissionComp()
    {
        MissionCompleted.Raise();
        MissionCompletedOk = true;
    }

    public void ResetMission() => (MissionCompletedOk, MissionIncreaserNum) = (false, 0);

    public void ResetFunc() => ResetMission();

    /// <summary>Starts again unless the number has been reached.</summary>
    public void CheckMissionCompleteOrNot()
    {
        if (MissionIncreaserNum < MissionNumber)
            ResetMission();
    }

    public void CancelMissionScript() => MissionsCancel = true;

    public void ActivateAgainMissionScript() => MissionsCancel = false;
}
