#pragma once

#include "toolkit/stage/Container.h"

namespace ui {

// Limits and value may be set in any order; only what shows and what is read is kept between them.
class Slider : public Container {
public:
    double GetValue() const;
    // Raises nothing.
    void SetValue(double value);
    double GetMin() const { return min; }
    void SetMin(double value);
    double GetMax() const { return max; }
    void SetMax(double value);
    void SetWholeNumbers(bool value) { wholeNumbers = value; }

    // The player has moved it; and has let it go.
    Signal onChange, onGripEnd;

    bool Set(std::string_view attribute, const std::string& value) override;

protected:
    Vector2 Measure(float width) override;
    void DrawBack(engine::Canvas& canvas) override;
    bool TakesTouches() const override { return true; }
    void TouchBegan(Event& event) override;
    void TouchMoved(Event& event) override;
    void TouchEnded(Event& event) override;

private:
    void Grip(Vector2 place);
    float Share() const;

    double value = 0, min = 0, max = 100;
    bool wholeNumbers = false, gripped = false;
};

}
