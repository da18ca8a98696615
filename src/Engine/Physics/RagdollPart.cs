namespace Duskline.Engine;

/// <summary>How a body part moves against the one it hangs on.</summary>
enum Joint
{
    /// <summary>Swings within a cone and twists a little: spine, neck, shoulder, hip.</summary>
    Cone,

    /// <summary>Folds one way only: elbow, knee.</summary>
    Hinge,
}

/// <summary>
/// One body part. All bones run along their own y axis with z to the front, so the numbers hold for both
/// sides.
/// </summary>
/// <param name="Tip">Bone at the other end: the part reaches to it. None: <paramref name="Length"/>
/// counts.</param>
/// <param name="Swing">Cone: degrees around <paramref name="Middle"/>. Hinge: how far it folds.</param>
/// <param name="Middle">Cone: the limb's most natural direction for the right side of a person looking along
/// +z.</param>
/// <param name="Fold">Hinge: where the limb folds to, on its bone's z axis: +1 to the front, −1 to the
/// back.</param>
sealed record RagdollPart(
    string Bone,
    string? Parent,
    string? Tip,
    float Radius,
    float Mass,
    Joint Joint = Joint.Cone,
    float Swing = 0,
    float Twist = 0,
    Vector3 Middle = default,
    float Fold = 0,
    float Length = 0
)
{
    /// <summary>
    /// The weights are a seventh of a person's: the push that the game gives to the pelvis (10) then throws
    /// the body about a metre. At real weight nobody would fall visibly.
    /// </summary>
    public static readonly RagdollPart[] Person =
    [
        new("pelvis", null, "spine2", 0.13f, 1.8f),
        new("spine2", "pelvis", "neck", 0.14f, 3.1f, Swing: 35, Twist: 25, Middle: Vector3.UnitY),
        new("head", "spine2", null, 0.13f, 0.8f, Swing: 45, Twist: 50, Middle: Vector3.UnitY, Length: 0.24f),
        .. Side(".L"),
        .. Side(".R"),
    ];

    static RagdollPart[] Side(string side) =>
        [
            new(
                "upperarm" + side, "spine2", "forearm" + side, 0.055f, 0.4f, Swing: 80, Twist: 40,
                Middle: new(0.75f, -0.35f, 0.45f)
            ),
            new(
                "forearm" + side, "upperarm" + side, "hand" + side, 0.045f, 0.3f, Joint.Hinge, Swing: 140,
                Fold: 1
            ),
            new(
                "thigh" + side, "pelvis", "shin" + side, 0.08f, 1.2f, Swing: 60, Twist: 25,
                Middle: new(0.15f, -0.8f, 0.6f)
            ),
            new(
                "shin" + side, "thigh" + side, "foot" + side, 0.06f, 0.75f, Joint.Hinge, Swing: 135, Fold: -1
            ),
        ];
}
