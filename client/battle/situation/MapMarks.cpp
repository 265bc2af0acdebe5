/*
 * Draws all marks of a map in a single node laid over it, instead of a node for each mark. Add
 * sorts marks into layers and shares one loaded picture among those of the same name; Draw goes
 * through the layers that aren't hidden.
 */
#include "client/battle/situation/MapMarks.h"

#include "client/ui/panels/SkeinManager.h"
#include "engine/draw/Canvas.h"

static constexpr const char* Maps = "局势图";
static constexpr float Side = 28, Ground = 40;

Ref<MapMarks> MapMarks::Create(Ref<ui::Container> map)
{
    const auto marks = Node::Make<MapMarks>("marks", &map->Owner());
    // The node covers the whole map and must not take its touches.
    marks->SetTouchable(false);
    marks->SetSize(map->GetSize());
    map->AddChild(marks);
    return marks;
}

void MapMarks::Add(Layer layer, const std::string& picture, Vector2 place, Vector2 shift)
{
    auto known = _pictures.find(picture);
    if (known == _pictures.end())
        known = _pictures.emplace(picture, ui::Picture(SkeinManager::GetLocalUrl(Maps, picture))).first;
    // Marks point into the map of pictures. Its entries don't move when others are added, and
    // Clear leaves them there.
    _marks[layer].push_back({&known->second, place, shift});
}

void MapMarks::Draw(engine::Canvas& canvas)
{
    const Vector2 size = GetSize();
    // Players mark cities of every kind.
    for (const Layer layer : {City, SpecialCity, Npc, Marking, Vote}) {
        if (_hidden[layer]) continue;
        for (const Mark& mark : _marks[layer]) {
            // Places count from the bottom, the canvas from the top: (0.25, 0.75) on a map of 400
            // by 400 is drawn at (100, 100).
            const Vector2 middle = Vector2(mark.place.x, 1 - mark.place.y) * size + mark.shift;
            canvas.Ellipse({middle.x - Ground / 2, middle.y - Ground / 2, Ground, Ground}, Colour{0, 0, 0, 0.6f});
            mark.picture->Draw(canvas, {middle.x - Side / 2, middle.y - Side / 2, Side, Side}, Colour{});
        }
    }
}
