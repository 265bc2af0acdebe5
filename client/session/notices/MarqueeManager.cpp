/*
 * Keeps a list of waiting announcements and feeds them one at a time to the strip of the current
 * screen. Lobby replies, battle news and timed repeats go through Add into _waiting; PlayNext then
 * moves the foremost one that is for the player into _playing and hands it to the strip. At the
 * end of its run the strip calls back PlayFinished, which clears _playing and asks PlayNext again.
 * While _playing is set nothing else starts. Add alone starts nothing, so PlayNext has to follow
 * it.
 */
#include "client/session/notices/MarqueeManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/RoleManager.h"
#include "client/core/Session.h"
#include "client/core/texts/Localization.h"
#include "client/session/battlefield/CurrentBattle.h"
#include "client/session/login/LobbySession.h"
#include "client/session/player/RemindType.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/Lists.h"
#include "config/tables/settings.h"

#include <algorithm>

Ref<MarqueeManager> MarqueeManager::Instance()
{
    static Ref<MarqueeManager> instance;
    return GameUtils::AddRoleManager(instance);
}

void MarqueeManager::OnCreate()
{
    SocketWorker::AddProtListener<LobbySynPoolRep>(this, &MarqueeManager::OnLobbySynPoolRep);
    SocketWorker::AddProtListener<LobbyMarqueeRes>(this, &MarqueeManager::OnGmLobbyMarqueeRes);
    SocketWorker::AddProtListener<LogicConditionMarqueeRes>(this, &MarqueeManager::OnLogicConditionMarqueeRes);
}

// --- What comes in

static std::string ReadMarquee(const std::string& received)
{
    // The switch belongs to Localization as a whole, so it is on for this one text and off again
    // before other texts are parsed.
    Localization::SetTryParseConfigNoOne(true);
    const std::string text = Localization::TryParseOwn(received).text;
    Localization::SetTryParseConfigNoOne(false);
    return text;
}

void MarqueeManager::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply)
{
    if (!LobbySession::IsOfSession(reply)) return;
    const auto* isNew = reply.remindMap.Get(static_cast<int32_t>(RemindType::GmMarquee));
    // The pool reply only flags that the operators have something new. The announcements
    // themselves come later, in OnGmLobbyMarqueeRes.
    if (isNew && *isNew) LobbyRequest<LobbyMarqueeReq>({._language = std::string(NameOf(Localization::CurLanguage()))});
    for (const std::string& marquee : reply.marquees) {
        const std::vector<std::string> parts = config::Split(marquee, '|');
        const auto id = config::ReadInt(parts[0]);
        // An entry is "id|text": "12|Hello" gives the id 12 and the text Hello. One without a
        // number or without a text is passed over.
        if (id && parts.size() > 1) AddConditionMarquee(*id, ReadMarquee(parts[1]));
    }
    PlayNext();
}

void MarqueeManager::OnLogicConditionMarqueeRes(const LogicConditionMarqueeRes::Data& news)
{
    AddConditionMarquee(news.id, ReadMarquee(news._marquee));
    PlayNext();
}

// The first link to a place in the battle that the player is in: [url=battle,field,x,y]
static Vector2 TryParseMarqueeJumpPos(const std::string& text)
{
    constexpr std::string_view Link = "[url=";
    for (size_t at = text.find(Link); at != text.npos; at = text.find(Link, at + 1)) {
        const size_t begin = at + Link.size();
        // In "[url=1700,5,120,80]" the link starts at 0, begin is 5, and the part up to the
        // bracket gives four numbers. A link with another count of numbers is skipped.
        const std::vector<int32_t> place = config::ReadInts(text.substr(begin, text.find(']', begin) - begin), ',');
        if (place.size() != 4) continue;
        // A place in another battle ends the search. The zero vector returned below then means
        // that there is no place to jump to.
        if (place[0] != Session::EnterBattleData->id) break;
        return {UIManager::UIPosToLogicPos(place[2]), UIManager::UIPosToLogicPos(place[3])};
    }
    return {};
}

void MarqueeManager::AddConditionMarquee(int32_t id, const std::string& text)
{
    const CommonMarqueeInfoStruct marquee{
        .type = MarqueeType::e_ConditionalTrigger, .content = text, .jumpPos = TryParseMarqueeJumpPos(text)};
    Add(marquee);
    const Marquee* row = Config<TMarquee>().Get(id);
    // The first run is already queued, so repeat counts the further ones: with 3 the announcement
    // is added four times in all. An id without a row plays once.
    if (row && row->repeat > 0) StartRoutine(Repeat(marquee, row->repeat, row->intervalTime));
}

// Takes the announcement by value, because the routine goes on long after the caller's own has
// gone. Each round goes through Add again and so gets a new place in the order.
Routine MarqueeManager::Repeat(CommonMarqueeInfoStruct marquee, int32_t times, int32_t seconds)
{
    for (; times > 0; times--) {
        co_await Seconds(seconds);
        Add(marquee);
        PlayNext();
    }
}

void MarqueeManager::OnGmLobbyMarqueeRes(const LobbyMarqueeRes::Data& reply)
{
    if (reply.ret != 0) return;
    for (const auto& [id, info] : reply.marquee) {
        const auto isThis = [key = id](const CommonMarqueeInfoStruct& each) {
            return each.type == MarqueeType::e_GM && each.key == key;
        };
        // What still waits under this key gives way to the newly received text, so that it is not
        // queued twice. One that is on the strip runs on as it is and is not queued again.
        std::erase_if(_waiting, isThis);
        if (_playing && isThis(*_playing)) continue;
        Add({.type = MarqueeType::e_GM,
             .key = id,
             .content = info->content(),
             .battleIds = info->sceneIds(),
             .order = info->effectiveTime});
    }
    PlayNext();
}

void MarqueeManager::AddNuClearMarquee(const NuclearCityMessageBroadcastRes::Data& news)
{
    using News = NuclearCityMessageBroadcastRes;
    // Players choose these names, and the strip shows its content as marked-up text. Escaped, a
    // name cannot act as markup.
    const std::string gang = ui::RichText::Escape(news.gangName()), role = ui::RichText::Escape(news.roleName());
    const auto add = [&](const char* key, std::initializer_list<ui::Argument> arguments) {
        Add({.type = MarqueeType::e_nuclear, .content = ui::Format(Localization::Get(key), arguments)});
        PlayNext();
    };
    switch (news.messageType) {
    case News::Occupy:
        return add("BATTLE_NUCLEAR_ANNOUNCEMENT_OCCUPY", {gang, role});
    case News::Build:
        return add("BATTLE_NUCLEAR_ANNOUNCEMENT_BUILD", {});
    case News::Confirm:
        return add("BATTLE_NUCLEAR_ANNOUNCEMENT_CONFIRM", {gang, role});
    case News::Attack:
        return add("BATTLE_NUCLEAR_ANNOUNCEMENT_ATTACK", {gang, news.areaIndex, news.areaIndex});
    case News::Donate:
        return add("BATTLE_NUCLEAR_ANNOUNCEMENT_DONATE", {});
    }
}

// Operators' announcements bring their effective time as order; the other kinds take the next
// number of a counter. The two scales never meet, since PlayNext compares the type first.
void MarqueeManager::Add(CommonMarqueeInfoStruct marquee)
{
    if (marquee.type != MarqueeType::e_GM) marquee.order = ++_lastOrder;
    _waiting.push_back(std::move(marquee));
}

// --- What is played

void MarqueeManager::StartShowPanelMarquee(Ref<PanelCommonMarquee> newStrip)
{
    // What ran on a strip that is gone has been seen.
    _playing.reset();
    _strip = newStrip;
    PlayNext();
}

// Asked when something is about to play, not when it arrives. One that is not for the player now
// stays in the list and may pass later, for instance after he has entered the battlefield.
static bool IsForPlayer(const CommonMarqueeInfoStruct& marquee)
{
    constexpr int32_t NuclearBattlefield = 1700;
    if (marquee.type == MarqueeType::e_nuclear) return Session::Battle && CurrentBattle::Id() == NuclearBattlefield;
    if (marquee.battleIds.empty() || marquee.battleIds == "0") return true;
    return Session::RoleData && std::ranges::any_of(config::ReadInts(marquee.battleIds, ';'), [](int32_t id) {
               return std::ranges::count(Session::RoleData->battleIds, id) > 0;
           });
}

void MarqueeManager::PlayNext()
{
    if (_playing || !_strip) return;
    // Picks the highest pair of type and order. A conditional one with (2, 5) beats an operators'
    // one with (0, 9000), and of two equal pairs the one added later wins.
    auto next = _waiting.end();
    for (auto each = _waiting.begin(); each != _waiting.end(); ++each)
        if (IsForPlayer(*each) &&
            (next == _waiting.end() || std::pair(each->type, each->order) >= std::pair(next->type, next->order)))
            next = each;
    if (next == _waiting.end()) return;
    // Copied before the erase, which makes the iterator invalid.
    _playing = *next;
    _waiting.erase(next);
    _strip->SetData(*_playing, [this] { PlayFinished(); });
}

void MarqueeManager::PlayFinished()
{
    _playing.reset();
    PlayNext();
}
