#pragma once

#include "protocol/codec/Map.h"
#include "toolkit/stage/Container.h"

// The pages of a window with tabs, by the names of their designs.
using TabPages = Map<std::string, engine::Ref<ui::Container>>;
// A window that consists of such pages.
class ITabPages {
public:
    virtual ~ITabPages() = default;
    // Those that it has made so far.
    virtual const TabPages& GetPages() const = 0;
};
