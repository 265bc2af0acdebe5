#pragma once

#include "client/technology/UnitTechs.h"
#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Tree.h"

#include <vector>

// The pages of the window, and the folders that they stand in.
enum e_TechnologyTabType : int32_t {
    e_folderArmament,
    e_all,
    e_ground,
    e_air,
    e_navy,
    e_folderSkin,
    e_skinAtlas,
    e_skinCombination,
    e_maxNum
};

// All unit types with their levels, and the player's skins.
class PanelTechnology : public SkeinPanel, public OpensWith<int32_t> {
public:
    Ref<ui::List> ItemList0; // one by one
    Ref<ui::List> ItemList1; // by what they are made of
    Ref<ui::Tree> TabTreeList;
    Ref<ui::Container> ArmamentPageCom, TitleResourceCom, TechSkinAtlas, TechSkinCombination;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(int32_t tabIndex) override;

    // 1 for a unit type that the tables lack.
    static int32_t GetDefenseTypeId(int32_t weaponId);

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;
    void OnDestroy() override;

private:
    using Units = std::vector<const LobbyTechInfo*>;

    void OnLobbyTechInfoTreeRep(const Shared<UnitTechs::List>& reply);
    void OnLobbyChangeTechSkinRep(const LobbyChangeTechSkinRep::Data&) { SendProtocol(); }
    void OnLobbyTechInfoLevelUpRep(const LobbyTechInfoLevelUpRep::Data&) { SendProtocol(); }
    void OnLobbyTechInfoUnLockConfirmRep(const LobbyTechInfoUnLockConfirmRep::Data&) { TryUpdateView(); }
    void OnTroopSkinChange(int32_t, int32_t) { TryUpdateView(); }
    void OnRemindMapChange(const Map<int32_t, uint8_t>&) { MarkTabs(); }
    void OnListStateChanged(ui::Event&) { TryUpdateView(); }

    void MakeTabs();
    void DrawTab(const ui::Tree::Branch& branch, const ui::Container& row);
    void OnTabChanged(ui::Event& event);
    void MarkTabs();

    Units UnitsOfPage() const;
    void SortData(Units& units) const;
    void ShowUnits();

    Shared<UnitTechs::List> _data;
    int32_t _showPageIndex = e_all;
};
