#pragma once

#include "protocol/messages/common/kinds.h"
#include "protocol/messages/common/lobby.h"
#include "standin/world/Now.h"
#include "standin/world/TextAbout.h"

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

namespace standin {

// What has been told to a role while it was away: role.Kept<Inbox>(). A question has the id of who asks.
struct Inbox {
    enum Kind {
        CenterBuildingDestroyed = 3,
        DeclaredWar,
        GangGift = 9,
        CanEnterBattle,
        BeChallenged,
        JoinChallengedBattle,
        FriendRequest = 15,
        GangRequest,
        AgreeFriend = 23,
        BuildUnderAttack = 27,
        ArmyUnderAttack = 29,
        PlayerOwnNoneCity = 45,
        AllianceOffered = 52, // by another alliance
        NeutralityOffered,
        RelationRequest = 60,
        OfferAccepted = 62,
        OfferRefused,
        FriendshipEnded,
        Application, // to the role's alliance
        ApplicationRefused,
        GangEnemyLog = 72,
        CityBuildIsComplete = 83 // leads nowhere, as its battle is over
    };

    using List = std::vector<qvio::Shared<qv::LobbyPushInfo>>;
    List messages;
    List news; // those that the role's client has not asked for yet
    // The next list goes to the page of the alliance's enemies, which shows nothing else.
    bool isForEnemies = false;
    struct LaterCall {
        int32_t battlefield = 0;
        int64_t due = 0; // milliseconds since 1970 (UTC)
    } laterCall;

    // As clients list them. What pops up does so from the end.
    static List NewestFirst(List list)
    {
        std::ranges::reverse(list); // of the same moment, too
        std::ranges::stable_sort(list, std::greater(), &qv::LobbyPushInfo::time);
        return list;
    }

    // Of somebody who has played before.
    void RememberPast()
    {
        messages = {Tell(1, GangGift, "##TOLD_SUPPLIES", 2), Tell(2, CityBuildIsComplete, "##TOLD_BARRACKS", 5),
                    TellOfEnemies(3, TextAbout("Iron Legion", "##TOLD_CITIES"), 9)};
    }
    // Who goes where he is called to, or refuses, has answered.
    void TakeCall(int64_t battle)
    {
        std::erase_if(messages, [&](const auto& each) { return IsCall(*each, battle); });
    }
    // To a war that his alliance has accepted.
    bool HasCall(int64_t battle) const
    {
        return std::ranges::any_of(messages, [&](const auto& each) { return IsCall(*each, battle); });
    }
    static bool IsCall(const qv::LobbyPushInfo& message, int64_t battle)
    {
        return message.type == JoinChallengedBattle && message._paramObj == ParamsOf(battle);
    }
    // He is called to a battlefield until he comes, or doesn't wait there any more.
    void CallTo(int32_t battlefield, const std::string& name)
    {
        Put(Tell(battlefield, CanEnterBattle, TextAbout(name, "##TOLD_CALL")));
    }
    void TakeCallTo(int32_t battlefield)
    {
        if (laterCall.battlefield == battlefield) laterCall = {};
        std::erase_if(messages,
                      [&](const auto& each) { return each->type == CanEnterBattle && each->id == battlefield; });
    }
    // The wars of his alliance are over for whoever leaves it.
    void ForgetWars()
    {
        for (auto* list : {&messages, &news})
            std::erase_if(*list, [](const auto& each) {
                return each->type == BeChallenged || each->type == JoinChallengedBattle;
            });
    }
    // Nothing that happened in a battle matters once it is over for the role. Only the enemies' deeds are remembered.
    void Forget(int64_t battle)
    {
        for (auto* list : {&messages, &news})
            std::erase_if(*list, [&](const auto& each) { return each->type != GangEnemyLog && IsOf(*each, battle); });
    }
    // Whoever has left it offers nothing there any more.
    void ForgetOffer(int64_t from, int64_t battle)
    {
        for (auto* list : {&messages, &news})
            std::erase_if(*list, [&](const auto& each) {
                return each->type == RelationRequest && each->id == from && IsOf(*each, battle);
            });
    }
    // Whoever asks again has one question there.
    void Put(const qvio::Shared<qv::LobbyPushInfo>& message)
    {
        for (auto* list : {&messages, &news}) {
            std::erase_if(*list, [&](const auto& old) { return old->id == message->id && old->type == message->type; });
            list->push_back(message);
        }
    }

    // Whatever else a message names stands before its battle.
    static std::string ParamsOf(int64_t battle) { return R"({"battleInstanceId":)" + std::to_string(battle) + "}"; }
    static bool IsOf(const qv::LobbyPushInfo& message, int64_t battle)
    {
        return message._paramObj.ends_with(ParamsOf(battle).substr(1));
    }
    static qvio::Shared<qv::LobbyPushInfo> Tell(int64_t id, Kind kind, const std::string& text, int hoursAgo = 0)
    {
        return qvio::Share(qv::LobbyPushInfo{
            .id = id, .type = kind, .time = Now() - hoursAgo * 3600000, .isNew = !hoursAgo, ._content = text});
    }
    // To whoever has offered peace or friendship.
    static qvio::Shared<qv::LobbyPushInfo> TellAnswer(int64_t from, const std::string& name, int32_t relation,
                                                      bool agrees)
    {
        const bool isFriendship = relation == qv::RelationType::Alliance;
        auto answer = Tell(
            from, agrees ? OfferAccepted : OfferRefused,
            TextAbout(name,
                      isFriendship ? "##WarNews_ChangeDiplomacy_Msg_13_2_Res" : "##WarNews_ChangeDiplomacy_Msg_1_3_Res",
                      agrees ? "##WarNews_MsgBox_Yes" : "##WarNews_MsgBox_No"));
        answer->_paramObj = R"({"personalRelationType":)" + std::to_string(relation) + "}";
        return answer;
    }
    // What they did in a battle between alliances.
    static qvio::Shared<qv::LobbyPushInfo> TellOfEnemies(int64_t id, const std::string& text, int hoursAgo)
    {
        auto news = Tell(id, GangEnemyLog, text, hoursAgo);
        news->battleId = 4;
        news->_paramObj = ParamsOf(1000004);
        return news;
    }
};

}
