#pragma once

#include "toolkit/design/Picture.h"
#include "toolkit/stage/Node.h"

namespace ui {

// A picture of a package, or an icon of the theme by its name.
class Image : public Node {
public:
    std::string GetIcon() const override { return picture.GetAddress(); }
    void SetIcon(const std::string& address) override;
    Colour GetColour() const { return colour; }
    void SetColour(Colour value) { colour = value; }
    // Shows only a part, for cool-downs and gauges.
    float GetFill() const { return fill; }
    void SetFill(double amount);

    bool Set(std::string_view attribute, const std::string& value) override;
    void Draw(engine::Canvas& canvas) override;

protected:
    Vector2 Measure(float width) override;

private:
    Picture picture;
    Colour colour;
    float fill = 1;
    FillFrom fillFrom = FillFrom::Left;
};

}
