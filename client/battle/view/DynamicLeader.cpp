/*
 * Builds a flat ribbon with a head at its end along a path of points. RebuildMesh first has the
 * path cut into sections, each with a place and a sideways direction, and then lays two mesh
 * points across each of them. The last two sections bound the head.
 */
#include "client/battle/view/DynamicLeader.h"

#include "client/battle/view/Strip.h"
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
    // Two equal points at the end give no direction and a length of 0, by which FindSections
    // divides; the mesh then stays as it was.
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
    // For a head of 10: a last part of 30 is cut at 20, one of 12 is head throughout, and one of 4
    // is stretched to 10.
    if (length > 1.5f * _headLength) sections.push_back({_path.back() - way * (_headLength / length), Vector3(0)});
    const bool isShort = length < 0.5f * _headLength;
    sections.push_back({isShort ? corner + way * (_headLength / length) : _path.back(), Vector3(0)});

    for (size_t i = 1; i < sections.size(); i++) {
        PathSection& before = sections[i - 1];
        const Vector3 side = Normalized(glm::cross(sections[i].point - before.point, _upward));
        sections[i].widthDir = side;
        // At a bend the side lies midway between those of both parts, so that they share one edge.
        before.widthDir = i == 1 ? side : Normalized(before.widthDir + side);
    }
    return sections;
}

void DynamicLeader::BuildMesh(const std::vector<PathSection>& sections)
{
    mesh = std::make_shared<Mesh>();
    const size_t count = sections.size();
    for (size_t i = 0; i < count; i++) {
        // With four sections and _headU at 0.6, u is 0, 0.1, 0.6 and 1.
        const float u = i + 1 == count   ? 1
                        : i + 2 == count ? _headU
                                         : (1 - _headU) * static_cast<float>(i) / static_cast<float>(count);
        const auto point = [&](float side) {
            // Side 0 and side 1 lie half a width to either hand of the path.
            const Vector3 place = sections[i].point + sections[i].widthDir * ((side - 0.5f) * _width);
            return _localSpace ? place : Owner().ToLocal(place);
        };
        const auto inPicture = [&](float side) { return _swapUV ? Vector2(side, u) : Vector2(u, side); };
        AddToStrip(*mesh, point(0), inPicture(0), point(1), inPicture(1));
    }
    mesh->normals.assign(mesh->points.size(), _upward);
}
