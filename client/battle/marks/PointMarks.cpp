/*
 * Keeps the list of marked places in step with the server and draws the alliance's marks on the
 * map. A full list replaces everything and redraws the map, while the replies to adding, revising
 * and deleting change single entries and leave the map alone. Personal and alliance marks share
 * one list and are told apart by isGangMark. Whoever shows the list hears of changes through
 * OnChange, which is raised after the data has been changed.
 */
#include "client/battle/marks/PointMarks.h"

#include "client/battle/marks/PanelGangMarking.h"
#include "client/core/network/SocketWorker.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/session/battlefield/MapSwitch.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/player/PlayerShortcuts.h"
#include "client/session/scenes/Game.h"
#include "client/ui/waiting/Ask.h"

#include <algorithm>
#include <ranges>

Ref<PointMarks> PointMarks::_instance;

void PointMarks::OnCreate()
{
    _instance = this;
    SocketWorker::AddProtListener<PointMarkRes>(this, &PointMarks::OnSynPointsRes);
    SocketWorker::AddProtListener<PointMarkAddRes>(this, &PointMarks::OnAddPointRes);
    SocketWorker::AddProtListener<PointMarkReviseRes>(this, &PointMarks::OnRevisePointRes);
    SocketWorker::AddProtListener<PointMarkDeleteRes>(this, &PointMarks::OnDeletePointRes);
    // Turning the switch draws the marks anew, as the root takes its state from the switch when it
    // is made.
    MapSwitches::GangMarking.OnChange.Add(this, &PointMarks::ShowOnMap);
    // Each entry into the world asks for the full list again. No handler is passed, since the
    // listener for PointMarkRes above takes the answer.
    Game::OnEnterWorld.Add(this, [this] { AskQuietly<PointMarkReq, PointMarkRes>(this); });
}

std::vector<Shared<PointMark>> PointMarks::Get(bool isGangMark) const
{
    std::vector<Shared<PointMark>> marks;
    // New marks are put at the front of the stored list, so walking it backwards gives the latest
    // added one last: stored as c, b, a, it comes out as a, b, c. The pointers are shared with the
    // stored list, so a change made through them reaches it.
    for (const auto& mark : PointMarkResData.marks | std::views::reverse)
        if (mark->isGangMark == isGangMark) marks.push_back(mark);
    return marks;
}

bool PointMarks::MayEdit() const
{
    // The job comes with the full list only, so a change of rank shows here after the next one.
    return GameUtils::CanChangeGangMarking(PointMarkResData.job);
}

int32_t PointMarks::CountOwnGangMarks() const
{
    // A mark just added counts at once, because OnAddPointRes fills in the player's own id.
    return static_cast<int32_t>(std::ranges::count_if(
        Get(true), [](const auto& mark) { return mark->roleId == PlayerManager::MainPlayer()._id; }));
}

// --- What the server tells

void PointMarks::OnSynPointsRes(const PointMarkRes::Data& reply)
{
    PointMarkResData = reply;
    ShowOnMap();
    OnChange.Raise();
}

// The alliance's marks come with the whole list, before or after the reply. Until then the map shows them as they were.

void PointMarks::OnAddPointRes(const PointMarkAddRes::Data& reply)
{
    if (reply.retCode != 0) return;
    BattleScreen::Current()->SetState(BattleScreen::State::Plain);
    // The full list may have brought this mark already; without the removal it would be there
    // twice.
    Remove(reply.isGangMark, reply.id);
    const PlayerInfo& player = PlayerManager::MainPlayer();
    PointMarkResData.marks.insert(PointMarkResData.marks.begin(), Share(PointMark{.id = reply.id,
                                                                                  ._name = reply._name,
                                                                                  .label = reply.label,
                                                                                  .pos = reply.pos,
                                                                                  ._description = reply._description,
                                                                                  .isGangMark = reply.isGangMark,
                                                                                  ._roleName = player._name,
                                                                                  .roleId = player._id}));
    OnChange.Raise();
}

void PointMarks::OnRevisePointRes(const PointMarkReviseRes::Data& reply)
{
    if (reply.retCode != 0) return;
    // Get returns a new vector, but of shared pointers, so this edits the stored marks. The place
    // stays as it was; a revision changes only name, label and description.
    for (const auto& mark : Get(reply.isGangMark))
        if (mark->id == reply.id) {
            mark->_name = reply._name;
            mark->label = reply.label;
            mark->_description = reply._description;
        }
    OnChange.Raise();
}

void PointMarks::OnDeletePointRes(const PointMarkDeleteRes::Data& reply)
{
    if (reply.retCode != 0) return;
    BattleScreen::Current()->SetState(BattleScreen::State::Plain);
    Remove(reply.isGangMark, reply.id);
    OnChange.Raise();
}

void PointMarks::Remove(bool isGangMark, int32_t id)
{
    // Kind and id must both match, so a mark of the other kind with the same id stays.
    std::erase_if(PointMarkResData.marks,
                  [=](const auto& mark) { return mark->isGangMark == isGangMark && mark->id == id; });
}

// --- On the map

void PointMarks::ShowOnMap()
{
    // The old markers were made under this root and go with it; otherwise each redraw would add a
    // second set.
    if (_gangMarkingRoot) _gangMarkingRoot->Destroy();
    _gangMarkingRoot = Object::Make("GangMarkingRoot", {}, ShowGangMarking());
    // The markers are made even when the switch is off; only the root is told of it.
    for (const auto& mark : Get(true))
        PanelGangMarking::Create(*mark, _gangMarkingRoot, true);
}

bool PointMarks::ShowGangMarking()
{
    return MapSwitches::GangMarking.IsOn();
}
