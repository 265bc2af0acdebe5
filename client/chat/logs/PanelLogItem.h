#pragma once

#include "client/chat/Ticks.h"
#include "client/chat/logs/LogManager.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/common/map.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/Text.h"

#include <optional>

// An event in the list: a tap tells more, and what is under attack can be looked at.
class PanelLogItem : public SkeinPanel {
public:
    Ref<ui::Text> GLogTitleText, GTimeText;
    Ref<ui::Button> GOperateBtn;
    void OnTraceBattleClick(ui::Event& event);

    using Clicked = std::function<void(const Shared<qv::Log>& log)>;
    void SetData(const Shared<qv::Log>& logInfo, LogType tabLogType, Ticks& ticks, Clicked clickCallback);

protected:
    void Start() override;
    void UpdateView() override;

private:
    bool IsPersonal() const { return _tabLogType <= LogType::RoleSystem; }
    // None when it isn't known, or has no place to look at.
    std::optional<Vector2D> Place() const;

    Shared<qv::Log> _logInfo;
    LogType _tabLogType = LogType::None;
    Ticks* _ticks = nullptr; // of the list
    Clicked _clickCallback;
};
