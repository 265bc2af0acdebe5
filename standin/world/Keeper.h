#pragma once

#include <map>
#include <memory>
#include <typeindex>

namespace standin {

// Keeps what features remember, each in a type of its own that nobody else has to know:
//
//     role.Kept<Research>().level++;
//     world.Kept<Auctions>().push_back(...);
class Keeper {
public:
    template <class T>
    T& Kept()
    {
        std::shared_ptr<void>& place = kept[typeid(T)];
        if (!place) place = std::make_shared<T>();
        return *static_cast<T*>(place.get());
    }

private:
    std::map<std::type_index, std::shared_ptr<void>> kept;
};

}
