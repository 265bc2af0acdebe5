#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/role.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// The player chooses the head that others see, its frame, and that of his chat messages.
class PanelCharacterHeadIconMain : public SkeinPanel {
public:
    enum TabType { e_default, e_officer, e_special, e_frame, e_chatFrame };

    Ref<ui::Loader> HeadIconLoader, FrameLoader;
    Ref<ui::Text> GHeadNameText, GHeadDescText, GHeadFrameNameText, GHeadFrameDescText;
    Ref<ui::List> HeadIconList; // of heads, or of frames
    Ref<ui::Container> TabCom, GChatFrameCom;
    void OnSaveClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    // Achievement points open heads. The callback takes what was saved.
    using Changed = std::function<void(const std::string& headIcon, int32_t headFrame)>;
    void SetData(const std::string& headIcon, int32_t achievementPoints, Changed callback);

    // What can be chosen.
    struct Head {
        std::string name;
        bool isUnlocked = false;
        int32_t points = 0; // that open it
        int64_t end = 0;    // of a head for some time; below 0: for ever
    };
    struct Frame {
        int32_t id = 0; // goods; 0: without a frame
        bool isOwned = true;
        int64_t end = 0; // below 0: never
    };

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnHeadList(const LobbyRoleOfficerHeadListRep::Data& reply);
    void ReadAchievementHeads();
    bool IsUnlocked(const std::string& head) const;
    bool OwnsFrame(int32_t id) const;
    std::vector<Head> GetHeads(TabType tab) const;
    std::vector<Frame> GetFrames() const;
    void ShowHeads(TabType tab);
    void ShowFrames();
    void ShowChosen();

    LobbyRoleOfficerHeadListRep::Data _heads;
    Map<std::string, int32_t> _achievementHeads; // the points that each needs
    std::string _headIcon;
    int32_t _headFrame = 0;
    int32_t _achievementPoints = 0;
    Changed _callback;
    std::vector<Head> _shownHeads; // in the list
    std::vector<Frame> _shownFrames;
};

class PanelHeadIconItem : public SkeinPanel {
public:
    Ref<ui::Loader> IconLoader;
    Ref<ui::Text> ConsumeTex, TimeText;

    void SetData(const PanelCharacterHeadIconMain::Head& head);
};

class PanelHeadFrameItem : public SkeinPanel {
public:
    Ref<ui::Loader> IconLoader;
    Ref<ui::Text> TimeText;

    void SetData(const PanelCharacterHeadIconMain::Frame& frame);
};
