#pragma once

#include "client/names.h"
#include "engine/model/Renderer.h"

#include <deque>
#include <vector>

// A ribbon that fades behind a moving thing. It faces the camera.
class SimpleTrailRenderer : public Renderer {
public:
    float _lifeTime = 1; // seconds until a place is forgotten
    float _startWidth = 1, _endWidth = 1;
    // From the newest place to the oldest. One alone fades away.
    std::vector<Colour> _colors{Colour()};
    float _pointDistance = 0.5f;
    // Takes its object away when the ribbon has faded.
    bool _autoDestruct = false;
    bool _emit = true;
    // Otherwise it lies flat.
    bool _faceCamera = true;

    void LateUpdate() override;
    void Show(CameraView& view) override;

protected:
    void OnDisable() override;

private:
    struct Point {
        Vector3 pos;
        double time;
    };
    // True when that changes the ribbon.
    bool Record();
    bool Forget();
    Colour ColourAt(float share) const;
    void Rebuild();

    std::deque<Point> _points; // the oldest first
    std::shared_ptr<Mesh> _mesh;
    bool _hasMoved = false, _isOld = false;
};
