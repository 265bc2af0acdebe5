#include "client/battle/view/DynamicLeader.h"

#include "engine/assets/AssetField.h"
#include "engine/model/Mesh.h"

#include <algorithm>

COMPONENT(DynamicLeader, enabled, material, _width, _headLength, _headU, _swapUV, _localSpace, _upward);

void DynamicLeader::Clear()
{
    _path.clear();
    mesh = nullptr;
}

void DynamicLeader::RebuildMesh()
{
    if (_path.size() >= 2 && _path.back() != _path[_path.size() - 2]) BuildMesh(FindSections());
}

// The last but one is where the head begins. A short last part of the way is all head, and reaches farther if need be.
std::vector<DynamicLeader::PathSection> DynamicLeader::FindSections() const
{
    const Vector3 corner = _path[_path.size() - 2], way = _path.back() - corner;
    const float length = glm::length(way);
    std::vector<PathSection> sections;
    for (size_t i = 0; i + 1 < _path.size(); i++)
        sections.push_back({_path[i], Vector3(0)});
    if (length > 1.5f * _headLength) sections.push_back({_path.back() - way * (_headLength / length), Vector3(0)});
    const bool isShort = length < 0.5f * _headLength;
    sections.push_back({isShort ? corner + way * (_headLength / length) : _path.back(), Vector3(0)});

    for (size_t i = 1; i < sections.size(); i++) {
        PathSection& before = sections[i - 1];
        const Vector3 side = Normalized(glm::cross(sections[i].point - before.point, _upward));
        sections[i].widthDir = side;
        before.widthDir = i == 1 ? side : Normalized(before.widthDir + side);
    }
    return sections;
}

void DynamicLeader::BuildMesh(const std::vector<PathSection>& sections)
{
    mesh = std::make_shared<Mesh>();
    const size_t count = sections.size();
    for (size_t i = 0; i < count; i++) {
        const float u = i + 1 == count   ? 1
                        : i + 2 == count ? _headU
                                         : (1 - _headU) * static_cast<float>(i) / static_cast<float>(count);
        for (const float side : {0.f, 1.f}) {
            const Vector3 point = sections[i].point + sections[i].widthDir * ((side - 0.5f) * _width);
            mesh->points.push_back(_localSpace ? point : Owner().ToLocal(point));
            mesh->normals.push_back(_upward);
            mesh->places.push_back(_swapUV ? Vector2(side, u) : Vector2(u, side));
        }
        const auto next = static_cast<uint32_t>(2 * i);
        if (i > 0) mesh->triangles.insert(mesh->triangles.end(), {next - 2, next - 1, next, next, next - 1, next + 1});
    }
}
