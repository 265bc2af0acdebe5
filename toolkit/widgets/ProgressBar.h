#pragma once

#include "toolkit/stage/Container.h"

namespace ui {

// Value and maximum may be set in any order; only what is drawn is kept within the bar.
class ProgressBar : public Container {
public:
    double GetValue() const { return value; }
    void SetValue(double number);
    double GetMin() const { return min; }
    void SetMin(double number);
    double GetMax() const { return max; }
    void SetMax(double number);
    // Runs to the value in so many seconds.
    void RunTo(double number, float seconds);
    void SetColour(Colour value) { colour = value; }

    bool Set(std::string_view attribute, const std::string& value) override;

protected:
    Vector2 Measure(float width) override;
    void DrawBack(engine::Canvas& canvas) override;

private:
    enum class Title : uint8_t { None, Percent, ValueAndMax, Value, Max };

    void Show();
    float Share() const;

    double value = 0, min = 0, max = 100;
    Colour colour = Colour::FromBytes(127, 178, 77);
    Title title = Title::None;
    bool hasTrack = true; // no: it lies over another bar
};

}
