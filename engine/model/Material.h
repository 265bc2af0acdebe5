#pragma once

#include "engine/maths/Colour.h"
#include "engine/model/Shader.h"
#include "engine/object/Ref.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Texture;

// A shader with values for its properties. Many renderers share one, and are then drawn together. As a file (.mat): the
// shader's name in the first line, then a line for each property with its value.
class Material : public Asset {
public:
    // Without a shader what has it is not shown.
    explicit Material(std::shared_ptr<Shader> shader);
    // Lit, in the colours of the mesh: for what has no other.
    static const std::shared_ptr<Material>& Usual();
    // Throws with the line when it can't be read.
    static std::shared_ptr<Material> Read(std::string_view text);

    const std::shared_ptr<Shader>& GetShader() const { return shader; }
    // Values stay under their names, also those that the new shader doesn't have.
    void SetShader(std::shared_ptr<Shader> value);

    // Whether the shader has the property.
    bool Has(std::string_view name) const;
    // The usual value until another is set. White, 0 or none when there is no such property.
    Colour GetColour(std::string_view name) const;
    void SetColour(std::string_view name, Colour value);
    float GetNumber(std::string_view name) const;
    void SetNumber(std::string_view name, float value);
    std::shared_ptr<Texture> GetTexture(std::string_view name) const;
    void SetTexture(std::string_view name, std::shared_ptr<Texture> value);

    // Those that the shader uses for its tint and its picture, whatever they are called.
    Colour GetMainColour() const;
    void SetMainColour(Colour value);
    std::shared_ptr<Texture> GetMainTexture() const;
    void SetMainTexture(std::shared_ptr<Texture> value);

    // The higher, the later it is drawn.
    int GetOrder() const { return order ? order : shader ? shader->order : 0; }
    void SetOrder(int value) { order = value; }

    // What its values come to, for drawing code.
    struct Look {
        Vector4 tint{1}, team{1}, glow{0};
        float light = 0, reach = 1;
        // None when it never flashed.
        std::optional<float> flash;
        Texture* picture = nullptr;
    };
    const Look& GetLook() const { return look; }

private:
    friend class Renderer;
    struct Value {
        std::string name;
        Vector4 value{1};
        std::shared_ptr<Texture> texture;
    };
    const Value* Find(std::string_view name) const;
    Vector4 Get(std::string_view name) const;
    Value& Change(std::string_view name);
    std::string_view NameOf(Shader::Role role) const;
    void Update();

    std::shared_ptr<Shader> shader;
    std::vector<Value> values;
    int order = 0;
    Look look;
    // The one renderer that it is for, if any.
    Life owner;
};

}
