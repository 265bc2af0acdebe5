#pragma once

#include "engine/maths/Colour.h"
#include "engine/maths/Rect.h"
#include "engine/object/Object.h"
#include "toolkit/stage/Event.h"

#include <any>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Canvas;
struct InputEvent;
}

namespace ui {

using engine::Colour;
using engine::Rect;

class Container;
class Controller;
class Group;
struct Design;
struct Gears;

// How a node takes its place in a row, a column, a stack or a grid, or within its parent.
struct Placing {
    enum class Anchor : uint8_t { None, Start, Centre, End, Stretch };

    // A size below zero follows from the content.
    Vector2 size{-1, -1};
    Vector2 least{0, 0};
    // Its share of the room that is left in a row or column.
    float grow = 0;
    // It keeps its width where a row is too narrow; the others give way.
    bool firm = false;
    // The side that it keeps to where its row, column or stack leaves it a choice, and its distance from there.
    Anchor across = Anchor::None, down = Anchor::None;
    Vector2 offset{};
};

struct Filter {
    // Everything is multiplied with it.
    Colour tint;
    // Above zero for what lies out of focus behind a window.
    float blur = 0;
};

// Whatever shows on the screen. Each node has an object of its own, which is active as long as the node is shown;
// scripts of list items, loaded components and tab pages sit there. Places are relative to the parent, from its top
// left.
class Node : public engine::Component {
public:
    Node();
    ~Node() override;
    // A new node that is not on the stage yet.
    template <class T>
    static Ref<T> Make(std::string name = {}, Ref<engine::Object> above = {});
    // Gone from its parent at once, and destroyed.
    void Destroy();

    const std::string& GetId() const { return id; }
    const std::string& GetName() const { return Owner().Name(); }
    void SetName(std::string name) { Owner().SetName(std::move(name)); }
    // Of the design from which it was made, and its package.
    const std::string& GetResourceName() const { return resource; }
    const std::string& GetPackageName() const { return package; }

    Ref<Container> GetParent() const;
    // Among the children of its parent, or -1.
    int GetIndex() const;
    void SetIndex(int index);
    void RemoveFromParent();
    // The group that it belongs to within its parent.
    Ref<Group> GetGroup() const;
    void SetGroup(Ref<Group> group);
    // Takes its place in the same way as another node: as a new tab page does after the first.
    void CopyPlacing(const Node& from);

    Vector2 GetPlace() const;
    void SetPlace(Vector2 place);
    // How far it is moved from where the layout puts it.
    void SetShift(Vector2 value) { shift = value; }
    float GetX() const { return GetPlace().x; }
    float GetY() const { return GetPlace().y; }
    void SetX(float x) { SetPlace({x, GetY()}); }
    void SetY(float y) { SetPlace({GetX(), y}); }
    Vector2 GetSize() const;
    void SetSize(Vector2 size);
    float GetWidth() const { return GetSize().x; }
    float GetHeight() const { return GetSize().y; }
    void SetWidth(float width);
    void SetHeight(float height);
    const Placing& GetPlacing() const { return placing; }
    void SetPlacing(const Placing& value);

    Vector2 GetScale() const { return scale; }
    void SetScale(Vector2 value);
    // Degrees, clockwise.
    float GetRotation() const { return rotation; }
    void SetRotation(float degrees);
    // Degrees about the vertical axis, as a card is turned over.
    float GetTurn() const { return turn; }
    void SetTurn(float degrees);
    // What it scales and rotates about, from 0 to 1.
    Vector2 GetPivot() const { return pivot; }
    void SetPivot(Vector2 value);

    float GetAlpha() const { return alpha; }
    void SetAlpha(float value);
    // Its own flag. What also counts are the pages of controllers, its group and its parents.
    bool IsVisible() const { return visible; }
    void SetVisible(bool value);
    // A controller's page hides it.
    bool IsHiddenByPage() const { return hiddenByPage; }
    // Whether the player could see it now.
    bool IsShown() const;
    bool IsTouchable() const { return touchable; }
    void SetTouchable(bool value) { touchable = value; }
    // A node that is not enabled is grey and can't be touched.
    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool value);
    bool IsGrey() const { return grey; }
    void SetGrey(bool value);
    const Filter& GetFilter() const { return filter; }
    void SetFilter(const Filter& value) { filter = value; }
    const std::string& GetTooltip() const { return tooltip; }
    // It can have marks: what players wrote has to be escaped before.
    void SetTooltip(std::string text) { tooltip = std::move(text); }

    // Shown only on one page of a controller, or again on every page.
    void ShowOn(Ref<Controller> controller, int page);
    void ShowOnAllPages();

    // Text and icon of the kinds that have them. For the others it is as if a name were not in the design.
    virtual std::string GetText() const { return {}; }
    virtual void SetText(const std::string& text);
    virtual std::string GetIcon() const { return {}; }
    virtual void SetIcon(const std::string& address);

    // From its own space to that of its parent, to the stage and back; and the rectangle that it covers there.
    Vector2 ToParent(Vector2 local) const;
    Vector2 FromParent(Vector2 place) const;
    Vector2 ToStage(Vector2 local) const;
    Vector2 FromStage(Vector2 place) const;
    Rect OnStage() const;

    // Runs like a tap of the player.
    void Click();

    Signal onClick, onDoubleClick, onLongPress, onSwipe, onPinch;
    Signal onTouchBegin, onTouchMove, onTouchEnd;
    // How long a finger rests before it is a long press.
    float longPressSeconds = 0.5f;
    // It comes and goes over the buttons of its own window: no second tap passes from one to the other.
    bool apart = false;

    // For whoever uses the node to keep something with it.
    std::any data;

    // An attribute of a design. False when the kind has no such attribute; throws when the value is none for it.
    virtual bool Set(std::string_view attribute, const std::string& value);

    // For drawing and touch. Both in the node's own space.
    virtual void Draw(engine::Canvas&) {}
    virtual Node* Hit(Vector2 point);
    // Whoever touches it may mean what lies behind.
    virtual bool ShowsNothing() const { return false; }

protected:
    // The size that the content asks for when the width is limited.
    virtual Vector2 Measure(float width);
    // The place and size are known now.
    virtual void Arranged() {}
    // The content changed in a way that may change its size.
    void Resize();
    // Touches go to it, and not to what lies behind.
    virtual bool TakesTouches() const;
    // Of a controller that it is bound to.
    virtual void PageChanged(const Controller&) {}
    // Before its own click handlers run.
    virtual void Clicked(Event&) {}
    virtual void TouchBegan(Event&) {}
    virtual void TouchMoved(Event&) {}
    virtual void TouchEnded(Event&) {}
    virtual bool TakesTyping() const { return false; }
    // It gets what is typed from now on, or no more.
    virtual void Focused(bool) {}
    virtual void Typed(const engine::InputEvent&) {}
    void OnDestroy() override;

private:
    friend class Container;
    friend class Builder;
    friend class Group;
    friend class Layout;
    friend class List;
    friend class Stage;
    friend class Touch;
    friend struct Gears;

    Node* Above() const;
    void Forget();
    // Shown, touchable and enabled, with the groups above it.
    bool CanBeTouched() const;
    void DrawInParent(engine::Canvas& canvas);
    void Transform(engine::Canvas& canvas) const;
    // Whether it is shown has changed: its object, its members and what stands beside it follow.
    void UpdateShown();
    virtual void UpdateActive();

    std::string id, resource, package, tooltip;
    Container* parent = nullptr;
    Group* group = nullptr;
    std::unique_ptr<Gears> gears;

    Placing placing;
    // Relative to its group, or else to its parent.
    Vector2 place{}, size{};
    Vector2 shift{};
    // What Measure gave for the last two widths.
    struct {
        float width = -1;
        Vector2 size{};
    } measured[2];
    // It or something in it must be laid out anew. Then so must everything above.
    bool stale = true;

    Vector2 scale{1, 1}, pivot{0.5f, 0.5f};
    float rotation = 0, turn = 0, alpha = 1;
    Filter filter;
    bool visible = true, touchable = true, enabled = true, grey = false;
    bool hiddenByPage = false;
    // The item's design, for the pool of its list.
    const std::string* pooledAs = nullptr;
    // It is the root of a host.
    bool hosted = false;
    // Its object follows what is shown only after the call that made the node has returned.
    bool settled = false;
};

template <class T>
Ref<T> Node::Make(std::string name, Ref<engine::Object> above)
{
    return engine::Object::Make(std::move(name), above, false)->template Add<T>();
}

}
