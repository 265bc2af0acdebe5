#pragma once

#include "toolkit/Text.h"

#include <map>
#include <memory>

namespace engine {
class Texture;
}

namespace ui {

// Text with marks in it: [color=#ff0000]..[/color], [size=30]..[/size], [b] [i] [u] [s], [url=data]..[/url],
// [img=40,40]ui://package/picture[/img].
class RichText : public Text {
public:
    // What players wrote goes through this before it stands between marks.
    static std::string Escape(std::string_view text);

    struct Picture {
        std::string address;
        Vector2 size{};
    };
    // Pictures that stand in place of a character. Shared by many texts.
    using Pictures = std::map<char32_t, Picture>;
    const std::shared_ptr<const Pictures>& GetPictures() const { return pictures; }
    void SetPictures(std::shared_ptr<const Pictures> value);

    // The event's data is the link's.
    Signal onLink;

protected:
    engine::TextLayout Lay(const std::string& shown, const engine::TextFormat& format) const override;
    void Draw(engine::Canvas& canvas) override;
    void Clicked(Event& event) override;

private:
    std::shared_ptr<const Pictures> pictures;
    // By the numbers that the layout knows.
    mutable std::vector<std::string> links, shownPictures;
};

}
