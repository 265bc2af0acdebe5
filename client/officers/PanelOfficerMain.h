#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/PanelTabs.h"
#include "protocol/messages/lobby/officer.h"
#include "toolkit/widgets/Button.h"

class PanelFightOfficerMain;
class PanelGangOfficerMain;
class PanelOwnerOfficerMain;

// The officers: those that a role owns, and in a battle also those that fight and those of the alliance.
class PanelOfficerMain : public PanelTabs, public OpensWith<int32_t, int64_t> {
public:
    enum EOfficerTab : int32_t { e_fightOfficer, e_ownerOfficer, e_gangOfficer };
    // The one that was opened last, while it is there.
    static inline Ref<PanelOfficerMain> Instance;

    Ref<ui::Container> TitleResourceCom;
    Ref<ui::Button> GOfficerListTagBtn;
    void OnCloseClick(ui::Event&) { Leave(); }
    void OnGangDescClick(ui::Event& event);

    // Whose officers they are; 0 for the player's own.
    void SetData(int32_t showTab, int64_t targetId) override;
    // As the player closes it: he is asked what becomes of his changes.
    void Leave();

    // The player has won or bought an officer, or only wants to see what is new.
    static void Refresh();
    // Whether the role has enough fragments of an officer whom it doesn't own.
    bool CanBeUnlockedOfficer(int32_t id) const;
    bool IsHaveUnlockedOfficer() const;
    // By officer; none before the lobby has told them.
    const Map<int32_t, int32_t>* FragmentMap() const { return _data ? &_data->fragmentMap : nullptr; }
    static int32_t GetMaxLevel(int32_t expType);

protected:
    void OnCreate() override { Instance = Ref(this); }
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;
    void OnTabChanged() override;

private:
    void OnOfficers(const LobbyOfficerRep::Data& reply);
    void RefreshPoint();

    int32_t _showTab = e_ownerOfficer;
    int64_t _targetId = 0;
    std::optional<LobbyOfficerRep::Data> _data; // of the player's own role
    Ref<PanelFightOfficerMain> _csFightOfficerMain;
    Ref<PanelOwnerOfficerMain> _csOwnerOfficerMain;
    Ref<PanelGangOfficerMain> _csGangOfficerMain;
};
