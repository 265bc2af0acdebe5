#pragma once

#include "client/battle/supply/PanelTroopSupplyItem.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Label.h"

// A city or a ship fills up troops out of its own stock: those of the player, and those of allies. A city can also drop
// supplies over another one.
class PanelTroopSupplyMain : public SkeinPanel {
public:
    Ref<ui::Container> TitleResourceCom, MainPageCom, TabCom;
    Ref<ui::Text> GSelectedCountText, GFoodText, GBulletText, GFuelText;
    Ref<ui::Label> GLockedText;
    Ref<ui::Button> GAutoSupplyAlliedBtn, GAirdropAlliedBtn;
    Ref<ui::List> GItemList;
    void OnSupplyClick(ui::Event& event);
    void OnSelectedAllClick(ui::Event& event);
    void OnAirDropClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // In place of a city's level.
    static constexpr int32_t Ship = -1;
    // The player leaves, or goes on to choose where supplies are dropped. One of both comes.
    void SetData(const MapObjId& id, int32_t centerBuildingLevel, std::function<void()> onCmdEnd = {},
                 std::function<void(bool hasAllies)> onAirDrop = {});

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;
    void OnDestroy() override;

private:
    enum ETroopType { e_own, e_allied };

    bool IsOpen() const;
    void ShowKind();
    void OnSupplyListRes(const SupplyListRes::Data& reply);
    void OnGangSupplyListRes(const GangSupplyListRes::Data& reply);
    void ShowList();
    void RefreshSelected();
    std::vector<MapObjId> Selected() const;
    void OnSwitch(ui::Event& event);

    MapObjId _id;
    int32_t _centerBuildLevel = Ship;
    std::function<void()> _onCmdEnd;
    std::function<void(bool)> _onStartAirDrop;
    GangSupplyListRes::Data _stock; // a supplier of no alliance leaves out the switch for air drops
    std::vector<Ref<PanelTroopSupplyItem>> _csItemList;
};
