#pragma once

#include "client/names.h"
#include "client/ui/SkeinPanel.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/view.h"
#include "toolkit/Label.h"
#include "toolkit/List.h"
#include "toolkit/Loader.h"
#include "toolkit/ProgressBar.h"

#include <vector>

class Actor;
struct PickInfo;
enum class DiplomacyType;
namespace qv {
struct CombatWeaponInfo;
}

// Tells what is selected: a troop, a building, or how many of which kind. Hit points and levels follow the map; all
// else the battle server tells when it is asked.
class PanelSelectInfoMain : public SkeinPanel {
public:
    Ref<ui::Loader> TroopIconLoader, GBossIconLoader;
    Ref<ui::Text> TroopNameText, TroopOwner, TroopLevel, TroopHPText;
    Ref<ui::ProgressBar> TroopHPBar;
    Ref<ui::Label> TroopMorale, TroopSkill, TroopSupply, TroopBullet, TroopOil;
    Ref<ui::Label> TroopSpeed; // how long it is still on its way
    Ref<ui::Loader> GDropGoodsLoader; // what one gets for defeating it
    Ref<ui::Text> GDropNumText;

    Ref<ui::Loader> BuildIconLoader;
    Ref<ui::Text> BuildNameText, BuildOwner, BuildLevelText, BuildHPText;
    Ref<ui::ProgressBar> BuildHPBar;
    Ref<ui::Label> BuildPeople, BuildSteel, BuildOil, BuildRubber; // what the player's city has
    Ref<ui::Text> BuildPeopleSpeed, BuildSteelSpeed, BuildOilSpeed, BuildRubberSpeed;

    Ref<ui::List> MultipleChoseList;

    // The player's city to which the selected building belongs, or none.
    static Shared<CityInfo> GetCurrCityInfo();

protected:
    void Start() override;

private:
    enum Page { Building, Troop, Several, Nothing };

    void OnSelChange();
    void OnShortcutInfoRes(const Shared<ShortcutInfoRes::Data>& reply);
    void OnMapObjInfo(const MapObjId& id, const Shared<LCMapObjInfoRes::Data>& info);
    void RequestShortcutInfo();
    void ToogleTheSingleRoot(Page page);

    const PickInfo* GetSelected() const;
    void UpdateSingleUI();
    static void ShowIcon(const Ref<ui::Loader>& loader, std::string name);
    std::string OwnerText(DiplomacyType relation) const;
    void DrawBuilding(const PickInfo& building, const CombatWeaponInfo& weapon);
    void DrawResources(const Shared<CityInfo>& city);
    void DrawTroop(const PickInfo& troop, const CombatWeaponInfo& weapon);
    void DrawDrop(bool isForeign);
    void DrawMorale(const PostBoy& morale);
    // How long it lasts. Some troops use none.
    void DrawSupply(const PostBoy& supply, const Ref<ui::Label>& label, const char* state, float use);
    Routine FollowActor();
    void DrawState(const Actor& actor);

    void UpdateMultiUI();

    MapObjId _selectedId; // the last object that was selected alone
    Shared<ShortcutInfoRes::Data> _shortCutInfoData;
    double _waitShortCutInfoTime = 0; // when it was asked for
};
