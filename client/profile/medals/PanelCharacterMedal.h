#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/role.h"
#include "protocol/messages/lobby/role_achievement.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/RichText.h"

// The player's medals: how each is earned, and which of them everybody sees.
class PanelCharacterMedal : public SkeinPanel {
public:
    Ref<ui::Container> TabCom, TitleResourceCom;
    Ref<ui::List> ItemList;
    Ref<ui::Loader> MedalIcon;
    Ref<ui::Text> MedalName, MedalQuantity, EffectLabel;
    Ref<ui::RichText> MedalDes, ConditionLabel;

    void OnWearBtnClick(ui::Event& event);
    void OnShareBtnClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

    using MedalList = std::vector<Shared<MedalBean>>;
    using Worn = Map<int32_t, int32_t>; // by place
    void SetData(MedalList medalList, Worn actieveMedals, std::function<void()> callback);
    // Without a profile at hand: asks for it.
    void SetData(int64_t roleId, const std::string& roleName, std::function<void()> callback);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void Select(int32_t medal);
    void RequestMedalInfo();
    void ShowSelected();
    void OnWorn(int32_t medal, bool isWorn);
    bool IsWorn(int32_t medal) const;
    int32_t Count(int32_t medal) const;

    MedalList _medalList;
    Worn _actieveMedals;
    std::function<void()> _callback;
    std::vector<int32_t> _shown;                      // in the list
    int32_t _selected = 0;                            // 0: none
    Shared<LobbyAchievementMetalInfoRep::Data> _data; // of the selected one, or none yet
};
