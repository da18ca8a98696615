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
        // All off before any goes on: one object may stand in several lists.
        foreach (var (parts, _) in Choices)
            Hide(parts);
        foreach (var (parts, index) in Choices)
            Show(parts, index);
    }

    // Nobody wears mask, bag, vest or glasses number 0; of everything else there is a number 0.
    (List<SceneObject?> Parts, int Index)[] Choices =>
        [
            (_Mask, OrNothing((int)mask)),
            (_Bags, OrNothing((int)bag)),
            (_Heads, (int)head),
            (_Vest, OrNothing((int)vest)),
            (_Pants, (int)pant),
            (_Glasses, OrNothing((int)glass)),
            (_Bots, (int)bot),
            (_Shirts, (int)shirt),
            (_Hands, (int)hands),
            (_Hats, (int)hats),
            (_Jackets, (int)jackets),
            (_Hairs, (int)hairs),
            (_Beards, (int)beards),
            (_CharacterAllObjects, (int)characterObject),
        ];

    static int OrNothing(int index) => index == 0 ? -1 : index;

    void Change(int choice)
    {
        var (parts, index) = Choices[choice];
        Hide(parts);
        Show(parts, index);
    }

    public void ChangeMask() => Change(0);

    public void ChangeBag() => Change(1);

    public void ChangeHead() => Change(2);

    public void ChangeVest() => Change(3);

    public void ChangePant() => Change(4);

    public void ChangeGlass() => Change(5);

    public void ChangeBot() => Change(6);

    public void ChangeShirt() => Change(7);

    public void ChangeHands() => Change(8);

    public void ChangeHats() => Change(9);

    public void ChangeJackets() => Change(10);

    public void ChangeHairs() => Change(11);

    public void ChangeBeards() => Change(12);

    public void ChangeCharacterEnum() => Change(13);

    static void Hide(List<SceneObject?> parts)
    {
        foreach (var part in parts)
            part.OrNull()?.SetActive(false);
    }

    static void Show(List<SceneObject?> parts, int index)
    {
        if (index >= 0 && index < parts.Count)
            parts[index].OrNull()?.SetActive(true);
    }
}
