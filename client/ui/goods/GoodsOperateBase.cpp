/*
 * Keeps the number that a player picks for an item within its limits. The text field is the only
 * store of that number: buttons and typing go through SetNumber, which writes the limited value
 * back and then calls OnNumberChanged.
 */
#include "client/ui/goods/GoodsOperateBase.h"

#include "client/ui/goods/GoodsManager.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"

#include <algorithm>
#include <cstdlib>

int32_t GoodsOperateBase::ReadNumber(const Ref<ui::TextInput>& input)
{
    // Reads as far as there is a number: "12abc" gives 12, while "abc" and an empty field give 0.
    return ToInt(std::strtod(input->GetText().c_str(), nullptr));
}

void GoodsOperateBase::InitPanel(int32_t itemId, int32_t itemNum, int32_t minNumber, int32_t maxNumber,
                                 bool isUseMaxNumber)
{
    _goodsConfig = GoodsManager::GetGoods(itemId);
    _minNumber = minNumber;
    _maxNumber = maxNumber;
    // No more parts of a skin than it takes.
    if (_goodsConfig && GoodsManager::IsFragment(itemId)) _maxNumber = std::min(maxNumber, ToInt(_goodsConfig->vVal));
    if (const auto icon = SkeinManager::CreateGLoaderObject<PanelPartGoods>(GoodIconLoader))
        icon->SetData(itemId, itemNum);
    // A maximum below the minimum gives way to the minimum. OnNumberChanged isn't called from
    // here, so a window that needs it for the first number must see to that itself.
    InputText->SetText(std::to_string(isUseMaxNumber ? std::max(_maxNumber, minNumber) : minNumber));
    InputText->onChange.Add(this, [this](ui::Event&) { SetNumber(ReadNumber(InputText)); });
}

int32_t GoodsOperateBase::OperateNum() const
{
    return ReadNumber(InputText);
}

void GoodsOperateBase::SetNumber(double wanted)
{
    // The limit is applied as a double, so one more than the largest int32_t can't overflow. The
    // minimum comes last and wins: with 1 to 5, 9 gives 5 and 0 gives 1, and with a maximum of 0
    // the result is still 1.
    InputText->SetText(std::to_string(std::max(ToInt(std::min<double>(wanted, _maxNumber)), _minNumber)));
    OnNumberChanged();
}
