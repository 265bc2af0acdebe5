#pragma once

#include "engine/assets/Asset.h"
#include "engine/maths/Vector.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// A way of drawing, and the properties that materials of this kind have. Told in a few lines of text (.shader):
//
//     lit                       shaded by the sun, with shadows; otherwise in plain colours
//     over | add                mixed with what is behind, or added to it; otherwise solid
//     front                     before everything, whatever is nearer
//     nearer 4                  before what is less than so many units in front of it, as the ground around a flat ring
//     sides                     seen from behind too
//     outline 0.06 #FFFFFF      a line round the shape, times the colour _Outline if there is one
//     grain 0.1 4               uneven colours: how much, and how many units wide
//     soft                      fades from the middle of its picture to the edge
//     order 3100                the higher, the later; solid ones draw at 2000, with an outline at 2500, others at 3000
//
// and one line for each property, with what it does, its name and its usual value:
//
//     tint _Color #FFFFFF       times every colour
//     team _TintColor #FFFFFF   times the colours of the parts that show the owner's side
//     glow _Highlight #000000   added to every colour, as far as it is opaque
//     light _Light 0            brighter by this share
//     picture _MainTex          times the colours of the picture
//     reach _CurrTime 1         shows the picture only so far from left to right: 1 for all of it
//     flash _StartTime 0        fades within a second after this time since the start
//     colour, number NAME VALUE does nothing by itself
class Shader : public Asset {
public:
    enum class Blend : uint8_t { None, Over, Add };
    enum class Role : uint8_t { Tint, Team, Glow, Picture, Colour, Light, Reach, Flash, Number };
    struct Property {
        Role role;
        std::string name;
        Vector4 value{1};

        bool IsNumber() const { return role >= Role::Light; }
    };

    bool lit = false, front = false, sides = false, soft = false;
    Blend blend = Blend::None;
    float nearer = 0;
    float outlineWidth = 0;
    Vector4 outline{1};
    float grain = 0, grainSize = 1;
    int order = 0;
    std::vector<Property> properties;

    // Throws with the line when it can't be read.
    explicit Shader(std::string_view text);
    // By its path and name, from the loaded bundles and what the client brings along. None when there is no such
    // shader; this is logged once.
    static std::shared_ptr<Shader> Find(std::string_view name);

    const Property* FindProperty(std::string_view name) const;
};

}
