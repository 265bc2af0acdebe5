#pragma once

#include "client/profile/rankings/Places.h"
#include "client/ui/panels/ListRows.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"

// All who are ranked, and the player's own place below them. It is asked for anew each time that the page comes back.
template <class Bean, class Item>
class RankingPage : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    Ref<ui::Container> GMyInfoCom;

protected:
    void Start() override
    {
        SetStart();
        Request();
    }
    void OnEnable() override
    {
        if (IsStart()) Request();
    }
    void UpdateView() override
    {
        SetPage("NoContent", _places.empty() ? "empty" : "filled");
        SetGListRows<Item>(GItemList, _places.size(), [this](auto& item, int32_t index) {
            item.SetData(_places[index].place, _places[index].bean);
        });
        if (_ownPlace > 0) SkeinManager::AddComponentScript<Item>(GMyInfoCom)->SetData(_ownPlace, _own);
    }

    virtual void Request() = 0;
    // A place below 1 is none.
    void Show(const Map<int32_t, Shared<Bean>>& ranked, int32_t placeOfOwn, const Bean& ownRow)
    {
        _places = Places(ranked);
        _ownPlace = placeOfOwn;
        _own = Share(ownRow);
        SetData();
    }

private:
    Places<Bean> _places;
    int32_t _ownPlace = 0;
    Shared<Bean> _own;
};
