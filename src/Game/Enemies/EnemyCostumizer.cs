namespace Duskline.Game;

/// <summary>Dresses a soldier: shows one of many parts of each kind, or one of the ready outfits.</summary>
public sealed partial class EnemyCostumizer : Component
{
    public ReadyEnemyCharacter readyEnemyCharacter;
    public _EnemyMasks mask;
    public _EnemyBags bag;
    public _EnemyHeads head;
    public _EnemyVest vest;
    public _EnemyPant pant;
    public _EnemyGlass glass;
    public _EnemyBot bot;
    public _EnemyShirt shirt;
    public _EnemyHands hands;
    public _EnemyHats hats;
    public _EnemyJackets jackets;
    public _EnemyHairs hairs;
    public _EnemyBeards beards;
    public _CharacterObject characterObject;

    // The parts, in the order of the choices above. Lists may be short: what is missing is not shown.

    public List<SceneObject?> _Mask = [];
    public List<SceneObject?> _Bags = [];
    public List<SceneObject?> _Heads = [];
    public List<SceneObject?> _Vest = [];
    public List<SceneObject?> _Pants = [];
    public List<SceneObject?> _Glasses = [];
    public List<SceneObject?> _Bots = [];
    public List<SceneObject?> _Shirts = [];
    public List<SceneObject?> _Hands = [];
    public List<SceneObject?> _Hats = [];
    public List<SceneObject?> _Jackets = [];
    public List<SceneObject?> _Hairs = [];
    public List<SceneObject?> _Beards = [];
    public List<SceneObject?> _CharacterAllObjects = [];

    /// <summary>Colours of the second whole body.</summary>
    public List<Material?> _MaterialList = [];

    /// <summary>Puts on the outfit that was chosen; none changes nothing.</summary>
    public void ChangeCharacter()
    {
        int outfit = (int)readyEnemyCharacter;
        if (outfit == 0)
            return;
        if (outfit > 0 && outfit <= Outfits.Length)
            Choose(Outfits[outfit - 1]);
        int colour = readyEnemyCharacter - ReadyEnemyCharacter.Gang05_Orange;
        if (colour is >= 0 and <= 2)
            Paint(_CharacterAllObjects.ElementAtOrDefault(2), _MaterialList.ElementAtOrDefault(colour));
        SetAllChanges();
    }

    void Choose(byte[] parts)
    {
        mask = (_EnemyMasks)parts[0];
        bag = (_EnemyBags)parts[1];
        head = (_EnemyHeads)parts[2];
        vest = (_EnemyVest)parts[3];
        pant = (_EnemyPant)parts[4];
        glass = (_EnemyGlass)parts[5];
        bot = (_EnemyBot)parts[6];
        shirt = (_EnemyShirt)parts[7];
        hands = (_EnemyHands)parts[8];
        hats = (_EnemyHats)parts[9];
        jackets = (_EnemyJackets)parts[10];
        hairs = (_EnemyHairs)parts[11];
        beards = (_EnemyBeards)parts[12];
        characterObject = (_CharacterObject)parts[13];
    }

    static void Paint(SceneObject? body, Material? material)
    {
        if (!body.Alive() || material is null)
            return;
        var skins = new List<SkinView>();
        body.GetAllInChildren(skins, inactive: true);
        foreach (var skin in skins)
            skin.Material = material;
    }

    /// <summary>Shows what is chosen now.</summary>
    public void SetAllChanges()
    {
        ChangeMask();
        ChangeBag();
        ChangeHead();
        ChangeVest();
        ChangePant();
        ChangeGlass();
        ChangeBot();
        ChangeShirt();
        ChangeHands();
        ChangeHats();
        ChangeJackets();
        ChangeHairs();
        ChangeBeards();
        ChangeCharacterEnum();
    }

    public void ChangeMask() => ShowOrNone(_Mask, (int)mask);

    public void ChangeBag() => ShowOrNone(_Bags, (int)bag);

    public void ChangeHead() => Show(_Heads, (int)head);

    public void ChangeVest() => ShowOrNone(_Vest, (int)vest);

    public void ChangePant() => Show(_Pants, (int)pant);

    public void ChangeGlass() => ShowOrNone(_Glasses, (int)glass);

    public void ChangeBot() => Show(_Bots, (int)bot);

    public void ChangeShirt() => Show(_Shirts, (int)shirt);

    public void ChangeHands() => Show(_Hands, (int)hands);

    public void ChangeHats() => Show(_Hats, (int)hats);

    public void ChangeJackets() => Show(_Jackets, (int)jackets);

    public void ChangeHairs() => Show(_Hairs, (int)hairs);

    public void ChangeBeards() => Show(_Beards, (int)beards);

    public void ChangeCharacterEnum() => Show(_CharacterAllObjects, (int)characterObject);

    // Nobody wears mask, bag, vest or glasses number 0.
    static void ShowOrNone(List<SceneObject?> parts, int index) => Show(parts, index == 0 ? -1 : index);

    static void Show(List<SceneObject?> parts, int index)
    {
        // One object may stand for several numbers: hide first, show last.
        foreach (var part in parts)
            part.OrNull()?.SetActive(false);
        if (index >= 0 && index < parts.Count)
            parts[index].OrNull()?.SetActive(true);
    }
}
