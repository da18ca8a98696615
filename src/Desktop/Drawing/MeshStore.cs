using System.Runtime.InteropServices;

namespace Duskline.Desktop;

/// <summary>
/// All meshes in one pair of buffers on the graphics card, so that drawing never has to switch.
/// </summary>
sealed unsafe class MeshStore
{
    readonly record struct Part(int FirstIndex, int IndexCount, int FirstVertex);

    readonly List<Part> parts = [];
    readonly uint vertexBuffer,
        indexBuffer;
    int vertexRoom,
        indexRoom,
        vertexCount,
        indexCount;
    public readonly uint Corners;

    public MeshStore()
    {
        Corners = Gl.Make(Gl.GenVertexArrays);
        vertexBuffer = Gl.Make(Gl.GenBuffers);
        indexBuffer = Gl.Make(Gl.GenBuffers);
        Gl.BindVertexArray(Corners);
        Gl.BindBuffer(Gl.ArrayBuffer, vertexBuffer);
        Gl.BindBuffer(Gl.ElementBuffer, indexBuffer);
        Gl.VertexAttribPointer(0, 3, Gl.Float, 0, sizeof(Vertex), (void*)0);
        Gl.VertexAttribPointer(1, 4, Gl.SByte, 1, sizeof(Vertex), (void*)12);
        Gl.VertexAttribPointer(2, 4, Gl.Byte, 1, sizeof(Vertex), (void*)16);
        Gl.VertexAttribPointer(3, 4, Gl.SByte, 1, sizeof(Vertex), (void*)20);
        Gl.VertexAttribIPointer(4, 4, Gl.Byte, sizeof(Vertex), (void*)24);
        Gl.VertexAttribPointer(5, 4, Gl.Byte, 1, sizeof(Vertex), (void*)28);
        for (uint i = 0; i < 6; i++)
            Gl.EnableVertexAttribArray(i);
        Gl.BindVertexArray(0);
    }

    /// <summary>Takes over meshes that appeared since the last frame.</summary>
    public void Add(List<Mesh> meshes)
    {
        if (parts.Count == meshes.Count)
            return;
        int known = parts.Count;
        foreach (var mesh in CollectionsMarshal.AsSpan(meshes)[known..])
        {
            parts.Add(new(indexCount, mesh.Indices.Length, vertexCount));
            vertexCount += mesh.Vertices.Length;
            indexCount += mesh.Indices.Length;
        }
        Gl.BindVertexArray(Corners);
        Gl.BindBuffer(Gl.ArrayBuffer, vertexBuffer);
        if (vertexCount > vertexRoom || indexCount > indexRoom)
        {
            // The whole road fits: to get more memory and copy everything into it would stop the picture.
            vertexRoom = Math.Max(vertexCount * 3 / 2, 1 << 19);
            indexRoom = Math.Max(indexCount * 3 / 2, 1 << 20);
            Gl.BufferData(Gl.ArrayBuffer, (nint)vertexRoom * sizeof(Vertex), null, Gl.Static);
            Gl.BufferData(Gl.ElementBuffer, (nint)indexRoom * sizeof(uint), null, Gl.Static);
            known = 0;
        }
        for (int i = known; i < meshes.Count; i++)
        {
            var mesh = meshes[i];
            fixed (Vertex* v = mesh.Vertices)
                Gl.BufferSubData(
                    Gl.ArrayBuffer,
                    (nint)parts[i].FirstVertex * sizeof(Vertex),
                    (nint)mesh.Vertices.Length * sizeof(Vertex),
                    v
                );
            fixed (uint* n = mesh.Indices)
                Gl.BufferSubData(
                    Gl.ElementBuffer,
                    (nint)parts[i].FirstIndex * sizeof(uint),
                    (nint)mesh.Indices.Length * sizeof(uint),
                    n
                );
        }
        Gl.BindVertexArray(0);
    }

    public void Free()
    {
        Gl.Free(Gl.DeleteVertexArrays, [Corners]);
        Gl.Free(Gl.DeleteBuffers, [vertexBuffer, indexBuffer]);
    }

    /// <summary>Draws all copies of one batch; returns their triangles.</summary>
    public int Draw(in Batch batch)
    {
        var part = parts[batch.Mesh];
        Gl.DrawElementsInstancedBaseVertex(
            Gl.Triangles,
            part.IndexCount,
            Gl.UInt,
            (void*)((nint)part.FirstIndex * sizeof(uint)),
            batch.Count,
            part.FirstVertex
        );
        return part.IndexCount / 3 * batch.Count;
    }
}
