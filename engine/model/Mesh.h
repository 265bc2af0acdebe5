#pragma once

#include "engine/assets/Asset.h"
#include "engine/maths/Colour.h"
#include "engine/maths/Vector.h"

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

namespace engine {

class Object;
namespace gpu {
class Mesh;
}

// Triangles. Seen from the front, the corners of one go round clockwise. A list that is shorter than that of the points
// counts as filled up with the value beside it.
class Mesh : public Asset {
public:
    std::vector<Vector3> points;
    std::vector<uint32_t> triangles;
    std::vector<Vector3> normals; // up
    std::vector<Vector2> places;  // 0, 0: the top left of the picture
    std::vector<Colour> colours;  // white
    std::vector<uint8_t> team;    // 0; 255 where the colour of the owner's side shows

    Mesh();
    ~Mesh() override;

    // Whoever writes into the lists says so.
    void Changed() { uploadedAll = measured = false; }
    void Clear();

    // A ball around all points.
    struct Ball {
        Vector3 centre{0};
        float radius = 0;
    };
    const Ball& GetBall();

    // For drawing code.
    const gpu::Mesh& Upload();

private:
    std::unique_ptr<gpu::Mesh> uploaded;
    Ball ball;
    bool uploadedAll = false, measured = false;
};

// A component's field of that kind holds shapes, as MakeShapes reads them.
bool ReadValue(std::string_view text, Object& top, std::shared_ptr<Mesh>& value);

}
