#pragma once

#include "engine/maths/Quaternion.h"
#include "engine/maths/Vector.h"
#include "engine/object/Class.h"
#include "engine/object/Component.h"
#include "engine/object/Ref.h"

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace engine {

// A thing of the scene: a name, a place in the tree and in the world, and components that make it do something.
class Object final : public Tracked {
public:
    // Below a parent, or at the top of the current scene.
    static Ref<Object> Make(std::string name, Ref<Object> parent = {}, bool active = true);

    const std::string& Name() const { return name; }
    void SetName(std::string name);

    Ref<Object> Parent() const;
    // Keeps the place in the world.
    void SetParent(Ref<Object> parent);
    size_t ChildCount() const { return children.size(); }
    Ref<Object> Child(size_t index) const;
    size_t Index() const;
    void SetIndex(size_t index);

    // Below this one, hidden ones included: by path ("a/b"), and the first with a name, however deep.
    Ref<Object> Find(std::string_view path) const;
    Ref<Object> FindFirst(std::string_view name) const;

    // Its own flag, and whether all above it are active too.
    bool IsActiveSelf() const { return activeSelf; }
    bool IsActive() const { return active; }
    void SetActive(bool active);

    // Gives the component that is there already, if there is one.
    template <class T>
    Ref<T> Add();
    // By the name under which the class is registered. None when there is no such class.
    Ref<Component> Add(std::string_view className);

    // The first in component order. T may be an interface.
    template <class T>
    Ref<T> Get() const;
    Ref<Component> Get(std::string_view className) const;
    template <class T>
    std::vector<Ref<T>> GetAll() const;
    // From here upwards.
    template <class T>
    Ref<T> GetAbove() const;
    // From here downwards.
    template <class T>
    Ref<T> GetBelow(bool hidden = false) const;
    template <class T>
    std::vector<Ref<T>> GetAllBelow(bool hidden = false) const;

    // A copy of the tree with its components and their declared fields. References inside the tree point into the copy.
    Ref<Object> Copy(Ref<Object> parent = {}) const;

    // Every Ref to it and to all below tests as none at once. The last steps come when the running step has returned.
    void Destroy();
    // Last steps inside this call.
    void DestroyNow();
    void DestroyAfter(double seconds);

    Vector3 LocalPosition() const { return localPosition; }
    Quaternion LocalRotation() const { return localRotation; }
    Vector3 LocalEuler() const { return ToEuler(localRotation); }
    Vector3 LocalScale() const { return localScale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalEuler(Vector3 degrees) { SetLocalRotation(FromEuler(degrees)); }
    void SetLocalScale(Vector3 scale);

    Vector3 Position() const { return Vector3(World()[3]); }
    Quaternion Rotation() const;
    Vector3 Euler() const { return ToEuler(Rotation()); }
    // The world's scale along its own axes.
    Vector3 Scale() const;
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetEuler(Vector3 degrees) { SetRotation(FromEuler(degrees)); }
    Vector3 Forward() const { return Rotation() * Vector3(0, 0, 1); }
    Vector3 Up() const { return Rotation() * Vector3(0, 1, 0); }
    Vector3 Right() const { return Rotation() * Vector3(1, 0, 0); }
    void LookAt(Vector3 point);

    // From its own space to the world's.
    const Matrix& World() const;
    Vector3 ToWorld(Vector3 local) const { return Vector3(World() * Vector4(local, 1)); }
    Vector3 ToLocal(Vector3 world) const;

private:
    friend class Component;
    friend class Lifecycle;
    friend class Prefab;
    friend class Scene;

    // None is the top of the scene; one that is gone is a failure.
    static Object& TopOr(const Ref<Object>& parent);

    explicit Object(std::string name) : name(std::move(name)) {}
    ~Object();

    Component* Add(const ComponentClass& type);
    // Puts a component in place that is not created yet: its fields come first.
    Component* Prepare(const ComponentClass& type);
    // Brings a prepared tree into the scene: creates its components, and enables them when they are active.
    Ref<Object> Enter(Object& parent);
    void Wake();

    // A destroyed child is there only for those who are destroyed with it.
    bool IsThereFor(const Object& child) const { return child.IsAlive() || !IsAlive(); }
    template <class T>
    void Collect(std::vector<Ref<T>>& found, bool hidden) const;
    Object* CopyTree(Copies& copies) const;
    void CopyFields(const Copies& copies) const;
    void Attach(Object& child);
    void Detach();
    // False when nothing changed.
    bool SpreadActive();
    void MarkDestroyed();
    void MarkMoved();

    std::string name;
    Object* parent = nullptr;
    std::vector<Object*> children;
    std::vector<Component*> components;
    bool activeSelf = true;
    bool active = false;

    Vector3 localPosition{0};
    Vector3 localScale{1};
    Quaternion localRotation = NoRotation;
    mutable Matrix world{1};
    mutable bool moved = true;
};

template <class T>
Ref<T> Object::Add()
{
    auto* added = static_cast<T*>(Add(ComponentClass::Of<T>()));
    return Ref<T>(added, added->GetLife());
}

template <class T>
Ref<T> Object::Get() const
{
    for (Component* each : components)
        if (auto* found = dynamic_cast<T*>(each)) return Ref<T>(found, each->GetLife());
    return {};
}

template <class T>
std::vector<Ref<T>> Object::GetAll() const
{
    std::vector<Ref<T>> found;
    for (Component* each : components)
        if (auto* match = dynamic_cast<T*>(each)) found.emplace_back(match, each->GetLife());
    return found;
}

template <class T>
Ref<T> Object::GetAbove() const
{
    for (const Object* object = this; object; object = object->parent)
        if (Ref<T> found = object->Get<T>(); found.Address()) return found;
    return {};
}

template <class T>
Ref<T> Object::GetBelow(bool hidden) const
{
    if (!active && !hidden) return {};
    if (Ref<T> found = Get<T>(); found.Address()) return found;
    for (Object* child : children) {
        if (!IsThereFor(*child)) continue;
        if (Ref<T> found = child->GetBelow<T>(hidden); found.Address()) return found;
    }
    return {};
}

template <class T>
std::vector<Ref<T>> Object::GetAllBelow(bool hidden) const
{
    std::vector<Ref<T>> found;
    Collect(found, hidden);
    return found;
}

template <class T>
void Object::Collect(std::vector<Ref<T>>& found, bool hidden) const
{
    if (!active && !hidden) return;
    for (Component* each : components)
        if (auto* match = dynamic_cast<T*>(each)) found.emplace_back(match, each->GetLife());
    for (Object* child : children)
        if (IsThereFor(*child)) child->Collect(found, hidden);
}

template <class T>
bool ReadValue(std::string_view text, Object& top, Ref<T>& value)
{
    Ref<Object> object;
    if (!ReadValue(text, top, object)) return false;
    value = object->Get<T>();
    return bool(value);
}

}
