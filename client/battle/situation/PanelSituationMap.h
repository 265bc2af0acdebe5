#pragma once

#include "client/battle/situation/MapMarks.h"
#include "client/battle/situation/TerritoryPicture.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/battlefield_vote.h"
#include "protocol/messages/ls/situation.h"
#include "toolkit/widgets/Loader.h"

// The whole battlefield: who holds each territory, and what stands there. A tap tells more about the nearest one.
class PanelSituationMap : public SkeinPanel {
public:
    Ref<ui::Loader> Bg, TexMap;
    Ref<ui::Loader> Outline; // of the chosen territory
    Ref<ui::Container> Npcs;

    // How the territories have voted.
    void SetVotes(const DeclareWinInfoRep::Data& vote);
    MapMarks& Marks();
    void SetNpcsShown(bool isShown) { Npcs->SetVisible(isShown); }
    // The player wants to know more: of a territory, or with a description of an enemy. None: of nothing any more.
    Signal<const CityBelongInfoRes::Data*, const std::string&> OnChosen;

    // On the map, from (0, 0) at the bottom left to (1, 1).
    static Vector2 ShareOf(Vector2 logicPos);
    static Vector2 ShareOfTerritory(int32_t territory);

    void Update() override;

protected:
    void OnCreate() override;
    void Start() override;
    void OnEnable() override;

private:
    void OnSituationDiagramRes(const SituationDiagramRes::Data& reply);
    void OnCityBelongInfoRes(const CityBelongInfoRes::Data& reply);
    void Colour(const Map<int32_t, uint8_t>& cities);
    void KeepPicture();
    void ShowKeptPicture();
    void CreateIcons(const Map<int32_t, uint8_t>& cities);
    void CreateNpcRefreshIcon(const std::vector<Shared<NpcRefreshBean>>& points);
    void CreateNpcAttackPath(Vector2 from, Vector2 to);
    void CreateSpecialNpcShow();
    void OnMapClick(ui::Event& event);
    void Select(int32_t territory);

    TerritoryPicture _picture{engine::Colour{0, 0, 0, 0}};
    Map<int32_t, uint8_t> _cities; // as the battle has last told them
    Ref<MapMarks> _marks;
    int32_t _lastTerId = 0; // that which the player has chosen; 0 for none
};
