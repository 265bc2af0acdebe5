#pragma once

namespace engine {

// How richly the world is drawn, from 0 to 5. Panels are always sharp.
class Quality {
public:
    static constexpr int Highest = 5;

    struct Look {
        // For each pixel; 0 for just the pixel.
        int samples;
        bool shadows;
        // Of the screen's width and height.
        float size;
    };

    // What the player or the device asks for.
    static void Choose(int level);
    // That, or less while frames come late.
    static int GetLevel();
    static const Look& GetLook();

    // Told of each frame that shows the world. When most come late the level goes down by one, and after a good while
    // without such trouble up again.
    static void Judge(bool late);
};

}
