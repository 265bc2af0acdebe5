#pragma once

#include <string>

namespace engine {

// What a bundle holds: a text, a picture, a sound, a model.
class Asset {
public:
    virtual ~Asset() = default;
    // Its file's name in the bundle, without folders and ending.
    std::string name;
};

// .txt, .csv, .json, .bytes
class TextAsset : public Asset {
public:
    std::string bytes;
};

}
