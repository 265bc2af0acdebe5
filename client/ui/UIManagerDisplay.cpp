// How windows show numbers, qualities and effects.

#include "client/ui/UIManager.h"

#include "client/core/GameSwitches.h"
#include "client/core/ResourceLoader.h"
#include "config/tables/goods.h"
#include "config/tables/settings.h"
#include "engine/assets/Prefab.h"
#include "engine/device/Screen.h"

#include <fmt/format.h>

// Shortens a number to at most five characters and a letter for thousands, millions or billions.
// Digits are cut off, not rounded: with a limit of 4, 123456 becomes 123.4K.
std::string UIManager::ChangeNumToFormatText(int32_t number, int32_t limit)
{
    constexpr size_t Longest = 5;
    const std::string text = std::to_string(number);
    const auto length = static_cast<int32_t>(text.size());
    if (length < limit || length < 4) return text;

    // Seven digits give (7 - 1) / 3 = 2, so millions. At least four digits arrive here, so the
    // result is 1 or more and the blank before KMG is not used.
    const int32_t thousands = (length - 1) / 3;
    constexpr float Scales[] = {1, 1e3f, 1e6f, 1e9f};
    const float scaled = static_cast<float>(number) / Scales[thousands];
    std::string shown = fmt::format("{:.7g}", scaled).substr(0, Longest);
    // Zeros go only after a point, so 100K keeps its own. 10001234 is cut to 10.00, then to "10.",
    // and the next line makes it 10.
    if (shown.find('.') != shown.npos) shown.erase(shown.find_last_not_of('0') + 1);
    if (shown.ends_with('.')) shown.pop_back();
    return shown + " KMG"[thousands];
}

Colour UIManager::GetQualityColor(int32_t quality)
{
    const auto colour = [](float red, float green, float blue) { return Colour{red / 255, green / 255, blue / 255, 1}; };
    switch (quality) {
    case 2: return colour(42, 142, 47);
    case 3: return colour(62, 108, 192);
    case 4: return colour(139, 74, 170);
    case 5: return colour(255, 181, 76);
    case 6: return colour(189, 79, 79);
    // Qualities outside 2 to 6 share this light grey.
    default: return colour(229, 229, 229);
    }
}

bool UIManager::isWideScreen()
{
    const Vector2 size = Screen::Size();
    return size.x / size.y > GameUtils::Switch("wideValue", 1.6f);
}

const Chatbox* UIManager::GetChatboxConfigByGoodsId(int32_t goodsId)
{
    const Goods* goods = ResourceLoader::GetConfig<TGoods>().Get(goodsId);
    // The goods' vVal is read as the chatbox id; unknown goods give null.
    return goods ? ResourceLoader::GetConfig<TChatbox>().Get(ToInt(goods->vVal)) : nullptr;
}

Ref<Object> UIManager::CreateEffect(const std::string& effect, Ref<Object> parent)
{
    const auto prefab = ResourceLoader::LoadFromKernelBundle<Prefab>("Effect", effect);
    // Empty when the prefab can't be loaded, so callers have to check.
    return prefab ? prefab->Make(parent) : Ref<Object>();
}
