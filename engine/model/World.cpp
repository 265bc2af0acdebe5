#include "engine/model/World.h"

#include "engine/Scene.h"
#include "engine/device/Screen.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Gpu.h"
#include "engine/draw/Texture.h"
#include "engine/draw/Window.h"
#include "engine/maths/Quaternion.h"
#include "engine/model/CameraView.h"
#include "engine/model/DetailLevels.h"
#include "engine/model/Mesh.h"
#include "engine/model/Renderer.h"
#include "engine/model/TextMesh.h"
#include "engine/space/Camera.h"

#include <glm/ext/matrix_clip_space.hpp>

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

const char* const CornerInputs = R"(
layout(location = 0) in vec3 point;
layout(location = 1) in vec2 place;
layout(location = 2) in vec4 cornerColour;
layout(location = 3) in vec4 normalAndTeam;
layout(location = 4) in vec4 outward;
layout(location = 5) in vec4 row0;
layout(location = 6) in vec4 row1;
layout(location = 7) in vec4 row2;
layout(location = 8) in vec4 copyColour;
uniform mat4 toClip;
vec3 toWorld(vec4 local) { return vec3(dot(row0, local), dot(row1, local), dot(row2, local)); }
)";

const char* const VertexShader = R"(
uniform vec3 eye;
uniform float outlineWidth;
out vec3 world;
out vec3 normal;
out vec2 uv;
out vec4 colour;
out float team;
void main()
{
    world = toWorld(vec4(point, 1.0));
    if (outlineWidth > 0.0)
        world += normalize(toWorld(vec4(outward.xyz * 2.0 - 1.0, 0.0))) * outlineWidth * distance(world, eye);
    normal = toWorld(vec4(normalAndTeam.xyz * 2.0 - 1.0, 0.0));
    team = normalAndTeam.w;
    uv = place;
    colour = cornerColour * copyColour;
    gl_Position = toClip * vec4(world, 1.0);
}
)";

const char* const FragmentShader = R"(
precision highp sampler2DShadow;
uniform sampler2D picture;
uniform sampler2DShadow shadows;
uniform mat4 toShadows;
uniform vec3 eye;
uniform vec4 tint;
uniform vec4 teamColour;
uniform vec4 glow;
uniform vec4 flags;      // lit, has a picture, brightness, shadows
uniform vec2 grain;      // how much, and how many a unit
uniform vec3 sunWay;
uniform vec3 sun;
uniform vec3 sky;
uniform vec3 ground;
uniform vec4 fogColour;  // the last tells the kind
uniform vec3 fog;        // from, to, density
in vec3 world;
in vec3 normal;
in vec2 uv;
in vec4 colour;
in float team;
out vec4 result;

float noise(vec3 at)
{
    vec3 cell = floor(at), part = fract(at);
    part = part * part * (3.0 - 2.0 * part);
    float sum = 0.0;
    for (int i = 0; i < 8; i++) {
        vec3 corner = vec3(float(i & 1), float(i >> 1 & 1), float(i >> 2));
        vec3 key = fract((cell + corner) * vec3(0.1031, 0.1030, 0.0973));
        key += dot(key, key.yxz + 33.33);
        vec3 share = mix(1.0 - part, part, corner);
        sum += fract((key.x + key.y) * key.z) * share.x * share.y * share.z;
    }
    return sum;
}

float sunlight(vec3 up)
{
    if (flags.w == 0.0) return 1.0;
    vec3 at = (toShadows * vec4(world + up * flags.w, 1.0)).xyz * 0.5 + 0.5;
    if (any(lessThan(at, vec3(0.0))) || any(greaterThan(at, vec3(1.0)))) return 1.0;
    vec2 step = 1.0 / vec2(textureSize(shadows, 0));
    float lit = 0.0;
    for (int i = 0; i < 4; i++)
        lit += texture(shadows, vec3(at.xy + step * (vec2(float(i & 1), float(i >> 1)) * 1.5 - 0.75), at.z));
    return lit * 0.25;
}

void main()
{
    vec4 mixed = colour * tint;
    mixed.rgb *= mix(vec3(1.0), teamColour.rgb, team);
    mixed.a *= teamColour.a;
    if (flags.y > 0.0) {
        vec4 drawn = texture(picture, uv);
        mixed *= vec4(drawn.rgb / max(drawn.a, 0.001), drawn.a);
    }
    if (grain.x > 0.0) {
        float rough = noise(world * grain.y) + noise(world * grain.y * 3.7) * 0.6 + noise(world * grain.y * 0.23);
        mixed.rgb *= 1.0 + (rough / 1.3 - 1.0) * grain.x;
    }
    if (flags.x > 0.0) {
        vec3 up = normalize(normal);
        vec3 base = mixed.rgb * mixed.rgb;
        vec3 light = mix(ground, sky, up.y * 0.5 + 0.5);
        float towards = max(-dot(up, sunWay), 0.0);
        if (towards > 0.0) light += sun * towards * sunlight(up);
        mixed.rgb = sqrt(base * light);
    }
    mixed.rgb = mixed.rgb * flags.z + glow.rgb;
    if (fogColour.a > 0.0) {
        float away = distance(world, eye);
        float hidden = fogColour.a < 0.75 ? clamp((away - fog.x) / (fog.y - fog.x), 0.0, 1.0) : 1.0 - exp(-away * fog.z);
        mixed.rgb = mix(mixed.rgb, fogColour.rgb, hidden);
    }
    result = vec4(mixed.rgb * mixed.a, mixed.a);
}
)";

const char* const ShadowVertexShader = "void main() { gl_Position = toClip * vec4(toWorld(vec4(point, 1.0)), 1.0); }";
const char* const ShadowFragmentShader = "void main() {}";

std::vector<Renderer*> renderers;
std::vector<DetailLevels*> levels;

Vector3 Linear(Colour colour)
{
    return {colour.r * colour.r, colour.g * colour.g, colour.b * colour.b};
}

// The programs, and where their values are.
class Drawer {
public:
    CameraView view;
    Canvas canvas;

    void Draw()
    {
        const bool hasShadows = DrawShadows();
        program.Use();
        SetSurroundings(hasShadows);
        for (const auto& item : view.GetItems())
            DrawItem(item, hasShadows);
    }

private:
    static constexpr int ShadowSize = 2048;

    // Around what the camera sees of the ground.
    bool DrawShadows()
    {
        const Surroundings& surroundings = World::GetSurroundings();
        if (surroundings.shadows <= 0) return false;
        const Quaternion turn = glm::inverse(LookAlong(surroundings.sunWay));
        Vector3 low(INFINITY), high(-INFINITY);
        for (const Vector3& corner : view.GetGroundCorners(surroundings.shadows)) {
            low = glm::min(low, turn * corner);
            high = glm::max(high, turn * corner);
        }
        // Whole steps, so that edges don't swim when the camera moves.
        const float size = std::exp2(std::ceil(std::log2(std::max(high.x - low.x, high.y - low.y)) * 4) / 4);
        const float step = size / ShadowSize;
        const Vector3 middle = glm::round((low + high) * 0.5f / step) * step;
        const Matrix box = glm::orthoLH_NO(middle.x - size / 2, middle.x + size / 2, middle.y - size / 2,
                                           middle.y + size / 2, low.z - size, high.z + size / 2);
        toShadows = box * glm::mat4_cast(turn);
        shadowStep = step;

        shadows.Begin();
        shadowProgram.Use();
        gpu::Program::Set(shadowToClip, toShadows);
        gpu::Set({gpu::State::Blend::None, true, true, gpu::State::Cull::Front});
        for (const auto& item : view.GetItems())
            if (item.material->GetShader()->lit && item.material->GetShader()->blend == Shader::Blend::None)
                item.mesh->Upload().DrawCopies(item.mesh->triangles.size(), item.firstCopy, item.copies);
        shadows.End();
        return true;
    }

    void SetSurroundings(bool hasShadows) const
    {
        const Surroundings& now = World::GetSurroundings();
        const auto set = [](int place, const auto& value) { gpu::Program::Set(place, value); };
        set(toClip, view.GetToClip());
        set(eye, view.GetEye());
        set(sunWay, Normalized(now.sunWay));
        set(sun, Linear(now.sun));
        set(sky, Linear(now.sky));
        set(ground, Linear(now.ground));
        const float kind = now.fog == Surroundings::Fog::None ? 0 : now.fog == Surroundings::Fog::Linear ? 0.5f : 1;
        set(fogColour, Vector4(now.fogColour.r, now.fogColour.g, now.fogColour.b, kind));
        set(fog, Vector3(now.fogFrom, std::max(now.fogTo, now.fogFrom + 0.001f), now.fogDensity));
        if (!hasShadows) return;
        set(toShadowsPlace, toShadows);
        shadows.Use(1);
    }

    void DrawItem(const CameraView::Item& item, bool hasShadows) const
    {
        const Material::Look& look = item.material->GetLook();
        const Shader& shader = *item.material->GetShader();
        const gpu::Mesh& mesh = item.mesh->Upload();
        const size_t count = item.mesh->triangles.size();
        gpu::UseTexture(0, look.picture ? look.picture->Upload() : 0);
        gpu::Program::Set(tint, look.tint);
        gpu::Program::Set(team, look.team);
        gpu::Program::Set(glow, look.glow);
        gpu::Program::Set(flags,
                          Vector4(shader.lit, look.picture != nullptr, look.light, hasShadows ? shadowStep * 1.5f : 0));
        gpu::Program::Set(grain, Vector2(shader.grain, 1 / shader.grainSize));
        gpu::Program::Set(outlineWidth, 0.f);
        const bool solid = shader.blend == Shader::Blend::None;
        const auto blend = solid                                ? gpu::State::Blend::None
                           : shader.blend == Shader::Blend::Add ? gpu::State::Blend::Add
                                                                : gpu::State::Blend::Over;
        gpu::Set({blend, !shader.front, solid, shader.sides ? gpu::State::Cull::None : gpu::State::Cull::Back});
        mesh.DrawCopies(count, item.firstCopy, item.copies);
        if (shader.outlineWidth <= 0) return;

        gpu::Program::Set(outlineWidth, shader.outlineWidth * view.PixelAtOne());
        gpu::Program::Set(tint, Vector4(0, 0, 0, 1));
        gpu::Program::Set(glow, shader.outline);
        gpu::Program::Set(flags, Vector4(0, 0, 1, 0));
        gpu::Set({gpu::State::Blend::None, !shader.front, true, gpu::State::Cull::Front});
        mesh.DrawCopies(count, item.firstCopy, item.copies);
    }

    gpu::Program program{std::string(CornerInputs) + VertexShader, FragmentShader, {"picture", "shadows"}};
    gpu::Program shadowProgram{std::string(CornerInputs) + ShadowVertexShader, ShadowFragmentShader};
    gpu::DepthPicture shadows{ShadowSize};
    Matrix toShadows{1};
    float shadowStep = 0;

    int shadowToClip = shadowProgram.Find("toClip");
    int toClip = program.Find("toClip"), eye = program.Find("eye"), outlineWidth = program.Find("outlineWidth");
    int toShadowsPlace = program.Find("toShadows"), tint = program.Find("tint"), team = program.Find("teamColour");
    int glow = program.Find("glow"), flags = program.Find("flags"), grain = program.Find("grain");
    int sunWay = program.Find("sunWay"), sun = program.Find("sun"), sky = program.Find("sky"),
        ground = program.Find("ground");
    int fogColour = program.Find("fogColour"), fog = program.Find("fog");
};

Drawer& GetDrawer()
{
    static auto& drawer = *new Drawer;
    return drawer;
}

template <class T>
void Insert(std::vector<T*>& list, T& thing, uint32_t& place)
{
    place = static_cast<uint32_t>(list.size());
    list.push_back(&thing);
}

template <class T, class Place>
void Erase(std::vector<T*>& list, T& thing, Place place)
{
    list[place(thing)] = list.back();
    place(*list.back()) = place(thing);
    list.pop_back();
}

}

Surroundings& World::GetSurroundings()
{
    static Surroundings surroundings;
    return surroundings;
}

void World::Add(Renderer& renderer)
{
    Insert(renderers, renderer, renderer.place);
}
void World::Remove(Renderer& renderer)
{
    Erase(renderers, renderer, [](Renderer& each) -> uint32_t& { return each.place; });
}
void World::Add(DetailLevels& added)
{
    Insert(levels, added, added.place);
}
void World::Remove(DetailLevels& removed)
{
    Erase(levels, removed, [](DetailLevels& each) -> uint32_t& { return each.place; });
}

void World::Draw()
{
    if (!Window::Current()) return;
    std::vector<Ref<Camera>> cameras = Scene::GetAll<Camera>();
    std::erase_if(cameras, [](const Ref<Camera>& camera) { return !camera->draws; });
    std::ranges::stable_sort(cameras, {}, [](const Ref<Camera>& camera) { return camera->depth; });
    for (const Ref<Camera>& camera : cameras) {
        if (!camera) continue;
        Draw(*camera);
        camera->drawn.Raise();
        GetDrawer().canvas.End();
    }
}

void World::Draw(const Camera& camera)
{
    Drawer& drawer = GetDrawer();
    CameraView& view = drawer.view;
    view.Begin(camera);
    for (DetailLevels* each : levels)
        each->Choose(view);
    for (Renderer* renderer : renderers)
        if (renderer->enabled && !renderer->left) renderer->Show(view);
    view.Sort();
    gpu::SetCopies(std::as_bytes(std::span(view.copies)));
    drawer.Draw();
    for (const TextMesh* text : view.texts)
        text->Draw(drawer.canvas, view);
    drawer.canvas.Begin(Screen::Size());
}

void World::DrawLine(std::span<const Vector3> points, float width, Colour colour)
{
    const CameraView& view = GetDrawer().view;
    const Vector2 size = Screen::Size();
    for (size_t i = 1; i < points.size(); i++) {
        // Only what is before the eye.
        Vector4 ends[] = {view.toClip * Vector4(points[i - 1], 1), view.toClip * Vector4(points[i], 1)};
        constexpr float Least = 0.01f;
        if (ends[0].w < Least && ends[1].w < Least) continue;
        for (int j = 0; j < 2; j++)
            if (ends[j].w < Least)
                ends[j] = glm::mix(ends[j], ends[1 - j], (Least - ends[j].w) / (ends[1 - j].w - ends[j].w));
        Vector2 line[2];
        for (int j = 0; j < 2; j++)
            line[j] = (Vector2(ends[j].x, -ends[j].y) / ends[j].w * 0.5f + 0.5f) * size;
        GetDrawer().canvas.Line(line, width, colour);
    }
}

}
