/*
 * Keeps an object's place relative to its parent and derives its place in the world from the chain
 * of parents. The setters store a local value and mark the object and all below it as moved; World
 * works out the matrix again only for marked ones. World positions and rotations that are set are
 * first turned into the parent's terms.
 */
#include "engine/object/Object.h"

#include <glm/gtc/matrix_inverse.hpp>

namespace engine {

void Object::SetLocalPosition(Vector3 position)
{
    localPosition = position;
    MarkMoved();
}

void Object::SetLocalRotation(Quaternion rotation)
{
    localRotation = rotation;
    MarkMoved();
}

void Object::SetLocalScale(Vector3 scale)
{
    localScale = scale;
    MarkMoved();
}

Quaternion Object::Rotation() const
{
    return parent ? parent->Rotation() * localRotation : localRotation;
}

Vector3 Object::Scale() const
{
    return parent ? parent->Scale() * localScale : localScale;
}

void Object::SetPosition(Vector3 position)
{
    SetLocalPosition(parent ? parent->ToLocal(position) : position);
}

void Object::SetRotation(Quaternion rotation)
{
    SetLocalRotation(parent ? glm::normalize(glm::inverse(parent->Rotation()) * rotation) : rotation);
}

void Object::LookAt(Vector3 point)
{
    SetRotation(LookAlong(point - Position()));
}

Vector3 Object::ToLocal(Vector3 world) const
{
    return Vector3(glm::affineInverse(World()) * Vector4(world, 1));
}

// Worked out when it is asked for. Below one that has moved, everything is marked already.
void Object::MarkMoved()
{
    if (moved) return;
    moved = true;
    for (Object* child : children)
        child->MarkMoved();
}

const Matrix& Object::World() const
{
    if (!moved) return world;
    const glm::mat3 rotation = glm::mat3_cast(localRotation);
    const Matrix local(Vector4(rotation[0] * localScale.x, 0), Vector4(rotation[1] * localScale.y, 0),
                       Vector4(rotation[2] * localScale.z, 0), Vector4(localPosition, 1));
    world = parent ? parent->World() * local : local;
    // The parent has been worked out by now, so an unmarked object has no marked one above it,
    // which MarkMoved relies on to stop early.
    moved = false;
    return world;
}

}
