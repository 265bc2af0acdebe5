/*
 * Shows one effect as an icon with a tooltip and a countdown. SetData notes the moment of the
 * call, UpdateView draws what stays the same, and Update rewrites the time whenever the number of
 * seconds changes.
 */
#include "client/battle/detail/PanelBuffItem.h"

#include "client/battle/view/BattleBuffManager.h"
#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/TimeText.h"
#include "client/core/time/UtilityTools.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/skill.h"
#include "engine/Clock.h"
#include "toolkit/design/Format.h"

PANEL(PanelBuffItem, nodes(BuffIcon, LeftTimeText), controllers(ShowCooldown));

void PanelBuffItem::SetData(BuffInfoItem buff, bool isEndTime)
{
    _buffInfo = std::move(buff);
    _isEndTime = isEndTime;
    // Start of the countdown when LeftTime is a number of seconds.
    _beginShowTime = Clock::Now();
    SkeinPanel::SetData();
}

void PanelBuffItem::ShowInForce(const Ref<ui::List>& list)
{
    SkeinTools::SetGListData<PanelBuffItem>(
        list, BattleBuffManager::Instance()->BuffInfoList(),
        [](PanelBuffItem& item, const BattlefieldBuffInfo& buff, int32_t) {
            const Buff& row = *Config<TBuff>().buffMap.Get(buff.buffId);
            item.SetData({row.name(), row.explain(), row.icon(), buff.endTime}, true);
        });
}

void PanelBuffItem::UpdateView()
{
    ShowIcon(BuffIcon, _buffInfo.IconName);
    BuffIcon->SetTooltip(ui::Format(Localization::Get("BUFF_TIPS_STYLE"), {_buffInfo.Name, _buffInfo.Tips}));
    // Index 0 hides the countdown of an effect without a time, 1 shows it.
    Panel->GetController("ShowCooldown")->SetSelectedIndex(_buffInfo.LeftTime != BuffInfoItem::NoTime);
    // The item may have shown another effect before. Without this, an equal number of seconds
    // would leave the old text.
    _shown.reset();
    Update();
}

int64_t PanelBuffItem::SecondsLeft() const
{
    // From milliseconds to seconds: an end at 125000 with the server at 5000 leaves 120. In the
    // other mode 90 seconds, 30 of them gone, leave 60.
    if (_isEndTime) return (_buffInfo.LeftTime - ServerClock::Now()) / 1000;
    return _buffInfo.LeftTime - ToLong(Clock::Now() - _beginShowTime);
}

void PanelBuffItem::Update()
{
    if (!IsStart() || _buffInfo.LeftTime == BuffInfoItem::NoTime) return;
    const int64_t left = SecondsLeft();
    // Stores the new number and compares the old one in one step, so the text isn't built again
    // within the same second.
    if (std::exchange(_shown, left) == left) return;
    // Tests the time as given, not what is left. So an effect that has run out reads as less than
    // a minute, not as endless.
    if (_buffInfo.LeftTime < 1)
        LeftTimeText->SetText("∞");
    else
        LeftTimeText->SetText(left < 60 ? "<" + TimeText({{1, 'M'}}) : UtilityTools::TimeParseToDHMOrHMOrM(left));
}
