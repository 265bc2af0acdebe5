/*
 * Draws the items of a CameraView in their order. Draw hands over the copies, has the shadow map
 * drawn from the sun's side, and then draws each item with a program that holds just the parts its
 * look needs. Programs are made at first need and kept in ways by their bits; Use picks one and
 * gives it the surroundings once in each Draw. DrawShadows has to run before Use, because
 * shadowStep decides whether lit items get shadows. The view and surroundings are borrowed, so the
 * other methods work only within a Draw.
 */
#include "engine/model/Drawer.h"

#include "engine/Clock.h"
#include "engine/draw/Texture.h"
#include "engine/maths/Quaternion.h"
#include "engine/model/Material.h"
#include "engine/model/Mesh.h"
#include "engine/model/Noise.h"
#include "engine/model/Quality.h"
#include "engine/model/World.h"

#include <glm/ext/matrix_clip_space.hpp>

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

namespace engine {

namespace {

// Shared by the main and the shadow programs, so that both place a corner alike. The rows are
// those of Copy: a dot product with each gives one world coordinate. A fourth component of 1 makes
// the input a point, 0 a direction that ignores the copy's place.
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

// How much light is left where the world is shaded.
const char* const Shading = R"(
uniform sampler2D shade;
uniform vec4 shadePart;  // its corner, and how much of it a unit takes
uniform float darkness;
float lightAt(vec3 world)
{
    return 1.0 - darkness * texture(shade, (world.xz - shadePart.xy) * shadePart.zw).a;
}
)";

// One source for all looks. Each program is made with only what its look needs. What changes little between corners is
// worked out for them alone: there are many more pixels.
const char* const VertexShader = R"(
uniform vec3 eye;
uniform float nearer;
uniform float outlineWidth;
uniform mat4 toShadows;
uniform float aside;
uniform vec4 tint;
uniform vec4 teamColour;
uniform float brightness;
uniform vec3 sunWay;
uniform vec3 sun;
uniform vec3 sky;
uniform vec3 ground;
out vec4 colour;
out vec3 world;
out vec2 uv;
out vec3 skylight;
out vec3 sunlight;
out vec3 inShadows;
out float light;

// White leaves a part as it is; the richer the colour, the more of it shows.
vec3 painted(vec3 base)
{
    float most = max(teamColour.r, max(teamColour.g, teamColour.b));
    float least = min(teamColour.r, min(teamColour.g, teamColour.b));
    float rich = most > 0.0 ? 1.0 - least / most : 0.0;
    return mix(base * most, teamColour.rgb * (0.35 + dot(base, vec3(0.3, 0.59, 0.11))), rich * 0.8);
}

void main()
{
    world = toWorld(vec4(point, 1.0));
#ifdef OUTLINE
    world += normalize(toWorld(vec4(outward.xyz * 2.0 - 1.0, 0.0))) * outlineWidth * distance(world, eye);
#endif
    vec3 shown = world;
#ifdef NEARER
    shown += normalize(eye - world) * nearer;
#endif
    gl_Position = toClip * vec4(shown, 1.0);
#if defined(SHADE) && defined(SOLID)
    light = lightAt(world);
#endif
    uv = place;
    colour = cornerColour * copyColour * tint;
#ifdef TEAM
    colour.rgb = mix(colour.rgb, painted(colour.rgb), normalAndTeam.w);
#endif
    colour.rgb *= brightness;
#ifdef LIT
    vec3 up = normalize(toWorld(vec4(normalAndTeam.xyz * 2.0 - 1.0, 0.0)));
    skylight = mix(ground, sky, up.y * 0.5 + 0.5);
    sunlight = sun * max(-dot(up, sunWay), 0.0);
#ifdef SHADOWS
    inShadows = (toShadows * vec4(world + up * aside, 1.0)).xyz * 0.5 + 0.5;
#else
    colour.rgb *= sqrt(skylight + sunlight);
#endif
#endif
}
)";

// Light is added up in squared colours, and the root brings the sum back. Points outside the
// shadow map count as sunny; inside it, four samples around the point are averaged to soften the
// edge. A picture's colour is divided by its alpha before use, and the result is multiplied by its
// own alpha at the end, after fog and shade.
const char* const FragmentShader = R"(
precision highp sampler2DShadow;
uniform sampler2D picture;
uniform sampler2DShadow shadows;
uniform sampler2D noise;
uniform vec3 eye;
uniform vec4 glow;
uniform vec2 grain;      // how much, and how many a unit
uniform float reach;
uniform vec3 fogColour;
uniform vec4 fog;        // from, to, density; whether it is even
in vec4 colour;
in vec3 world;
in vec2 uv;
in vec3 skylight;
in vec3 sunlight;
in vec3 inShadows;
in float light;
out vec4 result;

#ifdef SHADOWS
float sunny()
{
    if (any(lessThan(inShadows, vec3(0.0))) || any(greaterThan(inShadows, vec3(1.0)))) return 1.0;
    vec2 step = 0.75 / vec2(textureSize(shadows, 0));
    return 0.25 * (texture(shadows, vec3(inShadows.xy - step, inShadows.z)) +
                   texture(shadows, vec3(inShadows.xy + vec2(step.x, -step.y), inShadows.z)) +
                   texture(shadows, vec3(inShadows.xy + vec2(-step.x, step.y), inShadows.z)) +
                   texture(shadows, vec3(inShadows.xy + step, inShadows.z)));
}
#endif

void main()
{
    vec4 mixed = colour;
#ifdef SOFT
    mixed.a *= 1.0 - smoothstep(0.0, 0.5, distance(uv, vec2(0.5)));
#endif
#ifdef REACH
    if (uv.x > reach) mixed.a = 0.0;
#endif
#ifdef PICTURE
    vec4 drawn = texture(picture, uv);
    mixed *= vec4(drawn.rgb / max(drawn.a, 0.001), drawn.a);
#endif
#ifdef GRAIN
    // Upright sides get their share of the height, so that nothing is drawn out.
    vec2 at = (world.xz + world.y * vec2(0.71, 0.43)) * grain.y;
    mixed.rgb *= 1.0 + (texture(noise, at).r * 2.0 - 1.0) * grain.x;
#endif
#ifdef SHADOWS
    mixed.rgb *= sqrt(skylight + sunlight * sunny());
#endif
    mixed.rgb += glow.rgb * glow.a;
#ifdef FOG
    float away = distance(world, eye);
    float hidden = fog.w > 0.0 ? 1.0 - exp(-away * fog.z) : clamp((away - fog.x) / (fog.y - fog.x), 0.0, 1.0);
    mixed.rgb = mix(mixed.rgb, fogColour, hidden);
#endif
#if defined(SHADE) && defined(SOLID)
    mixed.rgb *= light;
#elif defined(SHADE)
    mixed.rgb *= lightAt(world); // the sea has a corner at each end of the map only
#endif
    result = vec4(mixed.rgb * mixed.a, mixed.a);
}
)";

const char* const ShadowVertexShader = "void main() { gl_Position = toClip * vec4(toWorld(vec4(point, 1.0)), 1.0); }";
// Writes no colour: the depth, which is stored without it, is all that the shadow lookup compares.
const char* const ShadowFragmentShader = "void main() {}";

// What a program can do, by bits in this order.
enum Part : uint32_t {
    Lit = 1,
    // Added by Use and not by an item's look, as are Fog and Shade.
    Shadows = 2,
    Picture = 4,
    Grain = 8,
    Soft = 16,
    Reach = 32,
    Team = 64,
    Fog = 128,
    Shade = 256,
    Outline = 512,
    Nearer = 1024,
    // For looks without blending. Together with Shade, the light is then worked out at the corners
    // instead of for each pixel.
    Solid = 2048
};
// Entry i names bit i: Reach is 32, bit 5, and stands sixth. A new part needs its name at the same
// place.
constexpr const char* PartNames[] = {"LIT",  "SHADOWS", "PICTURE", "GRAIN",   "SOFT",  "REACH",
                                     "TEAM", "FOG",     "SHADE",   "OUTLINE", "NEARER", "SOLID"};

std::string MakeHead(uint32_t parts)
{
    std::string head;
    // Lit and Picture together are 5, which defines LIT and PICTURE.
    for (size_t i = 0; i < std::size(PartNames); i++)
        if (parts >> i & 1) head += std::string("#define ") + PartNames[i] + "\n";
    return head;
}

// Texels along one side of the shadow map.
constexpr int ShadowSize = 2048;

// In the order in which a program is told the names of its textures.
enum TextureUnit { PictureUnit, ShadowUnit, NoiseUnit, ShadeUnit };

// Squares stand in for linear light, so that sky and sun can be added; the shaders take the root
// of the sum.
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
    // The first copy counts within the list that Draw handed over with SetCopies, so that must
    // have happened before.
    item.mesh->Upload().DrawCopies(item.mesh->triangles.size(), item.firstCopy, item.copies);
}

}

// The defines go first in both sources, because the conditions further down depend on them. The
// texture names follow the order of TextureUnit, and a change to one needs the same change to the
// other.
Drawer::Way::Way(uint32_t parts)
    : program(MakeHead(parts) + Shading + CornerInputs + VertexShader, MakeHead(parts) + Shading + FragmentShader,
              {"picture", "shadows", "noise", "shade"}),
      toClip(program.Find("toClip")), eye(program.Find("eye")), nearer(program.Find("nearer")),
      outlineWidth(program.Find("outlineWidth")), toShadows(program.Find("toShadows")), aside(program.Find("aside")),
      tint(program.Find("tint")), team(program.Find("teamColour")), glow(program.Find("glow")),
      brightness(program.Find("brightness")), grain(program.Find("grain")), reach(program.Find("reach")),
      sunWay(program.Find("sunWay")), sun(program.Find("sun")), sky(program.Find("sky")),
      ground(program.Find("ground")), fogColour(program.Find("fogColour")), fog(program.Find("fog")),
      shadePart(program.Find("shadePart")), darkness(program.Find("darkness"))
{
}

Drawer::Drawer()
    : shadowProgram(std::string(CornerInputs) + ShadowVertexShader, ShadowFragmentShader), shadows(ShadowSize),
      noise(MakeNoise()), shadowToClip(shadowProgram.Find("toClip"))
{
}

void Drawer::Draw(const CameraView& seen, const Surroundings& now)
{
    const std::vector<Item>& items = seen.GetItems();
    if (items.empty()) return;
    view = &seen;
    surroundings = &now;
    // The surroundings may have changed since the last Draw, so each program must be given them
    // again at its next use.
    for (auto& [parts, way] : ways)
        way->isReady = false;
    // DrawShadows binds its own program without going through Use, so none of the ways may count
    // as bound.
    used = nullptr;
    // Comes before the shadows, which draw from the same copies.
    gpu::SetCopies(std::as_bytes(std::span(view->GetCopies())));
    DrawShadows();
    shadows.Use(ShadowUnit);
    gpu::UseTexture(NoiseUnit, noise);
    gpu::UseTexture(ShadeUnit, now.shade ? now.shade->Upload() : 0);
    // With outline widths 0, 2, 2, 0 the group starts at the second item: both outlines are drawn
    // there, then both shapes. The third item has an outlined one before it and starts no group.
    for (size_t i = 0; i < items.size(); i++) {
        // All outlines of a group come before its shapes, which then cover what lies inside.
        if (items[i].material->GetShader()->outlineWidth > 0 &&
            (i == 0 || items[i - 1].material->GetShader()->outlineWidth == 0))
            for (size_t j = i; j < items.size() && items[j].material->GetShader()->outlineWidth > 0; j++)
                DrawOutline(items[j]);
        DrawItem(items[i]);
    }
}

// Around what the camera sees of the ground.
void Drawer::DrawShadows()
{
    // Stays 0 on an early return, which tells Use to leave shadows out.
    shadowStep = 0;
    if (surroundings->shadows <= 0 || !Quality::GetLook().shadows) return;
    // Turns the world so that z runs along the sunlight; the box around the corners can then be
    // measured along the axes.
    const Quaternion turn = glm::inverse(LookAlong(surroundings->sunWay));
    Vector3 low(INFINITY), high(-INFINITY);
    for (const Vector3& corner : view->GetGroundCorners(surroundings->shadows)) {
        low = glm::min(low, turn * corner);
        high = glm::max(high, turn * corner);
    }
    // Whole steps, so that edges don't swim when the camera moves.
    const float size = std::exp2(std::ceil(std::log2(std::max(high.x - low.x, high.y - low.y)) * 4) / 4);
    // Units that one texel covers. The size rises in quarter powers of two: an extent of 50
    // becomes 2 to the power of 5.75, about 53.8, which makes a step of about 0.026.
    shadowStep = size / ShadowSize;
    const Vector3 middle = glm::round((low + high) * 0.5f / shadowStep) * shadowStep;
    // The depth range begins a whole size before the nearest corner, so that things nearer to the
    // sun than what is seen still throw their shadows into it.
    toShadows = glm::orthoLH_NO(middle.x - size / 2, middle.x + size / 2, middle.y - size / 2, middle.y + size / 2,
                                low.z - size, high.z + size / 2) *
                glm::mat4_cast(turn);

    shadows.Begin();
    shadowProgram.Use();
    gpu::Program::Set(shadowToClip, toShadows);
    // With front faces culled the map holds the far sides of things, which keeps lit faces from
    // shading themselves.
    gpu::Set({gpu::State::Blend::None, true, true, gpu::State::Cull::Front});
    // What blends or takes no light throws no shadow.
    for (const Item& item : view->GetItems())
        if (IsSolid(item) && item.material->GetShader()->lit) DrawCopies(item);
    shadows.End();
}

// The program with these parts, and those that the surroundings ask for.
const Drawer::Way& Drawer::Use(uint32_t parts)
{
    const Surroundings& now = *surroundings;
    // Only lit looks take shadows. Outlines come without Lit, yet they still get fog and shade
    // below, as the shapes do.
    if (parts & Lit && shadowStep > 0) parts |= Shadows;
    if (now.fog != Surroundings::Fog::None) parts |= Fog;
    if (now.shade && now.shadeDarkness > 0) parts |= Shade;
    // The key is the full set of bits, so two items share a program only if all their parts agree.
    std::unique_ptr<Way>& way = ways[parts];
    if (!way) way = std::make_unique<Way>(parts);
    if (way.get() != used) way->program.Use();
    used = way.get();
    // Comes after the program is bound, because the setters take only a place and so write to the
    // bound program.
    if (!std::exchange(way->isReady, true)) SetSurroundings(*way);
    return *way;
}

// Sets what holds for a whole Draw. The end of the fog is kept at least 0.001 beyond its start,
// since the shader divides by the difference. The fog's colour isn't squared, because it is mixed
// in after the root. Points are moved one and a half shadow texels along their normal before the
// lookup, against stripes of false shadow.
void Drawer::SetSurroundings(const Way& way) const
{
    const Surroundings& now = *surroundings;
    const auto set = [](int place, const auto& value) { gpu::Program::Set(place, value); };
    set(way.toClip, view->GetToClip());
    set(way.eye, view->GetEye());
    set(way.sunWay, Normalized(now.sunWay));
    set(way.sun, Linear(now.sun));
    set(way.sky, Linear(now.sky));
    set(way.ground, Linear(now.ground));
    set(way.fogColour, Vector3(now.fogColour.r, now.fogColour.g, now.fogColour.b));
    set(way.fog, Vector4(now.fogFrom, std::max(now.fogTo, now.fogFrom + 0.001f), now.fogDensity,
                         now.fog == Surroundings::Fog::Exponential));
    set(way.toShadows, toShadows);
    set(way.aside, shadowStep * 1.5f);
    // Pictures begin at the top.
    set(way.shadePart,
        Vector4(now.shadeCorner.x, now.shadeCorner.y + now.shadeSize.y, 1 / now.shadeSize.x, -1 / now.shadeSize.y));
    set(way.darkness, now.shadeDarkness);
}

void Drawer::DrawOutline(const Item& item)
{
    const Shader& shader = *item.material->GetShader();
    const Way& way = Use(Outline);
    // The shader multiplies this by the distance from the eye, so the outline stays about as wide
    // in pixels near and far. A width of 2 at 0.001 units a pixel adds 0.02 units at distance 10.
    gpu::Program::Set(way.outlineWidth, shader.outlineWidth * view->PixelAtOne());
    // Black wipes out the mesh's own colours, so that only the glow, set next, gives the outline
    // its colour.
    gpu::Program::Set(way.tint, Vector4(0, 0, 0, 1));
    const Colour own = item.material->GetColour("_Outline");
    gpu::Program::Set(way.glow, shader.outline * Vector4(own.r, own.g, own.b, own.a));
    gpu::Program::Set(way.brightness, 1.f);
    // With front faces culled only the far side of the widened shape is drawn, which shows as a
    // rim around the real one.
    gpu::Set({gpu::State::Blend::None, !shader.front, false, gpu::State::Cull::Front});
    DrawCopies(item);
}

void Drawer::DrawItem(const Item& item)
{
    const Material::Look& look = item.material->GetLook();
    const Shader& shader = *item.material->GetShader();
    // A white team colour would change nothing, so the part is left out.
    const bool hasTeam = !item.mesh->team.empty() && Vector3(look.team) != Vector3(1);
    const auto when = [](bool isNeeded, Part part) { return isNeeded ? part : 0u; };
    const Way& way = Use(when(shader.lit, Lit) | when(look.picture, Picture) | when(shader.grain > 0, Grain) |
                         when(shader.soft, Soft) | when(look.reach < 1, Reach) | when(hasTeam, Team) |
                         when(shader.nearer > 0, Nearer) | when(IsSolid(item), Solid));
    // Without a picture the unit may keep an earlier texture, as the program then doesn't sample
    // it.
    if (look.picture) gpu::UseTexture(PictureUnit, look.picture->Upload());
    gpu::Program::Set(way.nearer, shader.nearer);
    // A flash fades within one second of its start: after 0.25 seconds three quarters of the alpha
    // are left.
    const float faded = look.flash ? std::clamp(static_cast<float>(Clock::Now()) - *look.flash, 0.f, 1.f) : 0;
    gpu::Program::Set(way.tint, look.tint * Vector4(1, 1, 1, (1 - faded) * look.team.a));
    gpu::Program::Set(way.team, look.team);
    gpu::Program::Set(way.glow, look.glow);
    gpu::Program::Set(way.brightness, 1 + look.light);
    // One repeat of the noise covers grainSize times NoiseGrains units, and the shader needs the
    // repeats in one unit.
    gpu::Program::Set(way.grain, Vector2(shader.grain, 1 / (shader.grainSize * NoiseGrains)));
    gpu::Program::Set(way.reach, look.reach);
    const auto blend = IsSolid(item)                        ? gpu::State::Blend::None
                       : shader.blend == Shader::Blend::Add ? gpu::State::Blend::Add
                                                            : gpu::State::Blend::Over;
    const auto cull = shader.sides ? gpu::State::Cull::None : gpu::State::Cull::Back;
    gpu::Set({blend, !shader.front, IsSolid(item), cull});
    DrawCopies(item);
}

}
