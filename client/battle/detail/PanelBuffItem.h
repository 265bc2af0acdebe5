#pragma once

#include "client/battle/detail/BuffInfoItem.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <optional>

// The icon of an effect, with the time that it still lasts.
class PanelBuffItem : public SkeinPanel {
public:
    Ref<ui::Loader> BuffIcon;
    Ref<ui::Text> LeftTimeText;

    // LeftTime is the server's time at which it ends, in milliseconds, or else a number of seconds from now on.
    void SetData(BuffInfoItem buff, bool isEndTime);
    // All that help or hinder the player now.
    static void ShowInForce(const Ref<ui::List>& list);

    void Update() override;

protected:
    void UpdateView() override;

private:
    int64_t SecondsLeft() const;

    BuffInfoItem _buffInfo;
    bool _isEndTime = false;
    double _beginShowTime = 0;
    std::optional<int64_t> _shown; // of the seconds left
};
