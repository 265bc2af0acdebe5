#pragma once

#include "client/core/Manager.h"
#include "engine/object/Signal.h"
#include "protocol/messages/common/lobby.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/giftPackage.h"
#include "protocol/messages/lobby/pay.h"
#include "protocol/messages/ls/giftPackage.h"
#include "protocol/messages/ls/role.h"

#include <vector>

// Gift packs that a server offers to the role for a time, once the role has met a condition. The lobby has its own, and
// so has the battle that the player is in. An offer is a row of the condition gifts, and is named by its id.
class ConditionGiftManager : public Component {
public:
    static Ref<ConditionGiftManager> Instance();

    using Offers = std::vector<Shared<ConditionGiftInfo>>;

    // Those that can be bought here, the one that ends first before the others.
    Offers GetConditionGiftList() const;
    // None without any.
    Shared<ConditionGiftInfo> GetConditionGiftShortest() const;
    // Those whose window opens by itself.
    Offers GetNoticeConditionGift() const;
    bool IsShowConditionGift() const { return !GetConditionGiftList().empty(); }
    bool IsHaveGift(int32_t giftId) const;
    // The player has not looked at it yet; at any of them.
    bool IsNewConditionGift(int32_t giftId) const;
    bool IsHaveNewGift() const;
    // In the servers' milliseconds.
    static int64_t GetEndTime(const ConditionGiftInfo& offer);

    Signal<> _conditionGiftListChange;
    Signal<> _conditionGiftReadChange;
    Signal<int32_t> _conditionGiftBuySuccess;

    void OnConditionGiftReq(bool isLobby);
    // The player has looked at it.
    void OnConditionGiftReadReq(int32_t conditionGiftId);
    // With what the role owns, or at the store. What it brings shows by itself.
    void OnConditionGiftBuyReq(int32_t giftId);
    // What the store sells as this offer; none for others, and while the store's prices aren't known.
    static Shared<GemItemBean> GetStoreItem(int32_t giftId);
    void RemoveConditionGiftById(int32_t giftId);

protected:
    void OnCreate() override;

private:
    static bool IsLobbyGift(int32_t giftId);
    void Take(Offers& offers, const Offers& received);
    static bool MarkRead(const Offers& offers, int32_t giftId);
    void OnRead(int32_t giftId);
    void OnBought(int32_t giftId);

    void OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply);
    void OnEnterBattleFromLobbyRep(const EnterBattleFromLobbyRep::Data&) { OnConditionGiftReq(false); }
    void OnLobbyConditionGiftRes(const LobbyConditionGiftRes::Data& reply) { Take(_lobbyGiftInfoList, reply.giftList); }
    void OnLogicConditionGiftRes(const LogicConditionGiftRes::Data& reply)
    {
        Take(_battleGiftInfoList, reply.giftList);
    }
    void OnLobbyConditionGiftReadRes(const LobbyConditionGiftReadRes::Data& reply) { OnRead(reply.id); }
    void OnLogicConditionGiftReadRes(const LogicConditionGiftReadRes::Data& reply) { OnRead(reply.id); }

    Offers _lobbyGiftInfoList;
    Offers _battleGiftInfoList;
};
