/*
 * Keeps the places that its object has passed and draws them as a ribbon. LateUpdate adds new
 * places, forgets old ones and marks the mesh as old; Show rebuilds it only once the ribbon is in
 * view.
 */
#include "client/battle/view/SimpleTrailRenderer.h"

#include "client/battle/view/Strip.h"
#include "engine/Clock.h"
#include "engine/assets/AssetField.h"
#include "engine/model/CameraView.h"
#include "engine/model/Mesh.h"
#include "engine/space/Camera.h"

#include <algorithm>
#include <cmath>
#include <utility>

COMPONENT(SimpleTrailRenderer, enabled, material, _lifeTime, _startWidth, _endWidth, _colors, _pointDistance,
          _autoDestruct, _emit, _faceCamera);

static constexpr float PointsPerSecond = 30;

// A model that is used again begins a new trail.
void SimpleTrailRenderer::OnDisable()
{
    _points.clear();
    _mesh = nullptr;
    // If this stayed set, a reused object with _autoDestruct that stands still would be destroyed
    // as soon as its first place is forgotten.
    _hasMoved = false;
    Renderer::OnDisable();
}

void SimpleTrailRenderer::LateUpdate()
{
    if (!_emit) return;
    // Both must run in each frame. Joined directly by || the second would be skipped whenever the
    // first is true.
    const bool hasGrown = Record(), hasFaded = Forget();
    _isOld |= hasGrown || hasFaded;
    // Record fills an empty trail, so it is empty here only when Forget has just dropped the last
    // place. Standing still for longer than _lifeTime is enough for that.
    if (!_autoDestruct || !_hasMoved || !_points.empty()) return;
    _emit = false;
    Owner().Destroy();
}

bool SimpleTrailRenderer::Record()
{
    const Vector3 place = Owner().Position();
    if (!_points.empty() && glm::distance(place, _points.back().pos) <= _pointDistance) return false;
    // A _lifeTime of 1 allows 30 places, and one of 0.05 still allows 2, the fewest that make a
    // ribbon. A fast object loses its oldest place early.
    const auto most = static_cast<size_t>(std::max(_lifeTime * PointsPerSecond, 2.f));
    if (_points.size() >= most) _points.pop_front();
    _points.push_back({place, Clock::Now()});
    _hasMoved |= _points.size() > 1;
    return _points.size() > 1;
}

bool SimpleTrailRenderer::Forget()
{
    const auto isYoung = [this](const Point& point) { return Clock::Now() - point.time <= _lifeTime; };
    // Places are stored in the order of time, so all before the first young one are too old.
    const auto first = std::ranges::find_if(_points, isYoung);
    if (first == _points.begin()) return false;
    _points.erase(_points.begin(), first);
    return true;
}

// 1 for the newest place.
Colour SimpleTrailRenderer::ColourAt(float share) const
{
    if (_colors.empty()) return {share, share, share, share};
    if (_colors.size() == 1) {
        const Colour& own = _colors.front();
        return {own.r * share, own.g * share, own.b * share, own.a * share};
    }
    // With three colours a share of 0.75 gives 0.5, halfway from the first to the second. A share
    // of 0 gives 2; before is then held at 1, and the mix ends on the last colour.
    const float place = static_cast<float>(_colors.size() - 1) * (1 - share);
    const auto before = std::min(static_cast<size_t>(place), _colors.size() - 2);
    const Colour &from = _colors[before], &to = _colors[before + 1];
    const Vector4 mixed = glm::mix(Vector4(from.r, from.g, from.b, from.a), Vector4(to.r, to.g, to.b, to.a),
                                   place - static_cast<float>(before));
    return {mixed.r, mixed.g, mixed.b, mixed.a};
}

void SimpleTrailRenderer::Rebuild()
{
    _mesh = nullptr;
    const size_t count = _points.size();
    if (count < 2) return;
    _mesh = std::make_shared<Mesh>();
    const Ref<Camera> camera = Camera::Main();
    for (size_t i = 0; i < count; i++) {
        const float share = static_cast<float>(i) / static_cast<float>(count - 1);
        const Vector3 place = _points[i].pos;
        // The last place has no next one and takes the direction of the piece before it: of 4
        // places, number 3 uses 2 to 3.
        const size_t from = std::min(i, count - 2);
        const Vector3 way = _points[from + 1].pos - _points[from].pos;
        const Vector3 facing = _faceCamera && camera ? camera->Owner().Position() - place : Vector3(0, 1, 0);
        const Vector3 side = Normalized(glm::cross(way, facing)) * (glm::mix(_endWidth, _startWidth, share) / 2);
        AddToStrip(*_mesh, place + side, {share, 1}, place - side, {share, 0});
        // AddToStrip has just added two points, and only these get the colour.
        _mesh->colours.resize(_mesh->points.size(), ColourAt(share));
    }
}

// Many fly far away or behind the camera: only those that are seen are worth a mesh.
void SimpleTrailRenderer::Show(CameraView& view)
{
    if (_points.size() < 2 || !material) return;
    const Vector3 newest = _points.back().pos;
    float reach = 0;
    for (const Point& point : _points)
        reach = std::max(reach, glm::distance(point.pos, newest));
    if (!view.Sees(newest, reach + _startWidth)) return;
    // Stands after the test of the view, so that an unseen ribbon stays marked as old.
    if (std::exchange(_isOld, false)) Rebuild();
    if (!_mesh) return;
    // The points are already places in the world, so the mesh is not moved again.
    const Copy copy(Matrix(1));
    view.Add(*_mesh, *material, {&copy, 1}, _mesh->GetBall().centre);
}
