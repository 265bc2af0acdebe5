#pragma once

#include "client/names.h"
#include "engine/maths/Vector.h"

namespace engine {
class Mesh;
}

// Points in pairs, one on each side of a way, become a strip of the mesh. Behind each stands its place in the picture.
void AddToStrip(Mesh& mesh, Vector3 one, Vector2 onePlace, Vector3 other, Vector2 otherPlace);
