#pragma once

#include "engine/model/Copy.h"
#include "engine/model/Renderer.h"

#include <vector>

namespace engine {

// Many small soft pictures that fly, grow and fade: smoke, fire, spray. They leave along the object's forward direction
// and then keep their own way. Sizes and speeds follow the object's scale at the time.
class ParticleSystem : public Renderer {
public:
    // How long particles come out, again and again or once.
    float duration = 1;
    bool loop = true;
    // As soon as it is shown.
    bool plays = true;
    // Destroys its object when nothing on it or below is left to show.
    bool removes = false;

    // So many a second, and so many at once at the start.
    float rate = 10;
    int32_t burst = 0;
    float life = 1;
    float speed = 1;
    // Degrees off the direction, and how far from the object's place they begin.
    float spread = 15;
    float radius = 0;
    // Of their speed upwards, each second.
    float rise = 0;
    float size = 1, endSize = 1;
    Colour colour, endColour{1, 1, 1, 0};

    ParticleSystem();

    // All systems below its object go along.
    void Play();
    // What is out runs out.
    void Stop();
    // It lets particles out, or some are left.
    bool IsPlaying() const { return emits || !particles.empty(); }

    // Once whatever carries it has moved.
    void LateUpdate() override;
    void Show(CameraView& view) override;

protected:
    void OnEnable() override;

private:
    struct Particle {
        Vector3 place, speed;
        float age, life;
        float size, endSize, turn;
    };
    void Begin();
    void Fly(float seconds);
    void Emit(float seconds);
    void RemoveWhenOver();
    // One that has come out so many seconds ago, at that place.
    void AddParticle(Vector3 place, float age);

    std::vector<Particle> particles;
    std::vector<Copy> copies;
    float time = 0, due = 0;
    // Where it was at the last update.
    Vector3 last{0};
    bool emits = false;
};

}
