#pragma once

#include "client/names.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/RichText.h"
#include "toolkit/widgets/TextInput.h"

#include <functional>
#include <memory>
#include <string>

// The characters that the chat shows as pictures: faces to choose from, and the marks that alliances set on their maps.
class ChatEmojis {
public:
    static constexpr char32_t FirstFace = 0x1F600;
    static constexpr char32_t Place = 0x1F700;
    static constexpr char32_t FirstMarking = 0x1F701;

    static std::shared_ptr<const ui::RichText::Glyphs> Emojies();
    // As large as the letters beside them.
    static std::shared_ptr<const ui::RichText::Glyphs> Emojies(float size);
    static int32_t CountFaces();
    static std::string FaceUrl(int32_t face);
    // Fills a list with the faces. A tap on one writes it into the input.
    static void OfferFaces(const Ref<ui::List>& list, const Ref<ui::TextInput>& input, std::function<void()> chosen);
    // Of the icon of an alliance's marking; 0 when there is none of that name.
    static char32_t EmojieNames(const std::string& icon);

    static std::string ToText(char32_t character);
    // 0 when the text is anything but one of the markings.
    static char32_t ReadMarking(const std::string& text);
};
