#pragma once

#include "client/battle/select/PickInfo.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/space/Ray.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/ls/role_officer.h"
#include "toolkit/Event.h"

#include <functional>
#include <vector>

class FacilityTempItem;
class RallyPoint;

// What the player has selected on the battlefield: turns taps, long presses and swipes into it, and keeps it up to date.
class Selector : public Component {
public:
    static Ref<Selector> Instance() { return _instance; }

    // Whoever uses a gesture up skips what the selector would do with it.
    class EventBroadcast {
    public:
        void SkipEvent() { _skip = true; }
        bool Skipped() const { return _skip; }

    private:
        bool _skip = false;
    };
    // Before the selection changes: a command that waits for its target takes it here.
    Event<const std::vector<PickInfo>&, EventBroadcast&> OnSelecting;
    Event<> OnSelectionChange;
    // Of one of the selected objects.
    Event<> OnSelectionStateChange;
    Event<Actor&> OnActorDoubleTap;
    Event<ui::Event&, EventBroadcast&> OnSwipeStart, OnSwipe, OnSwipeEnd;

    const std::vector<PickInfo>& Selections() const { return _selections; }
    // The first of them, or none.
    const PickInfo* ActiveSelection() const { return _selections.empty() ? nullptr : &_selections.front(); }
    // Of the last tap, in pixels.
    Vector2 PickScreenPos() const { return _pickScreenPos; }

    void SetSingleSelection(const PickInfo& pick);
    void SetMultiSelections(std::vector<PickInfo> picks);
    // Selects the ground in the middle of the screen.
    void ClearSelection();
    // The player's troops on the screen that are not busy.
    void SelectAllVisibleTroops();
    // Troops between two corners of the screen, the lower left one first.
    void BoxPickTroops(Vector2 bottomLeft, Vector2 topRight, bool playerOnly = false);

    bool PickBlocked() const;
    void EnablePick(bool enable) { _enablePick = enable; }
    bool IsForbiddenLongTap = false;
    // Which of several objects under the finger a tap means: the first one. None: the own and the smallest, and another
    // one than that which is selected.
    using Order = std::function<void(std::vector<PickInfo>&)>;
    void SetSelectSortor(Order order) { Sortor = std::move(order); }

    // Of the selected building: where its new units gather. One that is not valid is only shown.
    void SetRallyPointPosition(const MapObjId& id, const Vector2D& position);
    void RefreshRallyPoint(const Vector2D& position, bool valid);

    // The cities in which the player's alliance has officers.
    const Map<int32_t, bool>& GangOfficerCitys() const { return _gangOfficerCitys; }

    void HandleSimpleTap(Vector2 position);
    void HandleDoubleTap(Vector2 position);

    void Update() override;

protected:
    void OnCreate() override;
    void Start() override;

private:
    static Ref<Selector> _instance;

    std::vector<PickInfo> _selections;
    Vector2 _pickScreenPos{0};
    Order Sortor;
    Map<int32_t, bool> _gangOfficerCitys;
    bool _enablePick = true;
};
