#pragma once

#include "client/ui/panels/SkeinPanel.h"

#include <functional>

namespace qv {
struct PointMark;
}

struct PanelDialogBoxData {
    std::string dialogue;  // rich text
    std::string humanIcon; // who says it
    int32_t goodsId = 0;   // what the player gets
    int32_t goodsNum = 0;
};

// The screen of a battle as the windows before it know it. PanelCharacterHead derives from this.
class BattleScreen : public SkeinPanel {
public:
    // None outside a battle.
    static Ref<BattleScreen> Current() { return current; }

    // What has opened beside the plain screen. The map closes it.
    enum class State { Plain, MarkPoints, Policy, Troops, Friends, Functions, Chat, NewMarking, Marking };
    virtual void SetState(State state) = 0;
    virtual void ShowGangMarking(const PointMark& mark) = 0;

    // In place of the commands: how to go on with a new facility.
    virtual void ShowBuildFacility(int32_t weaponId, std::function<void()> cancelAction,
                                   std::function<void()> commitAction) = 0;
    virtual void HideBuildFacility() = 0;

    // Somebody on the battlefield talks to the player.
    virtual void ShowPanelDialogBox(PanelDialogBoxData data, std::function<void()> closed) = 0;

    // The kind of tech tree that the player has chosen for this battlefield; below 1: none.
    int32_t SelectedTechType = 0;
    // Whoever comes for the first time is asked with which one he fights, and then reads how it is played here.
    virtual void OfferTechTree() = 0;

protected:
    static inline Ref<BattleScreen> current;
};
