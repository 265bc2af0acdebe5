#pragma once

#include "client/officers/OfficerListPage.h"
#include "protocol/messages/lobby/officer.h"
#include "protocol/messages/ls/role_officer.h"

#include <optional>

// Who fights: in this battle, and in plans that can be taken into any.
class PanelFightOfficerMain : public OfficerListPage {
public:
    static constexpr int32_t ALLGROOVE = 10; // places
    static constexpr int32_t FREEGROOVE = 5; // of them open in each battle from the start

    Ref<ui::List> GTabList, GItemList, GOwnerList;
    Ref<ui::Text> GTitleNameText;
    void OnEditorNameClick(ui::Event& event);
    void OnClearClick(ui::Event& event);
    void OnSaveClick(ui::Event&) { Save(); }
    void OnUsePlanClick(ui::Event& event);

    // Each time the player comes to this page.
    void Refresh() { SendProtocol(); }
    void RequestBattleOfficers();
    // Calls once nothing is left to be saved, or the player gives it up.
    void OnCloseCheckConfig(std::function<void()> callback);

protected:
    void Start() override;
    void OnDisable() override { UploadingOfficerList(); }
    void SendProtocol() override;
    void UpdateView() override;

private:
    using Officers = std::set<int32_t>; // ids

    void OnBattleOfficers(const LogicOfficerRep::Data& reply);
    void OnPlan(const LobbyAlternativePlanRep::Data& reply);
    void OnPlans(const LobbyAlternativePlanRep::Data& reply);
    void RequestPlan();
    void Load(const std::vector<int32_t>& officers);
    Officers Fighting() const; // as the battle has them

    void ShowTabs();
    void ShowTitle();
    void ShowOfficers();
    void RefreshFightOfficerList();
    void RefreshOwnerOfficerList();
    bool IsPlan() const { return _curSelectedPage != 0; }
    int32_t CountOpenPlaces() const
    {
        return FREEGROOVE + (_officerServerData ? _officerServerData->officerLockSize : 0);
    }

    void OnTabChangeCallback(int32_t index);
    void SelectPage(int32_t index);
    void OnAddAndDelSelectedCallback(bool isAdd, int32_t officerId);
    bool IsShowChangeConfigBox() const { return IsPlan() && _battleList != _sourceFightConfig; }
    void UploadingOfficerList();
    void SendFighting(const Officers& officers);
    void ChangeNameCallback(const std::string& name);
    void Save();
    void OnRealUse();
    void OfferPlace();
    void OnUnlockOfficerSlotCallback();
    void OpenPlan();

    std::optional<LogicOfficerRep::Data> _officerServerData;
    std::optional<LobbyAlternativePlanRep::Data> _fightConfigServerData;
    int32_t _curSelectedPage = 0; // 0: this battle, else a plan
    Officers _battleList;         // of that page
    Officers _sourceFightConfig;  // of a plan, as the lobby has it
};
