/*
 * Provides the logged-in role that the officer tests share, first in the lobby and, after
 * EnterBattle, in a battle. Both places answer with the officers from Owned, so the two views
 * agree. Tests may replace an answer afterwards, but only after the constructor or EnterBattle has
 * set its own.
 */
#pragma once

#include "client/core/Session.h"
#include "client/session/player/PlayerManager.h"
#include "client/ui/panels/SkeinManager.h"
#include "protocol/messages/lobby/officer.h"
#include "protocol/messages/ls/role_officer.h"
#include "tests/fixtures/Content.h"
#include "tests/fixtures/LoggedIn.h"

#include <gmock/gmock.h>

// A role with some officers of content/: two of quality B, one of quality A. A fourth can be unlocked.
class OfficersTest : public LoggedIn {
protected:
    enum Officer : int32_t { Vera = 101, Tomas = 102, Piet = 106, Karl = 110, Felix = 112 };

    OfficersTest()
    {
        SkeinManager::LoadPackage(SkeinManager::Icons);
        Session::Lobby = Object::Make("Lobby")->Add<Place>();
        // Felix has the 30 files he needs and Karl too few with 5.
        server.Answer<LobbyOfficerReq>(
            LobbyOfficerRep::Data{.officerList = Owned(), .fragmentMap = {{Felix, 30}, {Karl, 5}}});
    }
    // Both are static and would otherwise reach into the next test.
    ~OfficersTest() override { Session::Lobby = Session::Battle = nullptr; }

    static std::vector<Shared<OfficerInfo>> Owned(std::set<int32_t> fighting = {})
    {
        std::vector<Shared<OfficerInfo>> owned;
        // Deliberately not sorted by id, level or name. An id in fighting that isn't listed here
        // has no effect.
        for (const auto& [id, level] : {std::pair{Piet, 3}, {Tomas, 10}, {Vera, 4}})
            owned.push_back(Share(OfficerInfo{.id = id, .level = level, .exp = 50, .use = fighting.contains(id)}));
        return owned;
    }

    // From now on the role is in a battle, where these officers fight.
    void EnterBattle(std::set<int32_t> fighting = {}, int32_t morePlaces = 0, int32_t gangOfficer = 0)
    {
        Session::Lobby = nullptr;
        Session::Battle = Object::Make("Battle")->Add<Place>();
        // Made once at most, as a second call finds the instance.
        if (!PlayerManager::Instance()) Object::Make("PlayerManager")->Add<PlayerManager>();
        PlayerManager::MainPlayer()._id = Me;
        // The alliance that requests for its cities must name.
        PlayerManager::MainPlayer()._ganId = 5;
        server.Answer<LogicSycOfficerReq>(LogicSycOfficerRep::Data());
        server.Answer<LogicOfficerReq>(LogicOfficerRep::Data{.officerList = Owned(fighting),
                                                             .officerLock = {Share(CostClearBean{.num = 10})},
                                                             .officerLockSize = morePlaces,
                                                             .gangOfficerId = gangOfficer});
    }

private:
    class Place : public Component {};
};
