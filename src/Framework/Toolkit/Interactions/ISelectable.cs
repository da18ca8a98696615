namespace Duskline.Framework;

/// <summary>Can be looked at, and is told by whom.</summary>
public interface ISelectable<in T>
{
    void Selected(T by);
    void NotSelected(T by);
}
