#pragma once

#include "client/ui/panels/PanelTabs.h"
#include "protocol/messages/client/objects.h"
#include "protocol/messages/client/query.h"

class PanelSituationBattlePlot;

// How the battle stands: a window with a page for each side of it. What the battlefield doesn't have has no page.
// SitutationManager opens it.
class PanelSituationMain : public PanelTabs {
public:
    enum class TabName : int32_t {
        PanelSituation,
        PanelSituationBattlePlot,
        PanelBattleRank,
        PanelRecordSituation,
        PanelGangSituationMap,
        PanelSituationSpecialProduct,
    };

    Ref<ui::Container> TitleResourceCom;
    void OnBtnCloseClick(ui::Event& event);
    void OnShowPlotDialogClick(ui::Event& event);

    // That which was opened last.
    static Ref<PanelSituationMain> Instance() { return _instance; }
    void SetData(TabName tabName, int32_t tab2Index);
    // Enemies of a special kind, for the map.
    const std::vector<Shared<NpcPosBean>>& NpcShowList() const { return _serverNpcShowList; }
    using SkeinPanel::Close;

protected:
    void OnCreate() override { _instance = this; }
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;
    void OnTabChanged() override;

private:
    void OnSpecialNpcShowRes(const SpecialNpcShowRes::Data& reply);
    void AddPages();
    // Shows its tab.
    bool Offers(const char* controller, bool isOffered) const;

    static Ref<PanelSituationMain> _instance;
    TabName _curTabName = TabName::PanelSituation;
    int32_t _tab2Index = 0;
    std::vector<Shared<NpcPosBean>> _serverNpcShowList;
    Ref<PanelSituationBattlePlot> _panelSituationBattle; // none without a story
};
