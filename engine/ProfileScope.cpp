/*
 * Turns a type into readable text; the runtime's demangler allocates the name with malloc, hence
 * free, and where it gives null the raw name stands in.
 */
#include "engine/ProfileScope.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

std::string NameOfClass(const std::type_info& type)
{
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                      std::free);
    return name ? name.get() : type.name();
}
