/*
 * Maps single characters to pictures, so that faces and map markings travel as plain text in a
 * message. A face is FirstFace plus its number, a marking FirstMarking plus its row in the marking
 * table. Emojies builds the glyphs by that rule, and OfferFaces, EmojieNames and ReadMarking
 * follow it too, so the order of the table's rows decides what a marking's character shows.
 */
#include "client/chat/ChatEmojis.h"

#include "client/core/ConfigSets.h"
#include "client/ui/panels/SkeinManager.h"
#include "config/tables/battlefield.h"

static constexpr const char* BattlePackage = "战场主界面";
static constexpr Vector2 FaceSize{44, 44}, MarkingSize{50, 50};

std::string ChatEmojis::FaceUrl(int32_t face)
{
    return SkeinManager::GetLocalUrl(SkeinManager::Icons, "face" + std::to_string(face));
}

int32_t ChatEmojis::CountFaces()
{
    // Face icons have to be numbered from 0 without a gap, as counting stops at the first that is
    // missing.
    int32_t count = 0;
    while (SkeinManager::HasIcon("face" + std::to_string(count)))
        count++;
    return count;
}

void ChatEmojis::OfferFaces(const Ref<ui::List>& list, const Ref<ui::TextInput>& input, std::function<void()> chosen)
{
    list->ReturnItems();
    for (int32_t i = 0; i < CountFaces(); i++)
        list->AddItem()->SetIcon(FaceUrl(i));
    // Items were added in order from 0, so an item's index is its face number.
    list->onItemClick.Add(list.Get(), [input, chosen = std::move(chosen)](ui::Event& event) {
        input->Type(ToText(FirstFace + static_cast<char32_t>(event.origin->GetIndex())));
        chosen();
    });
}

// The table can come anew with each login.
std::shared_ptr<const ui::RichText::Glyphs> ChatEmojis::Emojies()
{
    static std::shared_ptr<const ui::RichText::Glyphs> glyphs;
    const auto& markings = Config<TBattlefieldMarking>()._data;
    // One glyph for each face and marking and one for Place: 20 faces and 5 markings make 26. The
    // cached set serves as long as its size matches.
    const size_t count = static_cast<size_t>(CountFaces()) + 1 + markings.size();
    if (glyphs && glyphs->size() == count) return glyphs;

    SkeinManager::LoadPackage(BattlePackage);
    ui::RichText::Glyphs made;
    for (int32_t face = 0; face < CountFaces(); face++)
        made[FirstFace + static_cast<char32_t>(face)] = {FaceUrl(face), FaceSize};
    made[Place] = {SkeinManager::GetLocalUrl(BattlePackage, "停留图标"), MarkingSize};
    for (char32_t i = 0; i < markings.size(); i++)
        made[FirstMarking + i] = {SkeinManager::GetLocalUrl(BattlePackage, markings[i].icon()), MarkingSize};
    return glyphs = std::make_shared<const ui::RichText::Glyphs>(std::move(made));
}

std::shared_ptr<const ui::RichText::Glyphs> ChatEmojis::Emojies(float size)
{
    static std::shared_ptr<const ui::RichText::Glyphs> from, glyphs;
    static float madeFor = 0;
    // Only the last size is kept. A rebuilt base set is another pointer, so this copy is then made
    // anew as well.
    if (from == Emojies() && madeFor == size) return glyphs;
    ui::RichText::Glyphs made = *(from = Emojies());
    for (auto& [character, glyph] : made)
        glyph.size = {size, size};
    madeFor = size;
    return glyphs = std::make_shared<const ui::RichText::Glyphs>(std::move(made));
}

char32_t ChatEmojis::EmojieNames(const std::string& icon)
{
    const auto& markings = Config<TBattlefieldMarking>()._data;
    for (char32_t i = 0; i < markings.size(); i++)
        if (markings[i].icon() == icon) return FirstMarking + i;
    return 0;
}

std::string ChatEmojis::ToText(char32_t character)
{
    // UTF-8 in four bytes, which is right only from U+10000 to U+10FFFF: 0x1F600 becomes F0 9F 98
    // 80.
    const auto byte = [&](int shift) { return static_cast<char>(0x80 | (character >> shift & 0x3F)); };
    return {static_cast<char>(0xF0 | character >> 18), byte(12), byte(6), byte(0)};
}

char32_t ChatEmojis::ReadMarking(const std::string& text)
{
    const size_t count = Config<TBattlefieldMarking>()._data.size();
    for (char32_t i = 0; i < count; i++)
        if (text == ToText(FirstMarking + i)) return FirstMarking + i;
    return 0;
}
