#pragma once

#include "engine/maths/Quaternion.h"
#include "engine/model/Copy.h"

#include <array>
#include <span>
#include <vector>

namespace engine {

class Camera;
class Material;
class Mesh;
class TextMesh;

// What one camera sees, while the renderers hand it over.
class CameraView {
public:
    void Begin(const Camera& camera, bool hasShadows);

    Vector3 GetEye() const { return eye; }
    Quaternion GetRotation() const { return rotation; }
    const Matrix& GetToClip() const { return toClip; }
    // How many units a pixel covers there.
    float PixelAt(Vector3 point) const;
    // Whether a ball can show, or its shadow where there are any.
    bool Sees(Vector3 centre, float radius) const;

    // Copies of one mesh in one look. They stand around the place; of what one can see through, the farthest is drawn
    // first.
    void Add(Mesh& mesh, const Material& material, std::span<const Copy> copies, Vector3 place);
    void Add(const TextMesh& text) { texts.push_back(&text); }

    // For drawing code: equal copies of one mesh in one look.
    struct Item {
        uint64_t key;
        Mesh* mesh;
        const Material* material;
        uint32_t firstCopy, copies;
    };
    const std::vector<Item>& GetItems() const { return items; }
    const std::vector<Copy>& GetCopies() const { return copies; }
    // Units that a pixel covers one unit ahead.
    float PixelAtOne() const { return pixel; }
    // Points around the part of the ground that it sees, and of what stands there, up to so far away.
    std::array<Vector3, 8> GetGroundCorners(float farthest) const;

private:
    friend class World;
    void Sort();

    Vector3 eye{0};
    Quaternion rotation = NoRotation;
    Matrix toClip{1};
    float pixel = 0;
    bool flat = false, hasShadows = false;
    // Left, right, bottom, top and ahead: each looks inwards.
    Vector4 sides[5];
    std::vector<Item> items;
    // As they came, and in the order in which they are drawn.
    std::vector<Copy> given, copies;
    std::vector<const TextMesh*> texts;
};

}
