#pragma once

#include "client/names.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/view.h"
#include "toolkit/widgets/Image.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct CommandType;
}

// The button of a command, with what the player should know before pressing it: how long it cools down, how many wait
// for it, how much is in production.
class PanelCommandsItem : public SkeinPanel {
public:
    Ref<ui::Image> Mask;
    Ref<ui::Text> Time;
    Ref<ui::Text> TroopsNumber;
    Ref<ui::Text> BuildingQueue;

    // The command is for what is selected: whoever offers it for something else selects that first, when it is pressed.
    void SetData(const CommandType& data, bool isGray, bool canShowNumber, std::function<void()> select = {});

    void Update() override;

protected:
    void OnCreate() override;
    void Start() override;
    void UpdateView() override;

private:
    void OnCmdClick(ui::Event& event);
    void OnMapObjInfo(const MapObjId& id, const Shared<LCMapObjInfoRes::Data>& info);

    bool IsRepairedByItself() const;
    void DrawBuildQueue();
    void DrawNumber();
    void DrawCooldown();

    const CommandType* _data = nullptr;
    bool _isGray = false;
    bool _canShowNumber = false;
    std::function<void()> _select;
    MapObjId _described;
    Shared<LCMapObjInfoRes::Data> _lcMapObjInfoRes;
    double _readyAt = 0; // as Clock::Now
    double _fullCooldown = 1;
};
