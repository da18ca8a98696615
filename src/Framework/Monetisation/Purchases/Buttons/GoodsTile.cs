using System.Globalization;
using quillmoor.uimanager.runtime;

namespace Duskline.Framework;

/// <summary>One kind of goods for sale: its picture, and how many.</summary>
public sealed class GoodsTile : Component
{
    /// <summary>More of them for a larger heap. Each keeps how clear it is.</summary>
    public List<Image> Icons = [];
    public Text? Amount;

    int count;

    // He may have chosen another language meanwhile, and with it other numbers.
    protected override void OnEnable() => Write();

    /// <param name="goods">What to show.</param>
    /// <param name="heap">So many pictures.</param>
    public void Show(Currency goods, int heap = 1)
    {
        var color = KVR_UIManagerConfig.ColorOf(goods.ItemName);
        var sprite = KVR_ItemDatabaseConfig.Instance?.itemDatabase.GetValueOrDefault(goods.ItemName)?.CardPicture;
        for (int i = 0; i < Icons.Count; i++)
        {
            Icons[i].Object.SetActive(i < heap);
            Icons[i].Sprite = sprite;
            if (color is { } tint)
                Icons[i].Color = tint with { A = Icons[i].Color.A };
        }
        count = goods.Amount;
        Write();
    }

    void Write()
    {
        if (Amount.Alive() && count > 0)
            Amount.Text = count.ToString("N0", CultureInfo.CurrentCulture);
    }
}
