#pragma once

#include "client/battle/objects/FacilityTempItem.h"
#include "client/names.h"

#include <map>
#include <tuple>
#include <vector>

enum class DiplomacyType;

// Shows where the player and friends will build facilities.
class FacilityShadows {
public:
    using Plans = std::vector<Shared<FacilityShadowBean>>;

    void Create(Object& scene);

    void AddFacilitiesShade(const Plans& plans);
    void RemoveFacilitiesShade(const Plans& plans);
    // These are all that there are.
    void Replace(const Plans& plans);
    // Some may be no friends any more.
    void HandleOnDiplomacyChange();

    // While the player places a facility taps go through the others.
    void SetFacilitiesBoxCollider(bool isSetFacility);
    // Lights up the selected one; none for nothing.
    void SetSelectFacilityShadowColor(Ref<FacilityTempItem> item);

private:
    // What stands where, and its place in the queue.
    using Key = std::tuple<int32_t, int32_t, int32_t, int32_t>;
    static Key KeyOf(const FacilityShadowItemBean& item);
    Ref<FacilityTempItem> GetFacilitiesModel(int32_t facility, DiplomacyType relation) const;
    void Remove(const Ref<FacilityTempItem>& item);
    void EnableCollider(const Ref<FacilityTempItem>& item) const;

    Ref<Object> _go_facilities;
    std::map<Key, Ref<FacilityTempItem>> _items;
    Ref<FacilityTempItem> _lastFacilityItem;
    bool _isSetFacility = false;
};
