/*
 * Shows an item, officer, medal or policy with icon, frame, name, amount and time left. Both
 * SetData methods bring their input into one Goods copy, so UpdateView needs no case for the kind.
 * Nodes that are tested for null are optional, which lets different layouts share this class.
 */
#include "client/ui/goods/PanelPartGoods.h"

#include "client/core/ConfigSets.h"
#include "client/core/texts/Localization.h"
#include "client/core/time/UtilityTools.h"
#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelGoodsTip.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/UIManager.h"
#include "config/GoodType.h"
#include "config/tables/officer.h"
#include "config/tables/policy.h"
#include "config/tables/role.h"
#include "engine/Log.h"
#include "engine/maths/Vector.h"

#include <cmath>

PANEL(PanelPartGoods, nodes(Icon, BgSprite, DiamondBgSprite, NumLabel, LblName, GOwnerTimeText),
      controllers(bg_type, countdown_show));

void PanelPartGoods::SetData(int32_t goodsId, int32_t count, bool showTip, int32_t background, bool showQuality,
                             bool isCountDownElsewhere)
{
    const Goods* row = GoodsManager::GetGoods(goodsId);
    // An unknown id still gives a panel, with stand-by values in place of the row. It gets no tip,
    // as there is nothing to tell.
    _goods = row ? *row : Goods{._icon = ""};
    _num = count;
    needShowTip = showTip && row;
    _bgType = background;
    needShowQuality = showQuality;
    isShowBagCountDown = isCountDownElsewhere;
    SkeinPanel::SetData();
}

// A row for what is no item. Its name may be the key of a text.
template <class Row>
static bool Describe(const Row* row, Goods& goods)
{
    // Replaces the whole row, so nothing of an earlier item stays. Quality 1 gives these things
    // the lowest frame.
    if (row) goods = Goods{._name = Localization::Get(row->name()), ._icon = row->_icon, .quality = 1};
    return row;
}

void PanelPartGoods::SetData(const ShowInfo& showInfo, bool showTip)
{
    const int32_t id = showInfo.id;
    switch (showInfo.type) {
    case ShowInfo::InfoType::Goods:
        // Goods go to the other overload, which brings its own row, tip and settings. The cases
        // below share the end of this method.
        return SetData(id, showInfo.num, showTip);
    case ShowInfo::InfoType::Officer:
        // When there is no row, the method leaves here and the panel keeps what it showed before.
        if (!Describe(Config<TOfficerInfoNew>().Get(id), _goods))
            return Log::Error("#error:TOfficerInfoNew={} can't find", id);
        break;
    case ShowInfo::InfoType::Medal:
        if (!Describe(Config<TLobbyAchievementMetal>().Get(id), _goods))
            return Log::Error("#error:medalId={} can't find", id);
        break;
    case ShowInfo::InfoType::Policy:
        if (!Describe(Config<TPolicy>().Get(id), _goods)) return Log::Error("#error:PolicyId={} can't find", id);
        break;
    }
    _num = showInfo.num;
    // The tip describes goods, and _goods is just a made-up row here.
    needShowTip = false;
    SkeinPanel::SetData();
}

void PanelPartGoods::Start()
{
    // Added once for the whole panel. Whether a click does anything is decided in OnTipClick, so
    // each SetData can change it.
    Panel->onClick.Add(this, &PanelPartGoods::OnTipClick);
    SetStart();
}

void PanelPartGoods::UpdateView()
{
    // Only experience is scaled: 100 at a rate of 1.5 shows 150. The rate is read at each update,
    // so a later change shows with the next one.
    const int32_t count = _goods.id == GT_EXP ? ToInt(_num * GoodsManager::ExpRate) : _num;
    ShowIcon(Icon, _goods.icon());
    ShowFrame(BgSprite, "bg_quality_");
    ShowFrame(DiamondBgSprite, "bg_quality_d_");
    if (LblName) LblName->SetText(_goods.name());
    if (NumLabel) {
        NumLabel->SetText(std::to_string(count));
        // An amount of 0 hides the label and leaves just the icon.
        NumLabel->SetVisible(count > 0);
    }
    Panel->GetController("bg_type")->SetSelectedIndex(_bgType);
    ShowCountDown();
}

void PanelPartGoods::ShowFrame(const Ref<ui::Loader>& frame, const char* picture) const
{
    if (!frame) return;
    frame->SetVisible(needShowQuality && _goods.quality > 0);
    // The quality completes the picture's name: 4 gives bg_quality_4 for one frame and
    // bg_quality_d_4 for the other.
    if (frame->IsVisible()) ShowIcon(frame, picture + std::to_string(_goods.quality));
}

// For how many minutes it is owned: below 0 for ever, 0 when that isn't told.
static int64_t MinutesOwned(const Goods& goods)
{
    const GoodsTypeRow* type = Config<TGoodsType>().Get(goods.goodsType);
    if (!type) return 0;
    // Here countDown is in hours, so 24 gives 1440 minutes. It is widened before multiplying, so
    // that a large value can't overflow.
    if (type->countDownShow == 1) return int64_t{goods.countDown} * 60;
    if (type->countDownShow != 2) return 0;
    // Infinity stands for ever and must be caught before the cast, which is undefined for it.
    return std::isinf(goods.vVal) ? -1 : static_cast<int64_t>(goods.vVal);
}

void PanelPartGoods::ShowCountDown() const
{
    // With the flag set the time counts as not told, which hides it here.
    const int64_t minutes = isShowBagCountDown ? 0 : MinutesOwned(_goods);
    Panel->GetController("countdown_show")->SetSelectedIndex(minutes != 0);
    if (minutes == 0 || !GOwnerTimeText) return;
    // SetTimeText gets seconds, so 30 minutes are passed as 1800.
    GOwnerTimeText->SetText(minutes < 0 ? Localization::Get("Act_info_time4")
                                        : UtilityTools::SetTimeText(minutes * 60));
}

void PanelPartGoods::OnTipClick(ui::Event&)
{
    if (!needShowTip) return;
    if (const auto tip = UIManager::Instance()->AddPopupPanel<PanelGoodsTip>()) tip->SetData(_goods, Panel);
}
