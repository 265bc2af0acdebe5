#include "engine/model/Drawer.h"

#include "engine/Clock.h"
#include "engine/draw/Texture.h"
#include "engine/maths/Quaternion.h"
#include "engine/model/Material.h"
#include "engine/model/Mesh.h"
#include "engine/model/World.h"

#include <glm/ext/matrix_clip_space.hpp>

#include <algorithm>
#include <cmath>
#include <random>
#include <string>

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
uniform sampler2D noise;
uniform mat4 toShadows;
uniform vec3 eye;
uniform vec4 tint;
uniform vec4 teamColour;
uniform vec4 glow;
uniform vec4 flags;      // lit, has a picture, brightness, shadows
uniform vec4 look;       // uneven: how much, and how many a unit; soft; reach
uniform vec4 part;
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

// White leaves a part as it is; the richer the colour, the more of it shows.
vec3 painted(vec3 base)
{
    float most = max(teamColour.r, max(teamColour.g, teamColour.b));
    float least = min(teamColour.r, min(teamColour.g, teamColour.b));
    float rich = most > 0.0 ? 1.0 - least / most : 0.0;
    return mix(base * most, teamColour.rgb * (0.35 + dot(base, vec3(0.3, 0.59, 0.11))), rich * 0.8);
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
    mixed.rgb = mix(mixed.rgb, painted(mixed.rgb), team);
    mixed.a *= teamColour.a;
    if (look.z > 0.0) mixed.a *= 1.0 - smoothstep(0.0, 0.5, distance(uv, vec2(0.5)));
    if (look.w < 1.0 && uv.x > look.w) mixed.a = 0.0;
    if (flags.y > 0.0) {
        vec4 drawn = texture(picture, part.xy + uv * part.zw);
        mixed *= vec4(drawn.rgb / max(drawn.a, 0.001), drawn.a);
    }
    if (look.x > 0.0) {
        // Upright sides get their share of the height, so that nothing is drawn out.
        vec2 at = (world.xz + world.y * vec2(0.71, 0.43)) * look.y;
        float rough = texture(noise, at).r + texture(noise, at * 0.173).r - 1.0;
        mixed.rgb *= 1.0 + rough * look.x;
    }
    if (flags.x > 0.0) {
        vec3 up = normalize(normal);
        vec3 base = mixed.rgb * mixed.rgb;
        vec3 light = mix(ground, sky, up.y * 0.5 + 0.5);
        float towards = max(-dot(up, sunWay), 0.0);
        if (towards > 0.0) light += sun * towards * sunlight(up);
        mixed.rgb = sqrt(base * light);
    }
    mixed.rgb = mixed.rgb * flags.z + glow.rgb * glow.a;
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

constexpr int ShadowSize = 2048;

Vector3 Linear(Colour colour)
{
    return {colour.r * colour.r, colour.g * colour.g, colour.b * colour.b};
}

bool IsSolid(const CameraView::Item& item)
{
    return item.material->GetShader()->blend == Shader::Blend::None;
}

void DrawCopies(const CameraView::Item& item)
{
    item.mesh->Upload().DrawCopies(item.mesh->triangles.size(), item.firstCopy, item.copies);
}

// Soft spots of several sizes; the edges fit together.
uint32_t MakeNoise()
{
    constexpr int Size = 256;
    std::minstd_rand random(1);
    std::vector<float> sum(Size * Size, 0.f);
    for (int cells : {8, 16, 32, 64, 128}) {
        std::vector<float> grid(cells * cells);
        for (float& value : grid)
            value = std::uniform_real_distribution<float>(-1, 1)(random) * 2 / std::sqrt(static_cast<float>(cells));
        for (int y = 0; y < Size; y++)
            for (int x = 0; x < Size; x++) {
                const float column = x * cells / static_cast<float>(Size), row = y * cells / static_cast<float>(Size);
                const int i = static_cast<int>(column), j = static_cast<int>(row);
                const float u = glm::smoothstep(0.f, 1.f, column - i), v = glm::smoothstep(0.f, 1.f, row - j);
                auto at = [&](int a, int b) { return grid[(b % cells) * cells + a % cells]; };
                sum[y * Size + x] +=
                    glm::mix(glm::mix(at(i, j), at(i + 1, j), u), glm::mix(at(i, j + 1), at(i + 1, j + 1), u), v);
            }
    }
    std::vector<uint8_t> bytes(sum.size());
    std::ranges::transform(sum, bytes.begin(),
                           [](float value) { return static_cast<uint8_t>(std::clamp(value * 80 + 128, 0.f, 255.f)); });
    return gpu::MakeTexture(Size, Size, 1, bytes.data(), {true, true, true});
}

}

Drawer::Drawer()
    : program(std::string(CornerInputs) + VertexShader, FragmentShader, {"picture", "shadows", "noise"}),
      shadowProgram(std::string(CornerInputs) + ShadowVertexShader, ShadowFragmentShader), shadows(ShadowSize),
      noise(MakeNoise()), shadowToClip(shadowProgram.Find("toClip")), toClip(program.Find("toClip")),
      eye(program.Find("eye")), outlineWidth(program.Find("outlineWidth")), toShadowsPlace(program.Find("toShadows")),
      tint(program.Find("tint")), team(program.Find("teamColour")), glow(program.Find("glow")),
      flags(program.Find("flags")), shape(program.Find("look")), part(program.Find("part")),
      sunWay(program.Find("sunWay")), sun(program.Find("sun")), sky(program.Find("sky")),
      ground(program.Find("ground")), fogColour(program.Find("fogColour")), fog(program.Find("fog"))
{
}

void Drawer::Draw(const CameraView& view, const Surroundings& surroundings)
{
    const std::vector<Item>& items = view.GetItems();
    if (items.empty()) return;
    gpu::SetCopies(std::as_bytes(std::span(view.GetCopies())));
    DrawShadows(view, surroundings);
    program.Use();
    SetSurroundings(view, surroundings);
    for (size_t i = 0; i < items.size(); i++) {
        // All outlines of a group come before its shapes, which then cover what lies inside.
        if (items[i].material->GetShader()->outlineWidth > 0 &&
            (i == 0 || items[i - 1].material->GetShader()->outlineWidth == 0))
            for (size_t j = i; j < items.size() && items[j].material->GetShader()->outlineWidth > 0; j++)
                DrawOutline(view, items[j]);
        DrawItem(items[i]);
    }
}

// Around what the camera sees of the ground.
void Drawer::DrawShadows(const CameraView& view, const Surroundings& surroundings)
{
    shadowStep = 0;
    if (surroundings.shadows <= 0) return;
    const Quaternion turn = glm::inverse(LookAlong(surroundings.sunWay));
    Vector3 low(INFINITY), high(-INFINITY);
    for (const Vector3& corner : view.GetGroundCorners(surroundings.shadows)) {
        low = glm::min(low, turn * corner);
        high = glm::max(high, turn * corner);
    }
    // Whole steps, so that edges don't swim when the camera moves.
    const float size = std::exp2(std::ceil(std::log2(std::max(high.x - low.x, high.y - low.y)) * 4) / 4);
    shadowStep = size / ShadowSize;
    const Vector3 middle = glm::round((low + high) * 0.5f / shadowStep) * shadowStep;
    toShadows = glm::orthoLH_NO(middle.x - size / 2, middle.x + size / 2, middle.y - size / 2, middle.y + size / 2,
                                low.z - size, high.z + size / 2) *
                glm::mat4_cast(turn);

    shadows.Begin();
    shadowProgram.Use();
    gpu::Program::Set(shadowToClip, toShadows);
    gpu::Set({gpu::State::Blend::None, true, true, gpu::State::Cull::Front});
    for (const Item& item : view.GetItems())
        if (IsSolid(item) && item.material->GetShader()->lit) DrawCopies(item);
    shadows.End();
}

void Drawer::SetSurroundings(const CameraView& view, const Surroundings& now) const
{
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
    set(toShadowsPlace, toShadows);
    shadows.Use(1);
    gpu::UseTexture(2, noise);
}

void Drawer::DrawOutline(const CameraView& view, const Item& item) const
{
    const Shader& shader = *item.material->GetShader();
    gpu::Program::Set(outlineWidth, shader.outlineWidth * view.PixelAtOne());
    gpu::Program::Set(tint, Vector4(0, 0, 0, 1));
    gpu::Program::Set(team, Vector4(1));
    const Colour own = item.material->GetColour("_Outline");
    gpu::Program::Set(glow, shader.outline * Vector4(own.r, own.g, own.b, own.a));
    gpu::Program::Set(flags, Vector4(0, 0, 1, 0));
    gpu::Program::Set(shape, Vector4(0, 0, 0, 1));
    gpu::Set({gpu::State::Blend::None, !shader.front, false, gpu::State::Cull::Front});
    DrawCopies(item);
}

void Drawer::DrawItem(const Item& item) const
{
    const Material::Look& look = item.material->GetLook();
    const Shader& shader = *item.material->GetShader();
    gpu::UseTexture(0, look.picture ? look.picture->Upload() : 0);
    gpu::Program::Set(outlineWidth, 0.f);
    const float faded = look.flash ? std::clamp(static_cast<float>(Clock::Now()) - *look.flash, 0.f, 1.f) : 0;
    gpu::Program::Set(tint, look.tint * Vector4(1, 1, 1, 1 - faded));
    gpu::Program::Set(team, look.team);
    gpu::Program::Set(glow, look.glow);
    gpu::Program::Set(flags, Vector4(shader.lit, look.picture != nullptr, 1 + look.light, shadowStep * 1.5f));
    gpu::Program::Set(shape, Vector4(shader.grain, 1 / shader.grainSize, shader.soft, look.reach));
    gpu::Program::Set(part, look.part);
    const auto blend = IsSolid(item)                        ? gpu::State::Blend::None
                       : shader.blend == Shader::Blend::Add ? gpu::State::Blend::Add
                                                            : gpu::State::Blend::Over;
    const auto cull = shader.sides ? gpu::State::Cull::None : gpu::State::Cull::Back;
    gpu::Set({blend, !shader.front, IsSolid(item), cull});
    DrawCopies(item);
}

}
