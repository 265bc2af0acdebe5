/*
 * Lets the chief choose the area that the finished bomb is to strike, and shows others how things
 * stand. The reply sets _mayChoose and the first selection; clicks on the map then go through
 * Select, which keeps the area and the state of the strike button in step. An attack passes from
 * the click through a confirmation to Strike, and the window closes once the servers have
 * answered.
 */
#include "client/battle/nuclear/PanelNuclearCityAttack.h"

#include "client/battle/nuclear/NuclearResources.h"
#include "client/battle/situation/PanelSelectMapArea.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/boxes/OkOrNo.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/battlefield.h"
#include "toolkit/design/Format.h"

PANEL(PanelNuclearCityAttack, nodes(GNuclearSlider, GArrowSlider, GDescLabel, GMapLoaer),
      clicks(OnAttackClick, OnOpenDescClick, OnCloseClick), controllers(StrikeBTN_State));

void PanelNuclearCityAttack::Start()
{
    AskToShow<LogicNuclearOpenChooseReq, LogicNuclearOpenChooseRes>(
        this, {}, &PanelNuclearCityAttack::OnLogicNuclearOpenChooseRes);
    SetStart();
}

void PanelNuclearCityAttack::OnLogicNuclearOpenChooseRes(const LogicNuclearOpenChooseRes::Data& reply)
{
    const int64_t total = NuclearResources::Total(), collected = NuclearResources::Collected(reply.resourceProcessList);
    NuclearResources::Show(collected, GNuclearSlider, GArrowSlider);
    const bool isComplete = collected >= total, isChosen = reply.areaIndex >= 1;
    const bool isChief = PlayerManager::MainPlayer()._id == reply.chiefId;
    // Three conditions together: enough collected, the player is the chief, and no area has been
    // chosen so far. An areaIndex below 1 means none.
    _mayChoose = isComplete && isChief && !isChosen;
    // The first test that holds decides the text, so an unfinished bomb is named before anything
    // else, and a choice already made before the question of who is chief.
    GDescLabel->SetText(Localization::Get(!isComplete ? "BATTLE_NUCLEARCITY_ATTACK_DESC1"
                                          : isChosen  ? "BATTLE_NUCLEARCITY_ATTACK_DESC4"
                                          : isChief   ? "BATTLE_NUCLEARCITY_ATTACK_DESC2"
                                                      : "BATTLE_NUCLEARCITY_ATTACK_DESC3"));
    // Comes after _mayChoose is set, since Select reads it for the button, and before the map is
    // shown, which starts from _area.
    Select(reply.areaIndex);
    if (const Battlefield* battlefield = CurrentBattle::Row())
        PanelSelectMapArea::Show(*GMapLoaer, *battlefield, _area, [this](int32_t area) { Select(area); });
}

void PanelNuclearCityAttack::Select(int32_t area)
{
    _area = area;
    // The button needs both the right to choose and an area: the chief with area 0 has it off, and
    // picking area 3 turns it on.
    SetPage("StrikeBTN_State", _mayChoose && area >= 1);
}

void PanelNuclearCityAttack::OnAttackClick(ui::Event&)
{
    const auto text = ui::Format(Localization::Get("BATTLE_NUCLEARCITY_ATTACK_CONFIRM"), {_area});
    // The area is copied when the question is asked, so the one struck is the one named in the
    // text, even if the selection changes meanwhile.
    Confirm(
        this, "BATTLE_NUCLEARCITY_ATTACK_CONFIRM_TITLE", text, [this, area = _area] { Strike(area); }, OkOrNo);
}

void PanelNuclearCityAttack::Strike(int32_t area)
{
    Ask<LogicNuclearChooseAreaReq, LogicNuclearChooseAreaRes>(
        this, {.areaId = area}, [this](const LogicNuclearChooseAreaRes::Data& reply) {
            // The message names the area from the reply and not the one that was asked for.
            UIManager::Instance()->ShowErrorMessage(
                ui::Format(Localization::Get("BATTLE_NUCLEARCITY_ATTACK_PROMPT"), {reply.areaId}));
            Close();
        });
}

void PanelNuclearCityAttack::OnOpenDescClick(ui::Event&)
{
    UIManager::Instance()->ShowTextDialog(Localization::Get("BATTLE_NUCLEARCITY_ATTACK_EXPLAIN"));
}
