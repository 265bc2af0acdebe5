/*
 * Keeps the tree of objects, and takes changes of activity, copies and destruction through it. An
 * object owns its components and children by plain pointers and deletes them with itself, while
 * callers from outside hold Refs. Destroying ends the Refs of the whole tree at once, but leaves
 * last steps and memory to Lifecycle. Component code may change the tree while it is being told
 * something, so the loops that call it go by index and read the size anew.
 */
#include "engine/object/Object.h"

#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/object/Lifecycle.h"
#include "engine/object/Step.h"
#include "engine/object/Timers.h"

#include <algorithm>
#include <utility>

namespace engine {

Object& Object::TopOr(const Ref<Object>& parent)
{
    if (parent) return *parent;
    // An empty Ref has the default life and means the top of the scene. One whose object is gone
    // still has its old life, and throws.
    if (parent.GetLife() != Life()) throw MissingObject();
    return Scene::Current();
}

Ref<Object> Object::Make(std::string name, Ref<Object> parent, bool active)
{
    // Comes before the new object, so that a parent that is gone throws before anything is
    // allocated.
    Object& above = TopOr(parent);
    auto* made = new Object(std::move(name));
    above.Attach(*made);
    made->activeSelf = active;
    made->active = active && above.active;
    return made;
}

Object::~Object()
{
    for (Component* component : components)
        delete component;
    for (Object* child : children)
        delete child;
}

void Object::SetName(std::string name)
{
    this->name = std::move(name);
}

Ref<Object> Object::Parent() const
{
    // The top of a scene shows to nobody.
    return parent && parent->parent ? parent : nullptr;
}

void Object::SetParent(Ref<Object> to)
{
    if (!IsAlive()) return;
    Object& target = TopOr(to);
    // The walk begins at the target itself and ends at the top, so neither the object nor anything
    // below it passes. Nothing has been changed yet when this throws.
    for (Object* above = &target; above; above = above->parent)
        if (above == this) throw std::invalid_argument("an object can't be put below itself: " + name);
    if (&target == parent) return;

    // Taken before Detach, because the place in the world depends on the old parent.
    const Vector3 position = Position(), scale = Scale();
    const Quaternion rotation = Rotation();
    Detach();
    target.Attach(*this);
    // A world scale of 3 below a parent of scale 2 becomes a local 1.5. A parent's scale of 0
    // can't be divided by, so the world's value is used as it is.
    const Vector3 above = parent->Scale();
    for (int i = 0; i < 3; i++)
        localScale[i] = above[i] != 0 ? scale[i] / above[i] : scale[i];
    SetRotation(rotation);
    SetPosition(position);
    // Comes last, so that components that are enabled or disabled by the move find the object in
    // its new place.
    SpreadActive();
}

Ref<Object> Object::Child(size_t index) const
{
    return index < children.size() ? children[index] : nullptr;
}

size_t Object::Index() const
{
    return parent ? size_t(std::ranges::find(parent->children, this) - parent->children.begin()) : 0;
}

void Object::SetIndex(size_t index)
{
    if (!parent) return;
    auto& all = parent->children;
    // The index counts without the object itself: in a, b, c, moving a to 2 gives b, c, a.
    // Anything larger also means the end.
    all.erase(all.begin() + Index());
    all.insert(all.begin() + std::min(index, all.size()), this);
}

Ref<Object> Object::Find(std::string_view path) const
{
    const size_t slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (Object* child : children) {
        // Siblings may share a name: for "a/b", a first a without a b below it doesn't end the
        // search.
        if (child->name != first || !IsThereFor(*child)) continue;
        if (slash == path.npos) return child;
        // Asks for the address, since below a destroyed object the find may be destroyed too and
        // would test as none.
        if (Ref<Object> found = child->Find(path.substr(slash + 1)); found.Address()) return found;
    }
    return {};
}

Ref<Object> Object::FindFirst(std::string_view name) const
{
    for (Object* child : children) {
        if (!IsThereFor(*child)) continue;
        if (child->name == name) return child;
        // Goes deep first: a match far below the first child wins over the second child itself.
        if (Ref<Object> found = child->FindFirst(name); found.Address()) return found;
    }
    return {};
}

void Object::SetActive(bool active)
{
    activeSelf = active;
    if (IsAlive()) SpreadActive();
}

// What a component does when it is told may turn the object again: then that call has told the rest.
bool Object::SpreadActive()
{
    const bool now = activeSelf && parent && parent->active;
    if (now == active) return false;
    // Set before anyone is told, so that components see the new state and a nested SetActive
    // compares with it.
    active = now;
    for (size_t i = 0; i < components.size() && active == now; i++)
        now ? Lifecycle::Enable(*components[i]) : Lifecycle::Disable(*components[i]);
    // It may also have moved children about: nobody is left out.
    for (bool changed = true; std::exchange(changed, false);)
        for (size_t i = 0; i < children.size() && active == now; i++)
            changed |= children[i]->SpreadActive();
    return true;
}

Component* Object::Add(const ComponentClass& type)
{
    // Compares the exact class; a component of a derived class doesn't count as this one.
    for (Component* each : components)
        if (each->type == &type) return each;
    Component* added = Prepare(type);
    // A destroyed object can still be given components. Theirs must test as none like the others,
    // and Enable then refuses them.
    if (!IsAlive()) added->EndRefs();
    Lifecycle::Create(*added);
    if (active) Lifecycle::Enable(*added);
    return added;
}

Ref<Component> Object::Add(std::string_view className)
{
    if (const ComponentClass* type = ComponentClass::Find(className)) return Add(*type);
    Log::Once(LogLevel::Error, fmt::format("there is no component class {}", className));
    return {};
}

Ref<Component> Object::Get(std::string_view className) const
{
    const ComponentClass* type = ComponentClass::Find(className);
    for (Component* each : components)
        if (type && each->type == type) return each;
    return {};
}

Component* Object::Prepare(const ComponentClass& type)
{
    Component* made = type.Make();
    made->type = &type;
    made->owner = this;
    components.push_back(made);
    return made;
}

void Object::Attach(Object& child)
{
    child.parent = this;
    children.push_back(&child);
}

Ref<Object> Object::Enter(Object& parent)
{
    parent.Attach(*this);
    Wake();
    return this;
}

void Object::Wake()
{
    // Needs the parent's state, so Enter attaches first and parents wake before their children.
    active = activeSelf && parent->active;
    for (size_t i = 0; i < components.size(); i++) {
        Lifecycle::Create(*components[i]);
        // Asked for each component, as an OnCreate may have hidden the object.
        if (active) Lifecycle::Enable(*components[i]);
    }
    for (size_t i = 0; i < children.size(); i++)
        children[i]->Wake();
}

Ref<Object> Object::Copy(Ref<Object> parent) const
{
    Object& above = TopOr(parent);
    Copies copies;
    // The whole tree must stand before fields are copied, since a reference may lead to any part
    // of it. Enter comes last, so that OnCreate finds the fields filled.
    Object* copy = CopyTree(copies);
    CopyFields(copies);
    return copy->Enter(above);
}

Object* Object::CopyTree(Copies& copies) const
{
    auto* copy = new Object(name);
    copies.Add(*this, *copy);
    copy->activeSelf = activeSelf;
    copy->localPosition = localPosition;
    copy->localRotation = localRotation;
    copy->localScale = localScale;
    for (const Component* component : components)
        copies.Add(*component, *copy->Prepare(*component->type));
    // CopyFields must leave out the same children, because it uses the copy of each component
    // without a check.
    for (const Object* child : children)
        if (child->IsAlive()) copy->Attach(*child->CopyTree(copies));
    return copy;
}

void Object::CopyFields(const Copies& copies) const
{
    // What isn't declared as a field keeps the value from the constructor.
    for (const Component* component : components)
        for (const Field& field : component->type->fields)
            field.copy(*component, *copies.FindComponent(component->GetLife()), copies);
    for (const Object* child : children)
        if (child->IsAlive()) child->CopyFields(copies);
}

void Object::Destroy()
{
    if (!IsAlive()) return;
    MarkDestroyed();
    Lifecycle::AddDestroyed(*this);
}

void Object::DestroyNow()
{
    if (!IsAlive()) return;
    MarkDestroyed();
    // What its last steps destroy waits until they are through.
    Step step;
    Lifecycle::RunLastSteps(*this);
}

void Object::DestroyAfter(double seconds)
{
    Timers::Add(*this, seconds, Timers::Once, [this] { Destroy(); });
}

void Object::MarkDestroyed()
{
    // Marks only: the tree stays connected, so last steps can still find their way in it.
    EndRefs();
    for (Component* component : components)
        component->EndRefs();
    for (Object* child : children)
        child->MarkDestroyed();
}

void Object::Detach()
{
    if (!parent) return;
    // Leaves active as it is; SetParent spreads it afterwards, and last steps have cleared it
    // before.
    std::erase(parent->children, this);
    parent = nullptr;
}

}
