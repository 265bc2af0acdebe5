#pragma once

#include "client/battle/select/PickInfo.h"
#include "client/battle/select/RallyPoint.h"
#include "engine/object/Component.h"
#include "engine/object/Signal.h"
#include "engine/space/Ray.h"
#include "protocol/messages/client/order.h"
#include "protocol/messages/client/query.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/ls/role_officer.h"
#include "toolkit/stage/Event.h"

#include <optional>
#include <vector>

// Who makes a selection.
enum class SelectedBy {
    Tap,
    Box,    // or a double tap, which takes all of a kind
    Panel,  // a card, a list, a button: no place on the map belongs to it
    Server, // has taken objects away, or changed what can be done with them
};

// What the player has selected on the battlefield: turns taps, long presses and swipes into it, and keeps it up to
// date.
class Selector : public Component {
public:
    static Ref<Selector> Instance() { return _instance; }

    // Before the selection changes, for those who look on. Whoever wants the tap for himself is a TapTaker.
    Signal<const std::vector<PickInfo>&> OnSelecting;
    Signal<> OnSelectionChange;
    // The last change.
    SelectedBy ChangedBy() const { return _changedBy; }
    // Of one of the selected objects.
    Signal<> OnSelectionStateChange;
    // Whoever uses a swipe up skips what the selector would do with it.
    class EventBroadcast {
    public:
        void SkipEvent() { _skip = true; }
        bool Skipped() const { return _skip; }

    private:
        bool _skip = false;
    };
    // With its phases. A command that draws on the map keeps the camera still.
    Signal<ui::Event&, EventBroadcast&> OnSwipe;
    // A window has opened, or a second finger has joined: the end of the swipe doesn't arrive.
    Signal<> OnSwipeLost;
    // An own object or that of a friend.
    Signal<Actor&> OnActorDoubleTap;
    // The corners of the box that a long press draws, in pixels from the bottom left; none when it is gone.
    using Box = std::optional<std::pair<Vector2, Vector2>>;
    Signal<const Box&> OnBoxChange;

    const std::vector<PickInfo>& Selections() const { return _selections; }
    // The first of them, or none.
    const PickInfo* ActiveSelection() const { return _selections.empty() ? nullptr : &_selections.front(); }
    // The planned facility that is selected; none when it is anything else.
    Ref<FacilityTempItem> curFacilityItem() const
    {
        return ActiveSelection() ? ActiveSelection()->_plan : Ref<FacilityTempItem>();
    }
    // Of the last tap, in pixels.
    Vector2 PickScreenPos() const { return _pickScreenPos; }

    // For cards, lists and boxes, which give way to an order that waits for a tap: false then.
    [[nodiscard]] bool SetSingleSelection(const PickInfo& pick) { return SetMultiSelections({pick}); }
    bool SetMultiSelections(const std::vector<PickInfo>& picks, SelectedBy by = SelectedBy::Panel);
    // For windows, guides and signs on the map, which go on with what they select: an order that waits for a tap ends.
    void TurnTo(const PickInfo& pick);
    // Selects the ground in the middle of the screen, unless an order waits.
    void ClearSelection();
    // The player's troops on the screen that are not busy.
    void SelectAllVisibleTroops();
    // Troops between two corners of the screen, the lower left one first.
    void BoxPickTroops(Vector2 bottomLeft, Vector2 topRight, bool playerOnly = false);
    // How many of the selected objects are of the player's camp, and the place of the first; -1 when there is none.
    int32_t GetRealSelectionNum(int32_t& firstIndex) const;

    // A window is open, or picking is switched off.
    bool PickBlocked() const;
    void EnablePick(bool enable) { _enablePick = enable; }
    bool IsForbiddenLongTap = false;

    // Of the selected building: where its new units gather. One that is not valid is only shown.
    void SetRallyPointPosition(const Vector2D& position);
    void RefreshRallyPoint(const Vector2D& position, bool valid);

    // The cities in which the player's alliance has officers.
    const Map<int32_t, uint8_t>& GangOfficerCitys() const { return _gangOfficerCitys; }

    // Pixels from the bottom left.
    void HandleSimpleTap(Vector2 position);
    void HandleDoubleTap(Vector2 position);

    void Update() override;

protected:
    void OnCreate() override;
    void Start() override;
    void OnDestroy() override;

private:
    // Taps.
    bool PickModel(Vector2 position);
    bool PickFacility(const Ray& ray, Vector2 position);
    PickInfo PickGround(Vector2 position) const;
    void RememberTapped(const std::vector<PickInfo>& hits);
    void Sort(std::vector<PickInfo>& picks) const;
    std::vector<PickInfo> GetAllTheSameGroupPickInfos(const PickInfo& pick) const;
    Routine WaitAndSetMultiSelections(std::vector<PickInfo> group);

    // Long presses and swipes.
    void HandleLongTap(ui::Event& gesture);
    void HandleSwipe(ui::Event& gesture);
    void MoveBox(const ui::Event& gesture);
    void CloseBox(bool picks);
    // Their ends don't arrive any more.
    void EndGestures();

    void Replace(const std::vector<PickInfo>& picks, SelectedBy by);
    void Announce(SelectedBy by);
    void Mark(bool selected) const;

    void UpdateStates();
    void Take(PickInfo& pick, int32_t state);
    void OnGone(const std::vector<MapObjId>& gone);
    template <class Gone>
    void Drop(Gone isGone);
    void OnMapObjectsStateRes(const MapObjectsStateRes::Data& reply);
    void OnSysGangOfficeRep(const SysGangOfficeRep::Data& reply);
    void OnBuildingBaseRallyPointRep(const BuildingBaseRallyPointRep::Data& reply);
    void OnLayerChange(int32_t from, int32_t to);

    static Ref<Selector> _instance;

    std::vector<PickInfo> _selections;
    SelectedBy _changedBy = SelectedBy::Server;
    Vector2 _pickScreenPos{0};
    // Nobody else has taken the last tap.
    bool _tapHasSelected = false;
    // What the taps on one place have selected, the latest last.
    std::vector<MapObjId> _tapped;
    Map<int32_t, uint8_t> _gangOfficerCitys;
    Box _box;
    bool _enablePick = true, _swiping = false, _stateDirty = false;

    // Seconds until the next question for the state of objects that are out of view, and from then to the one after.
    float _syncCD = 0;
    int32_t STATE_SYNC_CD = 10;

    RallyPoint _rallyPoint;
    // The last one that the player gave, which the building's next pick carries again.
    MapObjId _lastSelectedId;
    Vector2D _lastRallyPoint;
};
