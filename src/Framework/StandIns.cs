// Stand-ins for classes that are still being written. Whoever lands the real one deletes its line here.
#pragma warning disable CA1822
namespace quillmoor.uimanager.runtime
{
    public sealed class KVR_CurrencyUIController : Component { [State] public Duskline.Framework.KVR_InventoryManager? inventoryManager; [State] public KVR_InventoryUIManager? inventoryUiManager; public void ShowCurrencyUI(string group) { } public void HideCurrencyUI(string group) { } public void RefreshCurrencyUI(string itemName) { } }
}
