/*
 * Maps registered names to component classes for lookups at run time; each class holds the list of
 * its declared fields.
 */
#include "engine/object/Class.h"

#include <algorithm>
#include <map>

namespace engine {

namespace {

// Filled before main, from many files.
std::map<std::string_view, const ComponentClass*>& GetClasses()
{
    // Made at first use, so registrations before main find it ready in any order of files.
    static std::map<std::string_view, const ComponentClass*> classes;
    return classes;
}

}

const ComponentClass* ComponentClass::Find(std::string_view name)
{
    const auto found = GetClasses().find(name);
    return found == GetClasses().end() ? nullptr : found->second;
}

const Field* ComponentClass::FindField(std::string_view name) const
{
    const auto found = std::ranges::find(fields, name, &Field::name);
    return found == fields.end() ? nullptr : &*found;
}

int ComponentClass::Register(std::string_view name, std::vector<Field> fields)
{
    this->name = name;
    this->fields = std::move(fields);
    // The key is a view, so the name's text must outlive the map.
    GetClasses()[name] = this;
    return int(GetClasses().size());
}

}
