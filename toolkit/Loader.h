#pragma once

#include "toolkit/Component.h"
#include "toolkit/Picture.h"

namespace ui {

// Shows whatever its address leads to: a picture, an icon or a component of its own.
class Loader : public Node {
public:
    const std::string& GetUrl() const { return url; }
    // A new address lets the old component go, with its script. The address that it has keeps both.
    void SetUrl(const std::string& address);
    std::string GetIcon() const override { return url; }
    void SetIcon(const std::string& address) override { SetUrl(address); }
    void SetTexture(std::shared_ptr<engine::Texture> texture);

    Ref<ui::Component> GetComponent() const { return component; }
    Colour GetColour() const { return colour; }
    void SetColour(Colour value) { colour = value; }
    void SetFill(double amount);

    bool Set(std::string_view attribute, const std::string& value) override;
    void Draw(engine::Canvas& canvas) override;
    Node* Hit(Vector2 point) override;

protected:
    Vector2 Measure(float width) const override;
    void Arranged() override;

private:
    enum class Fit : uint8_t { Inside, Stretch, Cover, None };

    std::string url;
    Picture picture;
    Ref<ui::Component> component;
    Colour colour;
    Fit fit = Fit::Inside;
    float fill = 1;
};

}
