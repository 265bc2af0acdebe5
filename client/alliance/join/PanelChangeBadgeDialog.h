#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/lobby.h"
#include "protocol/messages/lobby/gang.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <functional>
#include <vector>

// A badge to choose.
struct ItemData {
    GangFlagBean gangFlagBean; // its icon is the badge's name
    int32_t index = 0;         // in the list, from 0
    bool isSpecial = false;
    int64_t limitTime = 0; // of a special one: milliseconds, negative for ever
    std::string name;
};

// The badges from which an alliance takes its own: those for all, and its special ones.
class PanelChangeBadgeDialog : public SkeinPanel {
public:
    Ref<ui::Text> BadageNameText, TimeText;
    Ref<ui::Loader> BadgeLoader;
    Ref<ui::Container> TabCom;
    Ref<ui::List> ItemList;
    void OnSaveClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // For one that is being founded: nothing is sent.
    void SetData(std::function<void(const ItemData&)> clickCallBack);
    // For the player's own: the call comes once the lobby has changed it.
    void SetData(int64_t gangId, int32_t gangLevel, const std::string& currentIcon,
                 std::function<void(const std::string& badge)> clickCallBack);
    // That an alliance is founded with unless the player chooses.
    static ItemData FirstBadge();

protected:
    void Start() override;
    void UpdateView() override;

private:
    enum Tab { Normal, Special };

    Tab CurrentTab() const;
    void OnLobbyBadgeListRep(const LobbyBadgeListRep::Data& reply);
    void RefreshBadageList(std::vector<ItemData> badges);
    void OnSelectedClick(int32_t index);
    void RefreshBadageIcon();

    int64_t _gangId = 0;
    int32_t _gangLevel = 0;
    std::string _currentIcon;
    std::function<void(const std::string&)> _OnClickSpecialChangeCallback;
    std::function<void(const ItemData&)> _OnClickNormalChangeCallback;
    std::vector<ItemData> _shown;
    ItemData _curSelectItemData;
};
