#pragma once

#include "client/battle/select/PickInfo.h"
#include "client/ui/panels/PanelTabs.h"
#include "protocol/messages/ls/globallist_affairs.h"

#include <functional>

class PanelTitleResource;

// How a player makes a country out of a few cities: what it yields, what its cities have, what they build. Each
// battlefield remembers the page that was shown last.
class PanelInternalAffaris : public PanelTabs {
public:
    // The tabs, counted from 1.
    enum UIType { Unknow, Country, Resource, Build, Facility };

    Ref<ui::Container> TitleResourceCom;
    void OnCloseClick(ui::Event& event);

    // On the page that was shown last, or on another one.
    // Whoever opens it can hear once which page came first.
    using Opened = std::function<void(UIType)>;
    static void OpenUI(Opened openCallback = {});
    static void OpenUI(UIType type, Opened openCallback = {});
    // Does nothing when it is not open.
    static void ClosePanel();
    // Closes the window and shows an object on the map.
    static void ShowOnMap(const PickInfo& object);

protected:
    void Start() override;
    void OnTabChanged() override;

private:
    void ShowResources();
    // What has become of an order to build.
    void OnShowMsg(const InternalAffairsRequestRes::Data& result);

    Ref<PanelTitleResource> csTitleResource;
    Opened OpenCallback;
};
