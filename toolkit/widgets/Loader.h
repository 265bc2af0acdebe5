#pragma once

#include "toolkit/design/Picture.h"
#include "toolkit/stage/Container.h"

namespace ui {

// Shows whatever its address leads to: a picture, an icon or a component of its own.
class Loader : public Container {
public:
    const std::string& GetUrl() const { return url; }
    // A new address lets the old component go, with its script. The address that it has keeps both.
    void SetUrl(const std::string& address);
    std::string GetIcon() const override { return url; }
    void SetIcon(const std::string& address) override { SetUrl(address); }
    void SetTexture(std::shared_ptr<engine::Texture> texture);

    Ref<Container> GetComponent() const { return container; }
    Colour GetColour() const { return colour; }
    void SetColour(Colour value) { colour = value; }
    // Shows only a part of a picture, for cool-downs and gauges.
    void SetFill(double amount);

    bool Set(std::string_view attribute, const std::string& value) override;

protected:
    Vector2 Measure(float width) override;
    void DrawBack(engine::Canvas& canvas) override;

private:
    enum class Fit : uint8_t { Inside, Stretch, Cover, None };

    void Clear();
    // Where a picture of this size stands.
    Rect PlaceOf(Vector2 picture) const;

    std::string url;
    Picture picture;
    Ref<Container> container;
    Colour colour;
    Fit fit = Fit::Inside;
    FillFrom fillFrom = FillFrom::Bottom;
    float fill = 1;
};

}
