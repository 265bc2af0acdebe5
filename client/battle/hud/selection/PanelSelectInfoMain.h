#pragma once

#include "client/battle/hud/selection/Strength.h"
#include "client/names.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/army_village.h"
#include "protocol/messages/ls/login.h"
#include "protocol/messages/ls/view.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Label.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/ProgressBar.h"

#include <optional>
#include <string>

class Actor;
struct PickInfo;
enum class DiplomacyType;
namespace qv {
struct CombatWeaponInfo;
struct SpecialCityRules;
}

// Tells what is selected: a troop, a building, the place of a planned facility, or how many of which kind. Hit points
// and levels follow the map; all else the battle server tells when it is asked.
class PanelSelectInfoMain : public SkeinPanel {
public:
    Ref<ui::Loader> TroopIconLoader, GBossIconLoader;
    Ref<ui::Text> TroopNameText, TroopOwner, TroopLevel, TroopHPText;
    Ref<ui::ProgressBar> TroopHPBar;
    Ref<ui::Label> TroopMorale, TroopSkill, TroopSupply, TroopBullet, TroopOil;
    Ref<ui::Label> TroopSpeed;        // how long it is still on its way
    Ref<ui::Loader> GDropGoodsLoader; // what one gets for defeating it
    Ref<ui::Text> GDropNumText;

    Ref<ui::Loader> BuildIconLoader;
    Ref<ui::Text> BuildNameText, BuildOwner, BuildOwnerCity, BuildLevelText, BuildHPText;
    Ref<ui::ProgressBar> BuildHPBar;
    Ref<ui::Label> BuildPeople, BuildSteel, BuildOil, BuildRubber; // what the player's city has
    Ref<ui::Text> BuildPeopleSpeed, BuildSteelSpeed, BuildOilSpeed, BuildRubberSpeed;
    Ref<ui::Text> BuildConsume; // the leadership that it takes to hold it
    Ref<ui::Button> GLeaderTipsBtn;
    Ref<ui::Loader> ProductGoodsIcon; // what a special city gives
    Ref<ui::Text> ProductGoodsNum;
    Ref<ui::Button> GSpecialCityInfoBtn;

    Ref<ui::Loader> FacilityIconLoader;
    Ref<ui::Text> FacilityName, FacilityOwner;

    Ref<ui::List> BuildBuffList;
    Ref<ui::List> MultipleChoseList;
    void OnBtnInfoClick(ui::Event& event);
    void OnBtnResClick(ui::Event& event);

    // While something stands open above it, a large selection takes less room.
    void SetCrowded(bool isCrowded);

    // The player's city to which the selected building belongs, or none.
    static Shared<CityInfo> GetCurrCityInfo();

protected:
    void Start() override;

private:
    enum Page { Building, Troop, Several, Nothing, Facility };
    static constexpr const char* Unknown = "--";

    void OnSelChange();
    void OnVillageOwnerChangeRes(const VillageOwnerChangeRes::Data&) { OnSelChange(); }
    void OnShortcutInfoRes(const Shared<ShortcutInfoRes::Data>& reply);
    void OnMapObjInfo(const MapObjId& id, const Shared<LCMapObjInfoRes::Data>& info);
    void RequestShortcutInfo();
    void ToogleTheSingleRoot(Page page);

    const PickInfo* GetSelected() const;
    void UpdateSingleUI();
    static void ShowGoods(const Ref<ui::Loader>& loader, int32_t goodsId);
    // A surrender is told in the words of that text.
    std::string OwnerText(DiplomacyType relation, const char* surrender) const;
    Routine FollowActor();
    void DrawState();

    void DrawTroop(const PickInfo& troop, const CombatWeaponInfo& weapon);
    void DrawDrop(bool isForeign);
    void DrawMorale(const PostBoy& morale);
    // How long it lasts; none for a troop that uses nothing of it.
    void DrawSupply(const Ref<ui::Label>& label, const char* state, std::optional<double> hours);

    void DrawBuilding(const PickInfo& building, const CombatWeaponInfo& weapon);
    void DrawProduct(const SpecialCityRules* rules);
    void DrawLeadership(const PickInfo& building, const SpecialCityRules* rules);
    void DrawOwnerCity(const PickInfo& building);
    void DrawResources(const Shared<CityInfo>& city);
    void DrawSpecialCityInfo(const PickInfo& building);
    void UpdateFacilityView();

    // What the detailed answer adds to either page.
    void DrawDetails(const PickInfo& selected, const LCMapObjInfoRes::Data& info);
    void DrawConnection(const PickInfo& selected, const Ref<Actor>& actor);

    void UpdateMultiUI();
    void FitToRoom();

    MapObjId _selectedId; // the last object that was selected alone
    std::optional<Strength> _strength;
    Shared<ShortcutInfoRes::Data> _shortCutInfoData;
    Shared<LCMapObjInfoRes::Data> _data;
    double _waitShortCutInfoTime = 0; // when it was asked for
    bool _isCrowded = false;
};
