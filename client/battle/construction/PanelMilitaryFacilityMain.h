/*
 * Declares the window in which one facility is chosen for engineers. It shares the data of the
 * reply with its rows and holds the callback until that is answered.
 */
#pragma once

#include "client/battle/construction/BuildAnswer.h"
#include "client/battle/construction/PanelMilitaryFacilityItem.h"
#include "toolkit/widgets/List.h"

#include <vector>

// What engineers can build on this battlefield, what it costs, and why some of it can't be built now.
class PanelMilitaryFacilityMain : public SkeinPanel {
public:
    Ref<ui::Container> TitleResourceCom;
    Ref<ui::List> GItemList;
    Ref<ui::Loader> GFacilityIconLoader;
    Ref<ui::Text> GFacilityPointText, GAllFacilityPointText, GNameText, GTimeText;
    Ref<ui::Text> GMoneyText, GSteelText, GRubberText, GOilText;
    Ref<ui::RichText> GDescText, GConditionText;
    void OnCommitClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }
    void OnDescClick(ui::Event& event);

    void SetData(const MapObjId& engineers, BuildAnswer build);

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;
    void OnDestroy() override;

private:
    void OnBuildingListRes(const Shared<BuildingListRes::Data>& reply);
    std::vector<Shared<CreateUnitInfo>> InOrder() const;
    PanelMilitaryFacilityItem::Points PointsLeft(int32_t kind) const;
    void ClickItemCllaback(const Ref<PanelMilitaryFacilityItem>& item);
    void RefreshRightPart();
    void OnShowTypePoint();
    void ShowCosts();

    MapObjId _army;
    // Empty once answered; OnDestroy uses what is left to say that nothing was chosen.
    BuildAnswer _buildCallback;
    // Set by the reply. UpdateView and its helpers read it unchecked, so there must be a reply
    // before the first drawing.
    Shared<BuildingListRes::Data> _data;
    std::map<int32_t, int32_t> _usedPoints; // by the kind of facility
    // The row behind the details on the right; null while the list has no rows, and committing
    // then does nothing.
    Ref<PanelMilitaryFacilityItem> _selected;
};
