#pragma once

#include "client/ui/panels/PanelTabs.h"
#include "protocol/messages/lobby/gang_join.h"

class PanelCreateGangPage;
class PanelJoinGangPage;

// Where a player without an alliance finds one, or founds one. In a battle it is about the battlefield's alliances.
class PanelJoinGangMain : public PanelTabs {
public:
    Ref<ui::Container> TitleResourceCom;
    void OnCloseClick(ui::Event&) { Close(); }

    enum class EEnterType { e_join, e_create };
    void SetData(EEnterType eEnterType);

    // Of the lobby's alliances: the next page, or those with that name.
    void OnRecommendClick();
    void OnRefresh(const std::string& name);

protected:
    void Start() override;
    void OnTabChanged() override;

private:
    void OnLobbyGangRankReq(const LobbyGangRankReq::Data& request);
    void OnLobbyGangRankRep(const LobbyGangRankRep::Data& reply);

    EEnterType _enterType = EEnterType::e_join;
    Shared<LobbyGangRankRep::Data> _data; // none before the lobby has told
    int32_t _pageNum = 0;
    Ref<PanelJoinGangPage> _csJoinGangPage;
    Ref<PanelCreateGangPage> _csCreateGangPage;
};
