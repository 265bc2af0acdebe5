#pragma once

#include "client/names.h"
#include "engine/model/Renderer.h"

#include <vector>

// A flat strip with an arrow's head, along points of the world that its owner gives.
class DynamicLeader : public MeshRenderer {
public:
    float _width = 10, _headLength = 25;
    // Where in the picture's length the head begins.
    float _headU = 0.45f;
    // The picture's length is its height.
    bool _swapUV = false;
    // The points count from the object.
    bool _localSpace = false;
    Vector3 _upward{0, 1, 0};

    std::vector<Vector3> _path;
    // After each change of the path. One of fewer than two points, or without a direction, changes nothing.
    void RebuildMesh();
    void Clear();

protected:
    void Start() override { RebuildMesh(); }

private:
    struct PathSection {
        Vector3 point, widthDir;
    };
    std::vector<PathSection> FindSections() const;
    void BuildMesh(const std::vector<PathSection>& sections);
};
