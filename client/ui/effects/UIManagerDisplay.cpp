// How windows show numbers, qualities and effects.

#include "client/ui/panels/UIManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/GameSwitches.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/ui/effects/PanelEffects.h"
#include "config/tables/goods.h"
#include "config/tables/settings.h"
#include "engine/assets/Prefab.h"
#include "engine/device/Screen.h"

#include <fmt/format.h>

// Shortens a number once it has at least `limit` digits, and never below four. The scaled value is
// cut to five characters, not rounded: 1234567 becomes 1.234567, then 1.234M, and 999999 becomes
// 999.9K.
std::string UIManager::ChangeNumToFormatText(int32_t number, int32_t limit)
{
    constexpr size_t Longest = 5;
    const std::string text = std::to_string(number);
    const auto length = static_cast<int32_t>(text.size());
    if (length < limit || length < 4) return text;

    const int32_t thousands = (length - 1) / 3;
    constexpr float Scales[] = {1, 1e3f, 1e6f, 1e9f};
    const float scaled = static_cast<float>(number) / Scales[thousands];
    std::string shown = fmt::format("{:.7g}", scaled).substr(0, Longest);
    // Zeros go only behind a point, so 100000 stays 100K. 1000400 is cut to 1.000, loses its zeros
    // and then the bare point, and ends as 1M.
    if (shown.find('.') != shown.npos) shown.erase(shown.find_last_not_of('0') + 1);
    if (shown.ends_with('.')) shown.pop_back();
    return shown + " KMG"[thousands];
}

// Qualities 2 to 6 pick a row of Better, so 5 takes the fourth, (255, 181, 76). Whatever lies
// outside gets the common grey, which keeps the index within the table.
Colour UIManager::GetQualityColor(int32_t quality)
{
    static constexpr float Common[] = {229, 229, 229};
    static constexpr float Better[][3] = {{42, 142, 47}, {62, 108, 192}, {139, 74, 170}, {255, 181, 76}, {189, 79, 79}};
    const float* colour = quality >= 2 && quality <= 6 ? Better[quality - 2] : Common;
    return {colour[0] / 255, colour[1] / 255, colour[2] / 255, 1};
}

bool UIManager::isWideScreen()
{
    const Vector2 size = Screen::Size();
    // With a limit of 1.6, 1920 by 1080 (1.78) is wide and 1024 by 768 (1.33) is not.
    return size.x / size.y > GameUtils::Switch("wideValue", 1.6f);
}

const Chatbox* UIManager::GetChatboxConfigByGoodsId(int32_t goodsId)
{
    // The value of the item is the id of its chatbox row. An unknown item gives null.
    const Goods* goods = Config<TGoods>().Get(goodsId);
    return goods ? Config<TChatbox>().Get(ToInt(goods->vVal)) : nullptr;
}

Ref<Object> UIManager::CreateEffect(const std::string& effect, Ref<Object> parent)
{
    const auto prefab = ResourceLoader::LoadFromKernelBundle<Prefab>("Effect", effect);
    if (!prefab) return {};
    const Ref<ui::Node> node = parent ? parent->Get<ui::Node>() : nullptr;
    if (!node) return prefab->Make(parent);
    const Ref<Object> made = prefab->Make(&PanelEffects::PlaceOn(node));
    PanelEffects::Show(*made);
    return made;
}
