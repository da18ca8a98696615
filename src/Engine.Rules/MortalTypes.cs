using System.Collections.Generic;
using System.Linq;
using Microsoft.CodeAnalysis;

/// <summary>
/// Types whose values can be destroyed: engine objects, and the game's own interfaces that they implement.
/// </summary>
sealed class MortalTypes
{
    readonly INamedTypeSymbol root;
    readonly Lazy<HashSet<ISymbol>> interfaces;

    MortalTypes(Compilation compilation, INamedTypeSymbol root)
    {
        this.root = root;
        interfaces = new(() => FindInterfaces(compilation));
    }

    /// <summary>None for code that does not know the engine.</summary>
    public static MortalTypes? In(Compilation compilation) =>
        compilation.GetTypeByMetadataName("Duskline.Engine.EngineObject") is { } root
            ? new MortalTypes(compilation, root)
            : null;

    public bool Contains(ITypeSymbol? type) =>
        type switch
        {
            null => false,
            ITypeParameterSymbol parameter => parameter.ConstraintTypes.Any(Contains),
            { TypeKind: TypeKind.Interface } => interfaces.Value.Contains(type.OriginalDefinition),
            _ => Derives(type),
        };

    bool Derives(ITypeSymbol type)
    {
        for (ITypeSymbol? at = type; at is not null; at = at.BaseType)
            if (SymbolEqualityComparer.Default.Equals(at, root))
                return true;
        return false;
    }

    HashSet<ISymbol> FindInterfaces(Compilation compilation)
    {
        var found = new HashSet<ISymbol>(SymbolEqualityComparer.Default);
        foreach (
            var assembly in compilation.SourceModule.ReferencedAssemblySymbols.Append(compilation.Assembly)
        )
            if (KnowsEngine(assembly))
                AddInterfaces(assembly.GlobalNamespace, found);
        return found;
    }

    void AddInterfaces(INamespaceOrTypeSymbol within, HashSet<ISymbol> found)
    {
        foreach (var member in within.GetMembers())
        {
            if (member is INamedTypeSymbol { TypeKind: TypeKind.Class } type && Derives(type))
                foreach (var implemented in type.AllInterfaces)
                    // Not IDisposable and the like: those are mostly other things.
                    if (KnowsEngine(implemented.ContainingAssembly))
                        found.Add(implemented.OriginalDefinition);
            if (member is INamespaceOrTypeSymbol inner)
                AddInterfaces(inner, found);
        }
    }

    bool KnowsEngine(IAssemblySymbol assembly) =>
        SymbolEqualityComparer.Default.Equals(assembly, root.ContainingAssembly)
        || assembly.Modules.Any(module =>
            module.ReferencedAssemblies.Contains(root.ContainingAssembly.Identity)
        );
}
