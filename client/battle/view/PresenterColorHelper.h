#pragma once

#include "client/names.h"
#include "engine/model/Renderer.h"

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

enum class DiplomacyType;

// Colours a model by whose it is, and shows that it is selected, hidden or still being made. Models that look alike
// share their materials, so that thousands are drawn together.
class PresenterColorHelper {
public:
    // A selection circle may be missing.
    void Initilize(Object& model, Ref<Renderer> circle, bool isBuilding);
    bool IsReady() const { return !_allRenderers.empty(); }

    Colour TintColor() const;
    // All but what stands for a city from afar, and its clock.
    void ShowAll(bool show);
    void SetTintColor(DiplomacyType value);
    void DrawSelected(bool value) { Change(_selected, value); }
    // For those who see it all the same.
    void DrawInvisiable(bool value) { Change(isInvisable, value); }
    void DrawSpawning(bool value) { Change(_isSpawning, value); }
    // A scout car in hiding.
    void DrawCovert(bool value) { Change(_isCovert, value); }
    // A boat under water, which covers it also while it is selected.
    void DrawSunken(bool value) { Change(_isSunken, value); }
    // In nobody's colour: the circle alone tells whose it is.
    void DrawPlain() { Change(_isPlain, true); }

    // In the owner's colour, for a wreck.
    static void Paint(Object& model, Colour colour);
    // A copy for all that have the material and the colour.
    static std::shared_ptr<Material> Tinted(const std::shared_ptr<Material>& raw, Colour colour)
    {
        return GetShareMaterial(raw, {{}, colour});
    }
    // At the end of a battle.
    static void ClearMaterialCache();

private:
    struct Look {
        std::string_view shader; // empty: its own
        Colour tint;
        std::optional<Colour> glow = {}; // none: its own
        float light = 0;
    };
    // With the material that it came with.
    struct Part {
        Ref<Renderer> renderer;
        std::shared_ptr<Material> raw;
        // Stands for a facility from afar, also while that is being made.
        bool isSign = false;
    };
    static std::shared_ptr<Material> GetShareMaterial(const std::shared_ptr<Material>& raw, const Look& look);
    static std::vector<Part> FindTinted(Object& model);
    Look GetLook(const Part& part) const;
    void Change(bool& flag, bool value);
    void Draw();

    std::vector<Ref<Renderer>> _allRenderers;
    std::vector<Part> _highlightRenderers;
    Part _circle;
    Ref<Renderer> _icon;
    DiplomacyType _type{};
    bool _isBuilding = false, _selected = false, isInvisable = false, _isSpawning = false, _isCovert = false,
         _isSunken = false, _isPlain = false;
};
