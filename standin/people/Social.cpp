/*
 * Handles friends, blocks, presence, notifications, mail, gift codes and settings. Requests change
 * what is kept with the roles, and the other side learns of it through Tell, its inbox or a
 * letter. Logins and polls keep presence up to date, and polls also carry the counts of news.
 * Letters come into being in Put, whoever writes them. Welcome has to run before a role's first
 * other letter, as it goes by whether there has been one.
 */
#include "protocol/messages/lobby/social.h"
#include "protocol/messages/lobby/common.h"
#include "protocol/messages/lobby/push.h"
#include "protocol/messages/lobby/role.h"
#include "protocol/messages/lobby/social_mail.h"
#include "protocol/messages/ls/role.h"
#include "standin/people/Acquaintances.h"
#include "standin/people/AllianceRecords.h"
#include "standin/people/Letters.h"
#include "standin/people/Presence.h"
#include "standin/people/Ranked.h"
#include "standin/text/FindName.h"
#include "standin/world/BattleSettings.h"
#include "standin/world/Feature.h"
#include "standin/world/Inbox.h"
#include "standin/world/Looks.h"
#include "standin/world/Refusals.h"
#include "standin/world/Reminders.h"
#include "standin/world/TextAbout.h"

#include <fmt/format.h>

#include <algorithm>
#include <initializer_list>
#include <set>

// Friends, and what roles write to each other.

namespace standin {

using namespace qv;
using qvio::Share;

namespace {

// Roles without a player: whoever is alone here has somebody to try it with.
constexpr const char* Residents[] = {"Ann Morgan", "Bo"};

// The head is shared with the messages that list it, so changes to it are made in place. Its
// readState is true while the letter is unread. The goods are empty once taken.
struct Letter {
    qvio::Shared<LobbyMail> head;
    std::string content;
    Purse::Goods goods;
};
struct Letters {
    std::map<int32_t, Letter> all;
    // The highest number given so far. It never goes down, so the numbers of removed letters
    // aren't used again, and above 0 it tells Welcome that there has been a letter.
    int32_t last = 0;
};

// Goes from the surest match to the weakest: the exact name, a similar one, a former one, then the
// rankings, which may add a role to the world. Exact names need a round of their own, or a similar
// name earlier in the list would win. Null when nobody fits.
Role* FindByName(World& world, Role& asker, const std::string& name)
{
    for (const bool isExact : {true, false})
        for (auto& [id, role] : world.Roles())
            if (isExact ? role.name == name : IsNamed(role.name, name)) return &role;
    for (auto& [id, role] : world.Roles())
        if (Looks::Of(role).formerNames.contains(name)) return &role;
    return MakeRanked(world, asker, name);
}

bool IsResident(const Role& role)
{
    return std::ranges::any_of(Residents, [&](const char* name) { return role.name == name; });
}

// Who has never polled would seem to have been away since 1970, so he is shown as last here three
// hours ago. Without an alliance, its fields stay as they are by default.
qvio::Shared<LobbyFriendResume> Describe(World& world, Role& role)
{
    const Presence& presence = role.Kept<Presence>();
    LobbyFriendResume described{.roleId = role.id,
                                ._name = role.name,
                                ._head = Looks::Of(role).head,
                                .headFrame = Looks::Of(role).frame,
                                .lastLoginTime = presence.lastPoll > 0 ? presence.lastPoll : Now() - 3 * 3600 * 1000,
                                .online = presence.IsThere()};
    if (const Alliance* alliance = world.alliances.Of(role.id)) {
        described.gangId = alliance->id;
        described._gangName = alliance->name;
    }
    return Share(described);
}

// The flag tells the client what to do with the role described.
LobbyFriendRes::Data Change(World& world, int32_t flag, Role& role)
{
    LobbyFriendRes::Data change{.flag = flag};
    change.friendResume.insert(role.id, Describe(world, role));
    return change;
}

// The order of the two matters only for the last line: the asker is the one who reads that the
// other has agreed. Everything else is done for both, and a block on either side ends.
void Befriend(World& world, Role& asker, Role& asked)
{
    for (const auto& [role, other] : {std::pair(&asker, &asked), std::pair(&asked, &asker)}) {
        auto& known = role->Kept<Acquaintances>();
        std::erase(known.blocked, other->id);
        // Checked first, so that a repeated yes doesn't list a friend twice.
        if (std::ranges::find(known.friends, other->id) == known.friends.end()) known.friends.push_back(other->id);
        role->Tell<LobbyFriendRes>(Change(world, LobbyFriendRes::AddFriend, *other));
    }
    asker.Kept<Inbox>().Put(Inbox::Tell(asked.id, Inbox::AgreeFriend, TextAbout(asked.name, "##TOLD_NEW_FRIEND")));
}

// For both: who isn't told would still see a friend, whom he can't ask again.
void EndFriendship(World& world, Role& role, Role& other)
{
    // The role's own client hears nothing here; the handlers answer it. The other is told only if
    // he had the role as a friend, so someone who blocks a stranger doesn't give himself away.
    std::erase(role.Kept<Acquaintances>().friends, other.id);
    if (std::erase(other.Kept<Acquaintances>().friends, role.id) > 0)
        other.Tell<LobbyFriendRes>(Change(world, LobbyFriendRes::Remove, role));
}

// False when nobody has asked him for it, or doesn't any more.
bool EndFriendRequest(Role& asked, int64_t asker)
{
    // A request carries the asker's id as its own. The type has to match as well, since messages
    // of other kinds can bear the same id.
    return std::erase_if(asked.Kept<Inbox>().messages, [asker](const auto& each) {
               return each->id == asker && each->type == Inbox::FriendRequest;
           }) > 0;
}

// Sets number, time and hasAppendix itself, whatever the given head says. Numbers start at 1, and
// the time is in seconds, while Now gives milliseconds.
void Put(Role& to, const LobbyMail& head, const std::string& content, const Purse::Goods& goods = {})
{
    auto& letters = to.Kept<Letters>();
    const auto mail = Share(head);
    mail->id = ++letters.last;
    mail->sendTime = Now() / 1000;
    mail->hasAppendix = !goods.empty();
    letters.all[mail->id] = {mail, content, goods};
    to.Tell<LobbyMailListRes>({.mailList = {mail}});
}

// Sent once, as a role's first letter. After any other letter it would never come, so handlers
// call it before they put theirs.
void Welcome(Role& role)
{
    if (role.Kept<Letters>().last > 0) return;
    WriteFromHeadquarters(role, TextAbout(role.name, "##MAIL_WELCOME"), "##MAIL_WELCOME_TEXT",
                          {{GT_GOLD, 500}, {2001, 1}});
}

// Friends hear of each other who comes and goes.
void TellWhoIsThere(World& world)
{
    // A login counts like a poll, so the role is there before its first poll comes.
    world.OnLogin([](Role& role, LobbyLoginRep::Data&) { role.Kept<Presence>().lastPoll = Now(); });
    world.OnPoll([&world](Role& role, LobbySynPoolRep::Data&) {
        Presence& presence = role.Kept<Presence>();
        presence.lastPoll = Now();
        for (int64_t id : role.Kept<Acquaintances>().friends) {
            Role& other = world.Make(id);
            const bool isThere = other.Kept<Presence>().IsThere();
            // The first look at a friend only notes how he is, and nothing is told. Later looks
            // find that entry.
            const auto known = presence.friends.try_emplace(id, isThere).first;
            // Notes the new state while comparing, so each change is told once. A friend who stops
            // polling counts as gone after 40 seconds, and the next poll of this role tells it.
            // AddFriend goes out again with the fresh description.
            if (std::exchange(known->second, isThere) != isThere)
                role.Tell<LobbyFriendRes>(Change(world, LobbyFriendRes::AddFriend, other));
        }
    });
}

void AnswerFriends(World& world)
{
    world.On<LobbyFriendListReq>([&world](const auto&, Role& role, Peer& client) {
        LobbyFriendListRes::Data reply;
        const auto& known = role.Kept<Acquaintances>();
        for (int64_t id : known.friends) { // in the order in which clients add them
            // Whoever is online goes to the front, others to the end. With A online, B away and C
            // online, the list is C, A, B.
            const auto player = Describe(world, world.Make(id));
            reply.friendsList.insert(player->online ? reply.friendsList.begin() : reply.friendsList.end(), player);
        }
        for (int64_t id : known.blocked)
            reply.blackList.push_back(Describe(world, world.Make(id)));
        client.Send<LobbyFriendListRes>(reply);
    });
    world.On<LobbyAddFriendByPushReq>([&world](const auto& request, Role& role, Peer& client) {
        Role* other = FindByName(world, role, request._targetRoleName);
        // From here on, a role that was found can only be the asker himself, which decides between
        // the two refusals.
        if (!other || other == &role)
            return Refuse<LobbyAddFriendByPushReq>(client, other ? OwnName : NobodyOfThatName);
        if (std::ranges::count(role.Kept<Acquaintances>().friends, other->id))
            return Refuse<LobbyAddFriendByPushReq>(client, AreFriends);
        if (other->Kept<Acquaintances>().HasBlocked(role.id))
            return Refuse<LobbyAddFriendByPushReq>(client, BlockedByThem);
        Answer<LobbyAddFriendByPushReq>(client);
        // The arguments are swapped, because the other has asked first and should read that he was
        // accepted.
        if (EndFriendRequest(role, other->id)) return Befriend(world, *other, role); // he has asked before
        // Who has never been here can't answer, and gladly agrees.
        if (other->Kept<Presence>().lastPoll == 0) return Befriend(world, role, *other);
        // Sent under the asker's id, which comes back as the request's id when it is answered.
        other->Kept<Inbox>().Put(Inbox::Tell(role.id, Inbox::FriendRequest, TextAbout(role.name, "##TOLD_FRIEND")));
    });
    world.On<LobbyHandleAddFriendReq>([&world](const auto& request, Role& role, Peer& client) {
        // The request is removed first, so it also goes when the answer is no. Without an open
        // request, a yes does nothing, so nobody can make himself a friend unasked.
        if (EndFriendRequest(role, request.id) && request.agree) Befriend(world, world.Make(request.id), role);
        Answer<LobbyHandleAddFriendReq>(client);
    });
    world.On<LobbyAddBlackReq>([&world](const auto& request, Role& role, Peer& client) {
        Role* other = FindByName(world, role, request._targetName);
        if (!other || other == &role)
            return client.Send<LobbyFriendRes>({.retCode = other ? OwnName : NobodyOfThatName});
        // Blocking ends a friendship on both sides, not just on that of the role who blocks.
        EndFriendship(world, role, *other);
        EndFriendRequest(*other, role.id); // his yes would end the block
        auto& known = role.Kept<Acquaintances>();
        if (!known.HasBlocked(other->id)) known.blocked.push_back(other->id);
        client.Send<LobbyFriendRes>(Change(world, LobbyFriendRes::AddBlack, *other));
    });
    // Serves both lists: the same request removes a friend or lifts a block.
    world.On<LobbyRemoveFriendReq>([&world](const auto& request, Role& role, Peer& client) {
        Role& other = world.Make(request.targetId);
        EndFriendship(world, role, other);
        std::erase(role.Kept<Acquaintances>().blocked, other.id);
        client.Send<LobbyFriendRes>(Change(world, LobbyFriendRes::Remove, other));
    });
}

// Of what the role wants to be told.
struct Notifications {
    using List = std::vector<qvio::Shared<LobbyPushSetting>>;

    // What applies until the client sends its own lists: inner ones are consulted for news, outer
    // ones are just kept and given back.
    List inner = Of({2, 10, 25, 50, 9, 47, 55, 15, 23, 60, 61, 14, 16, 68, 27, 29, 30, 32, 33, 36, 37}),
         outer = Of({27});

    static List Of(std::initializer_list<int32_t> types)
    {
        List list;
        for (const int32_t type : types)
            list.push_back(Share(LobbyPushSetting{.type = type}));
        return list;
    }
    // A type that isn't listed counts as switched on.
    bool AreOff(int32_t type) const
    {
        return std::ranges::any_of(inner, [type](const auto& each) { return each->type == type && !each->state; });
    }
};

void AnswerNews(World& world)
{
    world.OnPoll([&world](Role& role, LobbySynPoolRep::Data& reply) {
        // Comes before the counts, so that what it puts into the inbox is already in this reply.
        AllianceRecord::TellOfApplicants(world, role);
        Inbox& inbox = role.Kept<Inbox>();
        reply.newPushNum = static_cast<int32_t>(inbox.news.size());
        // Whoever is called to battle is reminded until he has answered.
        reply.totalPushNum = static_cast<int32_t>(std::ranges::count_if(
            inbox.messages, [](const auto& each) { return each->isNew || each->type == Inbox::JoinChallengedBattle; }));
        // One unread letter is enough for the reminder; reading the last one ends it.
        Remind(reply, Reminder::Mail, std::ranges::any_of(role.Kept<Letters>().all, [](const auto& letter) {
                   return letter.second.head->readState;
               }));
    });
    world.On<LobbyNewPushInfoReq>([](const auto&, Role& role, Peer& client) {
        Inbox& inbox = role.Kept<Inbox>();
        // Emptied while being read, so news are handed out once. What is filtered out below is
        // gone from the news, but the messages themselves stay in the inbox.
        LobbyNewPushInfoRep::Data reply{.lobbyPushInfoList = Inbox::NewestFirst(std::exchange(inbox.news, {}))};
        // He may have answered some in the list, and switched others off.
        std::erase_if(reply.lobbyPushInfoList, [&](const auto& each) {
            return std::ranges::count(inbox.messages, each) == 0 || role.Kept<Notifications>().AreOff(each->type);
        });
        client.Send<LobbyNewPushInfoRep>(reply);
    });
}

void AnswerMails(World& world)
{
    world.On<LobbyMailListReq>([](const auto& request, Role& role, Peer& client) {
        // Makes sure that even the first list has a letter in it.
        Welcome(role);
        const auto& letters = role.Kept<Letters>();
        LobbyMailListRes::Data reply;
        // Clients say which letters they have, and get just the difference. With 1, 2 and 5 here
        // and 2 and 3 there, the reply brings 1 and 5 and calls 3 deleted.
        for (const auto& [id, letter] : letters.all)
            if (std::ranges::find(request.exists, id) == request.exists.end()) reply.mailList.push_back(letter.head);
        for (int32_t id : request.exists)
            if (!letters.all.contains(id)) reply.deleted.push_back(id);
        client.Send<LobbyMailListRes>(reply);
    });
    world.On<LobbyReadMailReq>([](const auto& request, Role& role, Peer& client) {
        const auto found = role.Kept<Letters>().all.find(request.mailId);
        // A letter that is gone, perhaps removed meanwhile, is answered with its number alone.
        if (found == role.Kept<Letters>().all.end()) return client.Send<LobbyReadMailRes>({.id = request.mailId});
        const Letter& letter = found->second;
        // The letter is constant here, but its head is shared and changes for all who hold it.
        letter.head->readState = false;
        LobbyReadMailRes::Data reply{.id = letter.head->id,
                                     ._title = letter.head->_title,
                                     ._senderName = letter.head->_senderName,
                                     .type = letter.head->type,
                                     .sendTime = letter.head->sendTime,
                                     ._content = letter.content};
        for (const auto& [id, number] : letter.goods)
            reply.appendixes.insert(id, number);
        client.Send<LobbyReadMailRes>(reply);
    });
    world.On<LobbyTakeAppendixReq>([](const auto& request, Role& role, Peer& client) {
        const auto found = role.Kept<Letters>().all.find(request.mailId);
        if (found != role.Kept<Letters>().all.end()) {
            // The goods are taken out as they are given, so asking again gives nothing. The answer
            // is the same then, and also for an unknown letter.
            Give(role, std::exchange(found->second.goods, {}));
            found->second.head->hasAppendix = false;
        }
        client.Send<LobbyTakeAppendixRes>({});
    });
    world.On<LobbyRemoveMailReq>([](const auto& request, Role& role, Peer& client) {
        // Goods that haven't been taken go with their letter. Unknown numbers do no harm.
        for (int32_t id : request.mailIds)
            role.Kept<Letters>().all.erase(id);
        client.Send<LobbyRemoveMailRes>({});
    });
    world.On<LobbySendPersionalMailReq>([&world](const auto& request, Role& role, Peer& client) {
        if (request._receiverName.empty()) return client.Send<LobbySendPersionalMailRes>({.retCode = MailToNobody});
        // May make a role from a ranking, so one can write to players who have never been here.
        Role* to = FindByName(world, role, request._receiverName);
        if (!to) return client.Send<LobbySendPersionalMailRes>({.retCode = NobodyOfThatName});
        // Blocks count in both directions, each with its own refusal, and before anything is
        // written.
        if (to->Kept<Acquaintances>().HasBlocked(role.id))
            return client.Send<LobbySendPersionalMailRes>({.retCode = BlockedByThem});
        if (role.Kept<Acquaintances>().HasBlocked(to->id))
            return client.Send<LobbySendPersionalMailRes>({.retCode = BlockedByYou});
        // The receiver may never have logged in, and this letter would otherwise be his first.
        Welcome(*to);
        Put(*to,
            {.type = LobbyMail::PersionalMail, ._title = request._title, ._senderName = role.name, .senderId = role.id},
            request._content);
        // Residents have no player, so their answer is written at once, with the sender as
        // receiver.
        if (IsResident(*to))
            Put(role,
                {.type = LobbyMail::PersionalMail,
                 ._title = request._title,
                 ._senderName = to->name,
                 .senderId = to->id},
                "I'll be there.");
        client.Send<LobbySendPersionalMailRes>({});
    });
    world.On<LobbySendGangMailReq>([&world](const auto& request, Role& role, Peer& client) {
        const Alliance* alliance = world.alliances.Of(role.id);
        if (!alliance) return client.Send<LobbySendGangMailRes>({.retCode = NoAlliance});
        // The loop doesn't leave out the sender, and blocks between members aren't looked at.
        for (const auto& [member, duty] : alliance->members) {
            Role& to = world.Make(member);
            Welcome(to);
            Put(to,
                {.type = LobbyMail::GangMail, ._title = request._title, ._senderName = role.name, .senderId = role.id},
                request._content);
        }
        client.Send<LobbySendGangMailRes>({});
    });
}

// The code that the makers give away, and that of each role for the others. Each brings a mail, once.
void AnswerGiftCodes(World& world)
{
    static constexpr int32_t Given = 701, Used = 703, Supplies = 2001;
    static const std::string general = "WELCOME";
    // A type of its own, because what is kept with a role is found by its type.
    struct UsedCodes : std::set<std::string> {};
    // Follows from the id alone, so it needn't be stored: role 1 has WOLF-2048.
    static const auto codeOf = [](const Role& role) { return fmt::format("WOLF-{}", 2047 + role.id); };
    world.On<LobbyCdkeyReq>([](const auto&, Role& role, Peer& client) {
        client.Send<LobbyCdkeyRep>({._cdkey = codeOf(role), .goodsId = Supplies, .value = 1});
    });
    world.On<LobbyUseCdkeyReq>([&world](const auto& request, Role& role, Peer& client) {
        const auto isMeant = [&](const std::string& code) { return IsNamed(code, request._cdkey); };
        // Comes before the search, which goes through all roles and would find his own code, too.
        if (isMeant(codeOf(role))) return client.Send<LobbyUseCdkeyRep>({.success = false, .code = OwnCode});
        // Starts as the general code and is replaced when a role's code fits. If none does, the
        // check below still decides whether the general one was meant.
        std::string code = general;
        for (const auto& [id, other] : world.Roles())
            if (isMeant(codeOf(other))) code = codeOf(other);
        if (!isMeant(code)) return client.Send<LobbyUseCdkeyRep>({.success = false, .code = UnknownCode});
        // Remembers the code itself, not what was typed, so another spelling of it doesn't bring a
        // second gift. The insertion fails if it is there already.
        if (!role.Kept<UsedCodes>().insert(code).second)
            return client.Send<LobbyUseCdkeyRep>({.success = false, .code = Used});
        Welcome(role);
        // The general code brings diamonds, that of a role supplies. They lie in the letter until
        // its appendix is taken.
        const Purse::Goods gift = code == general ? Purse::Goods{{GT_DIAMOND, 100}} : Purse::Goods{{Supplies, 1}};
        Put(role, {.type = LobbyMail::SystemMail, ._title = "##MAIL_GIFT", ._senderName = "##MAIL_HEADQUARTERS"},
            "##MAIL_GIFT_TEXT", gift);
        client.Send<LobbyUseCdkeyRep>({.code = Given});
    });
}

void KeepNotifications(World& world)
{
    world.On<LobbyPushSettingsReq>([](const auto&, Role& role, Peer& client) {
        const auto& own = role.Kept<Notifications>();
        client.Send<LobbyPushSettingsRep>({.innerSettingsList = own.inner, .outSettingsList = own.outer});
    });
    world.On<LobbyPushSettingChangeReq>([](const auto& request, Role& role, Peer&) {
        // Both lists are replaced, not merged, so a type that the request leaves out counts as on.
        // Clients get no answer.
        role.Kept<Notifications>() = {request.innerChangeList, request.outChangeList};
    });
}

// The lobby and the battles know them.
void KeepSettings(World& world)
{
    // Unlike notifications, these are merged: settings that a request doesn't name keep their
    // values.
    const auto keep = [](Role& role, const qvio::Map<int32_t, int32_t>& changes) {
        for (const auto& [id, value] : changes)
            role.Kept<BattleSettings>().values[id] = value;
    };
    world.On<LobbySaveSettingReq>([keep](const auto& request, Role& role, Peer& client) {
        keep(role, request.saveMap);
        client.Send<LobbySaveSettingRep>({});
    });
    world.On<LogicSaveSettingReq>([keep](const auto& request, Role& role, Peer& client) {
        keep(role, request.saveMap);
        client.Send<LogicSaveSettingRep>({});
    });
    // Hands back all that was saved, whether in the lobby or in a battle.
    world.OnLogin(
        [](Role& role, LobbyLoginRep::Data& reply) { reply.battleSetting = role.Kept<BattleSettings>().values; });
}

const Feature social([](World& world) {
    world.OnLogin([](Role& role, LobbyLoginRep::Data&) { Welcome(role); });
    for (const char* name : Residents) {
        Role& role = world.MakeAbsent(name);
        // Residents with an odd id are always online. The others never poll, so they are always
        // away.
        role.Kept<Presence>().isAlwaysThere = role.id % 2 == 1;
    }
    TellWhoIsThere(world);
    AnswerFriends(world);
    AnswerNews(world);
    AnswerMails(world);
    AnswerGiftCodes(world);
    KeepNotifications(world);
    KeepSettings(world);
});

}

// Can't call Welcome itself as the handlers do: Welcome writes through here while no letter has
// been numbered yet, so the two would call each other without end.
void WriteFromHeadquarters(Role& to, const std::string& title, const std::string& content, const Purse::Goods& goods)
{
    Put(to, {.type = LobbyMail::SystemMail, ._title = title, ._senderName = "##MAIL_HEADQUARTERS"}, content, goods);
}

}
