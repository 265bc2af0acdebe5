#pragma once

#include "client/technology/UnitTechs.h"
#include "client/ui/panels/SkeinPanel.h"

#include <vector>

// A unit type: its level on one page, its skins on the other. Arrows lead along the units that the opener shows.
class PanelTechnologyDetailMain : public SkeinPanel {
public:
    Ref<ui::Container> TitleResourceCom, DetailPanel, SkinPanel, GUpTabBtn;
    void OnCloseClick(ui::Event&) { Close(); }

    // The opener keeps the list up to date.
    void SetData(const Shared<UnitTechs::List>& data, const LobbyTechInfo& info,
                 std::vector<const LobbyTechInfo*> techInfoList);

    enum ArrowState { NoArrow, OnlyNext, OnlyPrevious, Both };
    ArrowState GetArrowState() const;
    void OnNextClick() { Step(1); }
    void OnPreClick() { Step(-1); }

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnLobbyTechInfoTreeRep(const UnitTechs::List&) { TryUpdateView(); }
    void OnLobbyTechSkinInfoRep(const Shared<LobbyTechSkinInfoRep::Data>& reply);
    void ShowUnit();
    void Step(int by);

    Shared<UnitTechs::List> _data;
    Shared<LobbyTechSkinInfoRep::Data> _skinData; // none until it has come
    const LobbyTechInfo* _lobbyTechInfo = nullptr;
    std::vector<const LobbyTechInfo*> _techInfoList;
};
