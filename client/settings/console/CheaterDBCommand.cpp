/*
 * Runs a console for the server's data: pick a table, list its keys, fetch values, send free
 * commands, and read or set the server's clock. These go out as lines of text through _query, and
 * each answer comes back to a callback that stores or shows it. The chosen table, the key list and
 * the text fields are shared state, which the Show methods turn into lists again after each
 * change. Quick commands go through Cheater instead. Start creates _query, so it must run before
 * anything is asked.
 */
#include "client/settings/console/CheaterDBCommand.h"

#include "client/core/Session.h"
#include "client/session/cheats/Cheater.h"
#include "client/session/player/PlayerManager.h"
#include "client/settings/console/CommandLine.h"
#include "client/settings/console/DataQuery.h"
#include "client/ui/PlayerState.h"
#include "client/ui/Utility.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "engine/draw/Window.h"
#include "engine/text/Trim.h"

#include <fmt/format.h>

#include <algorithm>
#include <sstream>

PANEL(CheaterDBCommand,
      nodes(ProgressText, TableList, KeyList, TableBtnList, KeyBtnList, TableFilter, KeyFilter, KeyInput, TableText,
            KeyCountText, PageText, ValueText, CommandInput, ArgumentList, HistoryList, ResultText, TimeInput, TimeText,
            HelpText, CheatList),
      clicks(OnTablesClick, OnQueryClick, OnPreviousClick, OnNextClick, OnCustomClick, OnCopyValuesClick,
             OnHistoryClick, OnSendClick, OnCopyResultClick, OnGetTimeClick, OnSetTimeClick, OnClearTimeClick,
             OnCloseClick),
      controllers(Tab, HasHistory, HasTable, HasValues, HasResult));

static constexpr int KeysOnPage = 50;

// The servers' language, as its makers explain it.
static constexpr const char* Help = R"(命令：tables [filter]
说明：查询所有的table，可以加关键词过滤，使用UI上的table即可，自己很少用

keys <table_name>
说明：查询一个table的所有key，使用UI上的keys即可，正式服不能用

keys <table_name> <key> [key] [child=<child_key>] [output=filename] [export-format=true]
说明：查询key，必须传入table_name和key（key可以为多个）。child表示输出一个字物体，output表示将结果输出到文件（append），export-format=true表示输出成单行，导出数据用，很难读

search <table_name> <child=child_key> <op=eq|ge|le|like> <value=test_value> [limit=count] [output=filename] [export-format=true]
说明：查询table，child表示搜索条件字段，op可以为eq、ge、le、like，value表示查询的值，limit表示匹配一定数量后返回，正式服不能用

modify <table_name> <key> <child=child_key> <op=set|delete|add|clear> [value=set_value]
说明：修改table，child表示修改的子字段（必须写），op可以为set、delete、add、clear，value表示设置的值
set支持：普通字段，map的某个key（可以用来新增key），list的某个下标
delete支持：删除map的某个key，list的某个下标
add支持：向list添加一个元素
clear支持：清空map、list、set

insert insert <table_name> <key> <value> 或 insert <input=filename>
说明：插入记录，常用的是后一种，从文件中读取数据插入到指定的table中。value必须是json格式
insert input=d:\test.txt

export <output=filename> <type=export_type>
说明：导出线上数据到文件
例如：export output=d:\test.txt type=lobby gangs=4503599627370496001|4503599627370496002


child格式：
对象成员用“.”分隔，如：child=map.key1.key2
数组成员用“[]”表示下标，如：child=map.key1[0].key2
数组成员还可用“[key:value]”表示特定成员，如：child=curList[activityId:4500]，表示curList中activityId等于4500的成员
Map成员用“[]”表示key，如：child=map.key1[abc].val1)";

// Static, so the history outlives the window, but not the program.
std::vector<std::string> CheaterDBCommand::m_customCommandHistory;

void CheaterDBCommand::Open()
{
    UIManager::Instance()->OpenPanel("CheaterDBCommand");
}

void CheaterDBCommand::Close()
{
    const auto console = UIManager::Instance()->FindPopup<CheaterDBCommand>();
    // The window is only made inactive, so its tables, keys and answers stay in it.
    if (console) console->Owner().SetActive(false);
}

void CheaterDBCommand::Start()
{
    Owner().SetParent(&UIManager::Instance()->Owner()); // outlives its scene
    _query = Owner().Add<DataQuery>();
    HelpText->SetText(Help);
    TableFilter->onChange.Add(this, [this](ui::Event&) { ShowTables(); });
    KeyFilter->onChange.Add(this, [this](ui::Event&) { ShowKeys(); });
    Panel->GetController("Tab")->onChange.Add(this, [this](ui::Event&) { ShowCheats(); }); // some take what was copied
    ShowArguments();
    ShowHistory();
    // Also sets _isInBattle, with which Update notices a change of scene.
    ShowScene();
    SetStart();
}

void CheaterDBCommand::ShowScene()
{
    _isInBattle = GameUtils::IsInBattle();
    const auto quick = _isInBattle ? std::vector<std::string>{"mapObj", "roleInfos", "gangs"}
                                   : std::vector<std::string>{"lobbyRooms", "lobbyRoleInfos", "lobbyGangs"};
    std::vector<Action> tables;
    for (const std::string& table : quick)
        tables.push_back({table, [this, table] {
                              // The filter is set first, because SelectTable ends by drawing the
                              // table list through it.
                              TableFilter->SetText(table);
                              SelectTable(table);
                          }});
    Fill(TableBtnList, tables);
    ShowCheats();
}

void CheaterDBCommand::Update()
{
    // ShowScene stores the new state, so this branch runs once for each change between lobby and
    // battle.
    if (_isInBattle != GameUtils::IsInBattle()) {
        _query->Clear(); // whoever was asked has gone
        ShowScene();
    }
    ProgressText->SetText(_query && _query->IsAsking() ? "Querying, " + _query->Progress() : "");
}

void CheaterDBCommand::Fill(Ref<ui::List> buttons, const std::vector<Action>& actions)
{
    buttons->ReturnItems();
    for (const auto& [title, run] : actions) {
        const auto button = buttons->AddItem().As<ui::Button>();
        button->SetText(title);
        // A reused button could still carry its earlier action. The new listener holds a copy of
        // the action, so the caller's vector may go.
        button->onClick.Clear();
        button->onClick.Add(&buttons->Owner(), [run](ui::Event&) { run(); });
    }
}

static std::vector<std::string> Lines(const std::string& text)
{
    std::vector<std::string> lines;
    std::istringstream all(text);
    // Empty lines are dropped and blanks around the others are cut: "a", an empty line and " b "
    // give a and b.
    for (std::string line; std::getline(all, line);)
        if (!line.empty()) lines.emplace_back(Trim(line));
    return lines;
}

// Takes copies because both texts are put in lower case in place. An empty part is found in every
// text, so an empty filter shows everything. Letters pass as uint8_t because tolower is not
// defined for negative values, which a plain char can have.
static bool Contains(std::string text, std::string part)
{
    for (std::string* each : {&text, &part})
        std::ranges::transform(*each, each->begin(), [](uint8_t letter) { return std::tolower(letter); });
    return text.find(part) != text.npos;
}

// --- Tables

void CheaterDBCommand::OnTablesClick(ui::Event&)
{
    _query->Send("tables", [this](const std::string& text) {
        m_tableList = Lines(text);
        ShowTables();
    });
}

void CheaterDBCommand::ShowTables()
{
    std::vector<std::string> shown;
    // Only the copy is filtered. m_tableList stays whole, so a shorter filter brings names back
    // without asking the server.
    std::ranges::copy_if(m_tableList, std::back_inserter(shown),
                         [this](const std::string& table) { return Contains(table, TableFilter->GetText()); });
    SkeinTools::SetGListData<ConsoleRow>(TableList, shown, [this](auto& row, const std::string& table, int32_t) {
        row.SetData(table, table == m_curTable, {"Select", [this, table] { SelectTable(table); }},
                    {"Keys", [this, table] { AskForKeys(table); }});
    });
}

void CheaterDBCommand::SelectTable(const std::string& table)
{
    // Set before the rest, since OwnKey and ShowTables both read it.
    m_curTable = table;
    SetPage("HasTable", true);
    TableText->SetText("Current Table: " + table);
    const std::string own = OwnKey();
    const std::string title = table == "lobbyGangs" || table == "gangs" ? "MyGang" : "MyRole";
    // Without a key of the player's own the list is emptied, so no button of the previous table
    // stays behind.
    Fill(KeyBtnList,
         own.empty() ? std::vector<Action>() : std::vector<Action>{{title, [this, own] { KeyInput->SetText(own); }}});
    ShowTables();
}

// Of the player's role or alliance, where the table holds such.
std::string CheaterDBCommand::OwnKey() const
{
    // Keys for lobby tables come from the session's data, those for battle tables from the main
    // player. Each is read only if its source exists; otherwise the result is empty and
    // SelectTable offers no button.
    const auto& entry = Session::EnterBattleData;
    const auto& login = Session::RoleData;
    const bool hasPlayer = bool(PlayerManager::Instance());
    if ((m_curTable == "lobbyRoleInfos" || m_curTable == "lobbyActivityStatistics") && entry)
        return std::to_string(entry->roleId);
    if (m_curTable == "lobbyGangs" && login) return std::to_string(login->gangId);
    if (m_curTable == "roleInfos" && hasPlayer) return std::to_string(PlayerManager::MainPlayer()._id);
    if (m_curTable == "gangs" && hasPlayer) return std::to_string(PlayerManager::MainPlayer()._ganId);
    return {};
}

// --- Keys

void CheaterDBCommand::AskForKeys(const std::string& table)
{
    SelectTable(table);
    _query->Send("keys " + table, [this](const std::string& text) {
        m_keyList = Lines(text);
        // The new list may be shorter than the old one: page 3 starts at key 150, which a list of
        // 60 does not have. The filter is emptied as well, so that one meant for another table
        // hides nothing.
        m_keyShowPage = 0;
        KeyFilter->SetText({});
        ShowKeys();
    });
}

void CheaterDBCommand::ShowKeys()
{
    // Rounds up: 120 keys give (120 + 49) / 50 = 3 pages, 100 give 2 and none give 0.
    const int pages = (static_cast<int>(m_keyList.size()) + KeysOnPage - 1) / KeysOnPage;
    KeyCountText->SetText(fmt::format("Keys: {}", m_keyList.size()));
    PageText->SetText(fmt::format("Page: {}/{}", m_keyShowPage, pages));
    const size_t first = static_cast<size_t>(m_keyShowPage * KeysOnPage);
    std::vector<std::string> shown;
    // The filter works within the page. On page 1 it looks through keys 50 to 99, and a match
    // elsewhere appears only when its page is turned to. The smaller bound stops a last page that
    // is not full at the end of the list.
    for (size_t i = first; i < std::min(first + KeysOnPage, m_keyList.size()); i++)
        if (Contains(m_keyList[i], KeyFilter->GetText())) shown.push_back(m_keyList[i]);
    SkeinTools::SetGListData<ConsoleRow>(KeyList, shown, [this](auto& row, const std::string& key, int32_t) {
        row.SetData(key, key == KeyInput->GetText(), {"Query", [this, key] { AskForValues(key); }});
    });
}

void CheaterDBCommand::TurnPage(int by)
{
    // The last page counted from 0: 120 keys give 119 / 50 = 2, and 100 give 1. An empty list
    // gives 0 and not a negative number, so clamp gets a valid range.
    const int last = std::max(0, static_cast<int>(m_keyList.size()) - 1) / KeysOnPage;
    m_keyShowPage = std::clamp(m_keyShowPage + by, 0, last);
    ShowKeys();
}

void CheaterDBCommand::OnPreviousClick(ui::Event&)
{
    TurnPage(-1);
}

void CheaterDBCommand::OnNextClick(ui::Event&)
{
    TurnPage(1);
}

// --- Values

void CheaterDBCommand::OnQueryClick(ui::Event&)
{
    // A typed key is checked first. If nothing is left of it, or no table is chosen, nothing is
    // sent.
    const std::string key = CommandLine::VerifyCustomQueryKey(KeyInput->GetText());
    if (!key.empty() && !m_curTable.empty()) AskForValues(key);
}

void CheaterDBCommand::AskForValues(const std::string& key)
{
    // Comes before ShowKeys, which flags the row whose key equals this text.
    KeyInput->SetText(key);
    ShowKeys();
    _query->Send("values " + m_curTable + " " + key, [this](const std::string& text) {
        // The answer is kept as it came for the copy button, while the screen gets what
        // GetShowText makes of it.
        m_curValues = text.empty() ? "No values found." : text;
        ValueText->SetText(CommandLine::GetShowText(text));
        SetPage("HasValues", true);
    });
}

void CheaterDBCommand::OnCustomClick(ui::Event&)
{
    // Takes the query over as a line to edit: table gangs and key 42 give "values gangs 42".
    // Nothing is sent yet.
    CommandInput->SetText("values " + m_curTable + " " + KeyInput->GetText());
    SetPage("Tab", "command");
}

void CheaterDBCommand::OnCopyValuesClick(ui::Event&)
{
    Utility::CopyToClipborad(m_curValues);
}

// --- Commands of one's own

void CheaterDBCommand::ChooseCommand(const std::string& word)
{
    // Remembered before ShowArguments, which chooses the arguments by this word.
    m_lastClickCommand = word;
    CommandInput->SetText(CommandLine::CustomCommandModifyCommand(CommandInput->GetText(), word));
    ShowArguments();
}

void CheaterDBCommand::ShowArguments()
{
    std::vector<Action> actions;
    for (const char* word : {"values", "modify", "test_modify", "search"})
        actions.push_back({fmt::format("CMD:{}", word), [this, word] { ChooseCommand(word); }});
    const auto put = [this](const std::string& argument) {
        // The argument is copied into the action, which runs long after this method has returned.
        // The command line is read at the click, so it includes what was typed meanwhile.
        return [this, argument] {
            CommandInput->SetText(CommandLine::CustomCommandModifyParam(CommandInput->GetText(), argument));
        };
    };
    const auto add = [&](std::initializer_list<const char*> arguments) {
        for (const std::string argument : arguments)
            actions.push_back({"ARG:" + argument, put(argument)});
    };
    add({"child="});
    // The ending matches both modify and test_modify. Until a command is chosen, only child= and
    // export-format are offered.
    if (m_lastClickCommand.ends_with("modify")) add({"op=set", "op=delete", "op=add", "op=clear", "value="});
    if (m_lastClickCommand == "search") add({"op=eq", "op=ge", "op=le", "op=like", "value=", "limit="});
    actions.push_back({"ARG:export-format", put("export-format=true")});
    Fill(ArgumentList, actions);
}

void CheaterDBCommand::OnSendClick(ui::Event&)
{
    const std::string line = CommandInput->GetText();
    if (line.empty()) return;
    _query->Send(line, [this](const std::string& text) {
        m_customCommandResult = text;
        ResultText->SetText(CommandLine::GetShowText(text));
        SetPage("HasResult", !text.empty());
    });
    // Stored without waiting for the answer, so a line that fails can be taken up again and
    // corrected.
    Remember(line);
}

void CheaterDBCommand::OnCopyResultClick(ui::Event&)
{
    Utility::CopyToClipborad(m_customCommandResult);
}

void CheaterDBCommand::Remember(const std::string& line)
{
    constexpr size_t Most = 9;
    // A line that is already there keeps its place and is not added twice.
    if (std::ranges::count(m_customCommandHistory, line)) return;
    m_customCommandHistory.push_back(line);
    // The oldest stands at the front, so a tenth line pushes it out and nine remain.
    if (m_customCommandHistory.size() > Most) m_customCommandHistory.erase(m_customCommandHistory.begin());
    ShowHistory();
}

void CheaterDBCommand::ShowHistory()
{
    SkeinTools::SetGListData<ConsoleRow>(
        HistoryList, m_customCommandHistory, [this](auto& row, const std::string& line, int32_t) {
            row.SetData(line, false, {"Use", [this, line] { CommandInput->SetText(line); }},
                        {"Remove", [this, line] {
                             std::erase(m_customCommandHistory, line);
                             ShowHistory();
                         }});
        });
}

void CheaterDBCommand::OnHistoryClick(ui::Event&)
{
    // Switches between pages 0 and 1: 1 - 0 = 1 and 1 - 1 = 0.
    SetPage("HasHistory", 1 - Panel->GetController("HasHistory")->GetSelectedIndex());
}

// --- The server's clock

void CheaterDBCommand::AskForTime(const std::string& command)
{
    // Reading, setting and clearing share one handler, so the shown time follows the server's
    // answer in each case.
    _query->Send(command, [this](const std::string& text) { HandleFakeTimeResponse(text); });
}

void CheaterDBCommand::HandleFakeTimeResponse(const std::string& text)
{
    constexpr std::string_view Time = "0000/00/00 00:00:00";
    TimeText->SetText("response: " + std::string(Trim(text)));
    // In the pattern 0 stands for any digit and every other character for itself. From
    // "time=1234/56/78 12:34:56;" the 19 characters between = and ; are taken. Only the form is
    // checked, not whether such a time exists.
    const auto found = std::ranges::search(
        text, Time, [](char is, char wanted) { return wanted == '0' ? is >= '0' && is <= '9' : is == wanted; });
    // Without a match the input keeps its text. A time that is found lands where OnSetTimeClick
    // reads it, ready to be changed and sent back.
    if (!found.empty()) TimeInput->SetText({found.begin(), found.end()});
}

void CheaterDBCommand::OnGetTimeClick(ui::Event&)
{
    AskForTime("ft status");
}

void CheaterDBCommand::OnSetTimeClick(ui::Event&)
{
    AskForTime("ft set " + TimeInput->GetText());
}

void CheaterDBCommand::OnClearTimeClick(ui::Event&)
{
    AskForTime("ft clear");
}

// --- Quick commands

void CheaterDBCommand::ShowCheats()
{
    std::vector<std::string> cheats{"/debug adddiamond 10000000"};
    if (GameUtils::IsInBattle()) {
        // Replaces the lobby's command, so the two sets are never shown together.
        cheats = {"/debug addexp 100000000", "/debug add all 500000000"};
        // They are for the object whose id was copied.
        const Window* window = Window::Current();
        // The clipboard is read while the list is built, so an id copied later counts from the
        // next change of tab or scene. With 123 copied, one command is "/debug ruin 123"; with no
        // window or an empty clipboard both are left out.
        const std::string copied = window ? window->GetClipboard() : "";
        for (const char* command : {"/debug buildMaxLevel ", "/debug ruin "})
            if (!copied.empty()) cheats.push_back(command + copied);
        cheats.push_back("/debug changeGameScale 50.0 50.0 50.0");
        cheats.push_back("/debug changeGameScale 1.0 1.0 1.0");
    }
    std::vector<Action> actions;
    for (const std::string& cheat : cheats)
        actions.push_back({cheat, [cheat] { Cheater::Instance()->SendCheatCode(cheat); }});
    // Fill empties the list first, so commands made for an earlier id or scene disappear.
    Fill(CheatList, actions);
}

void CheaterDBCommand::OnCloseClick(ui::Event&)
{
    Close();
}
