#pragma once

#include "client/names.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "protocol/codec/Map.h"
#include "protocol/messages/ls/globallist_build.h"
#include "protocol/messages/ls/globallist_city.h"
#include "toolkit/widgets/Tree.h"

// The areas of the player's country, and the centres in them, of which one is selected.
class CentreTree : public Component {
public:
    struct Centre {
        Shared<CityAreaCenter> info;
        bool isSpecial;
        Vector2D land; // of its area
    };
    // None when the player has no city, or before the server has told.
    const Centre* Selected() const { return _selectTab2.info ? &_selectTab2 : nullptr; }
    // Another one, or none any more.
    Signal<> OnSelect;

protected:
    void OnCreate() override;

private:
    void OnCityList(const Shared<BuildCityListRep::Data>& reply);
    void UpdateTab();
    void RenderTabTreeNode(const ui::Tree::Branch& branch, ui::Container& row);
    void OnTabClick(ui::Event& event);
    void Select(const Centre& centre);

    Ref<ui::Tree> TabTree;
    Shared<BuildCityListRep::Data> _cityData;
    Map<MapObjId, uint8_t> _treeExpandedStateDic; // by an area's first centre
    Centre _selectTab2{};
};
