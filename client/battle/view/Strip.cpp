/*
 * Adds a pair of points to a mesh and joins it to the pair before.
 */
#include "client/battle/view/Strip.h"

#include "engine/model/Mesh.h"

void AddToStrip(Mesh& mesh, Vector3 one, Vector2 onePlace, Vector3 other, Vector2 otherPlace)
{
    const auto next = static_cast<uint32_t>(mesh.points.size());
    mesh.points.insert(mesh.points.end(), {one, other});
    mesh.places.insert(mesh.places.end(), {onePlace, otherPlace});
    // The second pair begins at 2 and gives the triangles 0 1 2 and 2 1 3.
    if (next > 0) mesh.triangles.insert(mesh.triangles.end(), {next - 2, next - 1, next, next, next - 1, next + 1});
}
