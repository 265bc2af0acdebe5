#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/army_city.h"
#include "toolkit/widgets/Text.h"
#include "toolkit/widgets/Tree.h"

#include <functional>
#include <map>
#include <vector>

// The alliance's special cities, each of which takes some of its leadership. Those that take as much stand together.
class PanelGangLeaderPointMain : public SkeinPanel {
public:
    Ref<ui::Text> GCurPointText, GMaxPointText;
    Ref<ui::Tree> GTreeList;
    void OnCloseClick(ui::Event&) { Close(); }

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    using Cities = std::vector<Shared<PlayerCityListItem>>;

    void OnPlayerCityListRes(const PlayerCityListRes::Data& reply);
    void RenderTabTreeNode(const ui::Tree::Branch& branch, const ui::Container& row) const;
    void OnItemClick(ui::Event& event);

    std::map<int32_t, Cities, std::greater<>> _cityDataDic; // by the points that each takes
};
