/*
 * Keeps one entry for each known bubble event and moves it between its states as the server's
 * answers come in. Lists of events and answers to the player's taps both end in Take, which shows
 * the icon, starts the cooldown or removes the entry. A tap on the icon and the end of a cooldown
 * both send the event back to the server, whose answer brings the next state. Icons hang on
 * actors, so they are tried again when an actor enters or the camera layer changes.
 */
#include "client/battle/hud/status/BubbleEventManager.h"

#include "client/battle/camera/TerrainCamera.h"
#include "client/battle/objects/ActorManager.h"
#include "client/battle/select/CommandManager.h"
#include "client/battle/select/TapTaker.h"
#include "client/battle/view/PanelHudText.h"
#include "client/battle/view/PanelSceneSingleIcon.h"
#include "client/battle/view/SceneUIScaleAndRotation.h"
#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/BattleScreen.h"
#include "client/session/player/PlayerManager.h"
#include "client/session/scenes/Game.h"
#include "client/ui/PlayerState.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/GoodType.h"

#include <algorithm>

static constexpr const char* IconPackage = "战场部队头顶信息";

Ref<BubbleEventManager> BubbleEventManager::_instance;

void BubbleEventManager::OnCreate()
{
    // Set before the test below, so Instance works in a teaching battle too; the list is simply
    // empty there, as no listener fills it.
    _instance = this;
    if (Session::IsTeachBattle) return;
    SocketWorker::AddProtListener<BubbleEventRes>(this, &BubbleEventManager::OnBubbleEventRes);
    SocketWorker::AddProtListener<BubbleEventOprateRes>(this, &BubbleEventManager::OnBubbleEventOprateRes);
    Game::OnEnterWorld.Add(this, &BubbleEventManager::RequestBubbleEvents);
    ActorManager::Instance()->OnActorMoveToEnter.Add(this, &BubbleEventManager::OnActorEnter);
    // Whatever can still be taken shows its icon again.
    TerrainCamera::Instance()->OnLayerChange.Add(this, [this](int32_t, int32_t) {
        // Entries whose icon still stands are passed over inside ShowIcon, so this adds no second
        // one.
        for (BubbleEventTimer& timer : _bubbleList)
            if (timer.bubble.state == BubbleEvent::State_Trigger) ShowIcon(timer);
    });
    SkeinManager::LoadPackage(IconPackage);
}

void BubbleEventManager::RequestBubbleEvents()
{
    for (const int32_t type : {BubbleEvent::Type_All, BubbleEvent::Type_MoveCapital})
        SocketWorker::Instance()->SendProtocol<BubbleEventReq>({.type = type});
}

void BubbleEventManager::RequestBubbleEventOprate(const BubbleEvent& event)
{
    SocketWorker::Instance()->SendProtocol<BubbleEventOprateReq>({.bubble = event});
}

const BubbleEvent* BubbleEventManager::GetBubbleEvent(int32_t type, const MapObjId& id) const
{
    // The move of the capital is found by its type alone, whatever id is asked for, so the list
    // holds at most one such entry. The others need both type and id.
    const auto found = std::ranges::find_if(_bubbleList, [&](const BubbleEventTimer& timer) {
        return timer.bubble.type == type && (type == BubbleEvent::Type_MoveCapital || timer.bubble.id == id);
    });
    return found == _bubbleList.end() ? nullptr : &found->bubble;
}

void BubbleEventManager::OnBubbleEventRes(const BubbleEventRes::Data& reply)
{
    for (const auto& event : reply.bubleEventList)
        Take(*event);
}

// Takes over the state that the server tells for one event, whether it is already listed or new.
void BubbleEventManager::Take(const BubbleEvent& event)
{
    const BubbleEvent* known = GetBubbleEvent(event.type, event.id);
    // Turns the pointer back into an iterator, which erase needs. For an unknown event the pointer
    // is null and matches no entry, so the search ends at the end and a new entry is added there.
    auto timer = std::ranges::find_if(_bubbleList, [known](const auto& each) { return &each.bubble == known; });
    if (timer == _bubbleList.end()) timer = _bubbleList.emplace(timer);
    timer->bubble = event;
    // A cooldown from the previous state would otherwise go on counting and send a request for the
    // new one.
    timer->cooldown.Stop();
    if (event.state == BubbleEvent::State_Trigger) return ShowIcon(*timer);
    // Outside the trigger state nothing can be taken, so the icon goes. This must come before the
    // erase, which would lose the reference to it.
    if (timer->panelSceneSingleIcon) timer->panelSceneSingleIcon->Owner().Destroy();
    if (event.state == BubbleEvent::State_CD) CoolDown(*timer);
    if (event.state == BubbleEvent::State_End) _bubbleList.erase(timer);
}

// The callback keeps a reference to the entry. That holds because a std::list does not move its
// elements, and because Take stops the timer before it erases one.
void BubbleEventManager::CoolDown(BubbleEventTimer& timer)
{
    timer.cooldown = Every(1, 1, [&timer] {
        // Each tick takes 1000 off: 2500 becomes 1500, 500 and then 0, and the fourth tick finds 0
        // and asks the server.
        if (timer.bubble.cd > 0) {
            timer.bubble.cd = std::max<int64_t>(timer.bubble.cd - 1000, 0);
            return;
        }
        RequestBubbleEventOprate(timer.bubble);
        // Stopped at once, so that the request goes out a single time while the answer is under
        // way.
        timer.cooldown.Stop();
    });
}

void BubbleEventManager::ShowIcon(BubbleEventTimer& timer)
{
    const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(timer.bubble.id);
    // Without an actor there is nothing to hang the icon on; OnActorEnter tries again later. The
    // move of the capital gets no icon here.
    if (!actor || timer.panelSceneSingleIcon || timer.bubble.type == BubbleEvent::Type_MoveCapital) return;
    const auto icon = UIManager::Instance()->AddSceneUI<PanelSceneSingleIcon>(&actor->Owner(), ui::Host::Space::World);
    if (!icon) return;
    icon->SetData(SkeinManager::GetLocalUrl(IconPackage, "内政按钮背景"), [&timer] {
        RequestBubbleEventOprate(timer.bubble);
        // Removed without waiting for the answer, so that a second tap cannot send the same
        // request again.
        timer.panelSceneSingleIcon->Owner().Destroy();
    });
    icon->Owner().Get<ui::Host>()->worldScale = 1;
    TapTaker::LetThrough(icon->Panel);
    // Beyond the name that a selected object shows.
    icon->Owner().Add<SceneUIScaleAndRotation>()->SetData(2, {{0, 10, 24}, {0, 20, 44}}, 1);
    timer.panelSceneSingleIcon = icon;
}

void BubbleEventManager::OnActorEnter(Actor& actor)
{
    for (BubbleEventTimer& timer : _bubbleList)
        if (timer.bubble.id == actor.Id() && timer.bubble.state == BubbleEvent::State_Trigger) ShowIcon(timer);
}

void BubbleEventManager::OnBubbleEventOprateRes(const BubbleEventOprateRes::Data& reply)
{
    // ShowGoods reads the first entry of the goods, so they must not be empty.
    if (!reply.goods.empty()) ShowGoods(reply);
    Take(reply.bubble);
    if (reply.bubble.type != BubbleEvent::Type_MoveCapital) return;
    // The player's capital is updated first, so that the commands refreshed below already see the
    // new one.
    PlayerManager::MainPlayer()._capitalId = reply.bubble.id.instance;
    CommandManager::Instance()->UpdateCommandsBar(false);
}

void BubbleEventManager::ShowGoods(const BubbleEventOprateRes::Data& reply)
{
    // Copies the id and the goods, since the dialog may run this after the reply is gone. The
    // actor is looked up only then, because it may have left the view in the meantime.
    const auto rise = [id = reply.bubble.id, goods = reply.goods] {
        if (const Ref<Actor> actor = ActorManager::Instance()->TryGetActor(id))
            PanelHudText::ShowGoods(actor->TransformPos(), goods);
    };
    // Affairs first show a dialog and let the goods rise through its callback; for other types
    // they rise right away.
    if (reply.bubble.type != BubbleEvent::Type_Affairs) return rise();
    // The dialog has room for one kind of goods and takes the first. Experience is multiplied by
    // the rate: 200 at a rate of 1.5 are shown as 300.
    const auto& [goodsId, number] = *reply.goods.begin();
    const float factor = goodsId == GT_EXP ? reply.expRate : 1;
    BattleScreen::Current()->ShowPanelDialogBox({.dialogue = Localization::Get(reply.dialogue()),
                                                 .humanIcon = reply.icon(),
                                                 .goodsId = goodsId,
                                                 .goodsNum = ToInt(factor * static_cast<float>(number))},
                                                rise);
}
