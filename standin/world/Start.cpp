/*
 * Reads a start file word by word into a Start and later lays it on a new role. The constructor
 * only collects values; Apply then writes them to the role, its kept parts and the world. Apply
 * goes from purse and deeds to battles and alliance, and can run for many roles, as it leaves the
 * Start unchanged.
 */
#include "standin/world/Start.h"

#include "standin/text/Words.h"
#include "standin/world/Battles.h"
#include "standin/world/Deeds.h"
#include "standin/world/Enemies.h"
#include "standin/world/Inbox.h"
#include "standin/world/Pace.h"
#include "standin/world/Reminders.h"
#include "standin/world/RoleBattles.h"
#include "standin/world/World.h"

#include <charconv>
#include <fstream>
#include <iterator>
#include <stdexcept>

namespace standin {

using namespace qv;

static int32_t ReadNumber(Words& words)
{
    const std::string text = words.Take();
    int32_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole word must be a number from 0 to the largest int32_t: "12a", "-3" and "99999999999"
    // all fail.
    if (error != std::errc() || end != text.data() + text.size() || number < 0) words.Fail(text + " is no number");
    return number;
}

static void ReadNumbers(Words& words, std::map<int32_t, int32_t>& numbers)
{
    // The list ends where a word starts a new line, so all its pairs stand on the line of their
    // keyword. An id given twice keeps its last number.
    while (!words.AtEnd() && !words.Next().startsLine) {
        const int32_t id = ReadNumber(words);
        words.Expect(":");
        numbers[id] = ReadNumber(words);
    }
}

Start::Start(const std::filesystem::path& file)
{
    std::ifstream in(file, std::ios::binary);
    if (!in) throw std::runtime_error("there is no " + file.string());
    Words words(file.filename(), std::string(std::istreambuf_iterator<char>(in), {}));
    while (!words.AtEnd()) {
        // Single values given twice keep the last one, while prompts and battles add up. Gold, gem
        // and crystal share one map with goods.
        const std::string word = words.Take();
        if (word == "money")
            money = ReadNumber(words);
        else if (word == "gold")
            goods[GT_GOLD] = ReadNumber(words);
        else if (word == "gem")
            goods[GT_DIAMOND] = ReadNumber(words);
        else if (word == "crystal")
            goods[GT_CRYSTAL] = ReadNumber(words);
        else if (word == "goods")
            ReadNumbers(words, goods);
        else if (word == "deeds")
            ReadNumbers(words, deeds);
        else if (word == "alliance")
            alliance = words.Take();
        else if (word == "homeless")
            isHomeless = true;
        else if (word == "newcomer")
            isHomeless = isNewcomer = true;
        else if (word == "citadel")
            hasCitadel = true;
        else if (word == "cities")
            cities = ReadNumber(words);
        else if (word == "pace")
            pace = ReadNumber(words);
        else if (word == "begun")
            hasBegun = ReadNumber(words);
        else if (word == "taught")
            isTaught = true;
        else if (word == "prompt")
            prompts.push_back(ReadNumber(words));
        else if (word == "plays")
            battles[ReadNumber(words)] = LobbyBattlecopyBean::Open;
        else if (word == "finished")
            battles[ReadNumber(words)] = LobbyBattlecopyBean::Ended;
        else if (word == "badge")
            badge = words.Take();
        else if (word == "chief")
            chief = words.Take();
        else
            words.Fail("nothing begins with " + word);
    }
}

// One that the role has just fought to its end.
static void EndBattle(World& world, Role& role, int32_t battlefield)
{
    Outcome outcome;
    outcome.reward = Outcome::RewardFor(world.content, battlefield, outcome.rank);
    // The same number goes to Battles and to the role's result, so that RoleBattles can find the
    // result by it.
    const int32_t number = world.Kept<Battles>().On(battlefield, role.id);
    world.Kept<Battles>().End(number);
    // The duration is in seconds and the clock in milliseconds: a battle of 600 began 600000
    // before now.
    role.Kept<RoleBattles>().End({number, battlefield, Now() - outcome.duration * int64_t{1000}, outcome});
    for (const auto& done : {outcome.Fought(), outcome.Ended()})
        for (const Deed& deed : done)
            role.Kept<Deeds>().Count(deed.kind, deed.what, deed.times, battlefield);
}

void Start::Apply(World& world, Role& role) const
{
    // Goods that the file doesn't name keep what Purse begins with: "gold 200000" alone leaves the
    // 300 diamonds.
    for (const auto& [id, number] : goods)
        role.purse.Set(id, number);
    world.Kept<Pace>() = {pace, hasBegun};
    role.isHomeless = isHomeless;
    role.isNewcomer = isNewcomer;
    role.cities = cities;
    role.money = money;
    role.hasCitadel = hasCitadel;
    role.isTaught = isTaught;
    role.Kept<Prompts>().assign(prompts.begin(), prompts.end());
    for (const auto& [kind, times] : deeds)
        role.Kept<Deeds>().past.Add(0, DeedKind{kind}, 0, times);
    // Comes before EndBattle below, whose deeds are therefore not yet among those remembered here.
    if (!deeds.empty()) role.Kept<Inbox>().RememberPast();
    // An open battle is entered directly rather than with Set, which would also mark it as news.
    for (const auto& [battlefield, state] : battles)
        if (state == LobbyBattlecopyBean::Ended)
            EndBattle(world, role, battlefield);
        else
            role.Kept<RoleBattles>().all[battlefield] = {.state = state, .since = Now()};
    if (alliance.empty()) return;
    Alliance* own = world.alliances.Find(alliance);
    // Only the first role founds the alliance and brings its chief, who joins before the role
    // does. Later roles find it by name and just join.
    if (!own) {
        own = &world.alliances.Found(alliance, badge);
        if (!chief.empty()) world.alliances.Join(world.MakeAbsent(chief).id, *own);
    }
    world.alliances.Join(role.id, *own);
    constexpr int32_t Attacks = 46;
    // Without deeds in the file, or without that other alliance, no attacks are counted.
    const Alliance* enemy = deeds.empty() ? nullptr : world.alliances.Find("Iron Legion");
    if (enemy) world.Kept<Enemies>().Count(own->id, *enemy, Attacks);
}

}
