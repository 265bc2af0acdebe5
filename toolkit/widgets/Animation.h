/*
 * A node that steps through its pictures while playing, and raises a signal each time it comes
 * round to the first.
 */
#pragma once

#include "toolkit/design/Picture.h"
#include "toolkit/stage/Node.h"

namespace ui {

// Pictures one after the other.
class Animation : public Node {
public:
    bool IsPlaying() const { return playing; }
    void SetPlaying(bool value);
    int GetFrame() const { return frame; }
    void SetFrame(int value);
    int CountFrames() const { return static_cast<int>(frames.size()); }
    void SetColour(Colour value) { colour = value; }

    // A whole round has been shown.
    Signal onRound;

    bool Set(std::string_view attribute, const std::string& value) override;
    void Draw(engine::Canvas& canvas) override;
    void Update() override;

protected:
    Vector2 Measure(float width) override;

private:
    std::vector<Picture> frames;
    Colour colour;
    float seconds = 0.1f;
    // When the wait for the next picture began, by the engine's clock.
    double shownAt = 0;
    // Stays below the number of pictures, or at 0 without any; Draw indexes with it unchecked.
    int frame = 0;
    bool playing = true;
};

}
