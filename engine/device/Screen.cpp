/*
 * Holds the picture's size, 1920 by 1080 until SetSize is called.
 */
#include "engine/device/Screen.h"

namespace engine {

namespace {

Vector2 size{1920, 1080};

}

Vector2 Screen::Size()
{
    return size;
}

void Screen::SetSize(Vector2 pixels)
{
    size = pixels;
}

}
