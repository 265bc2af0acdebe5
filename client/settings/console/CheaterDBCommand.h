#pragma once

#include "client/settings/console/ConsoleRow.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/TextInput.h"

class DataQuery;

// The developers' window into the data of the lobby, or of the battle that runs. No button of the client leads here:
// scripts and tools open it. It outlives scenes.
class CheaterDBCommand : public SkeinPanel {
public:
    static void Open();
    // It only hides: what it has found is there when it opens again.
    static void Close();

    Ref<ui::Text> ProgressText;
    // Tables, their keys, and what stands there.
    Ref<ui::List> TableList, KeyList, TableBtnList, KeyBtnList;
    Ref<ui::TextInput> TableFilter, KeyFilter, KeyInput;
    Ref<ui::Text> TableText, KeyCountText, PageText, ValueText;
    // Commands of one's own.
    Ref<ui::TextInput> CommandInput;
    Ref<ui::List> ArgumentList, HistoryList;
    Ref<ui::Text> ResultText;
    // The server's clock, and quick commands.
    Ref<ui::TextInput> TimeInput;
    Ref<ui::Text> TimeText, HelpText;
    Ref<ui::List> CheatList;

    void OnTablesClick(ui::Event& event);
    void OnQueryClick(ui::Event& event);
    void OnPreviousClick(ui::Event& event);
    void OnNextClick(ui::Event& event);
    void OnCustomClick(ui::Event& event);
    void OnCopyValuesClick(ui::Event& event);
    void OnHistoryClick(ui::Event& event);
    void OnSendClick(ui::Event& event);
    void OnCopyResultClick(ui::Event& event);
    void OnGetTimeClick(ui::Event& event);
    void OnSetTimeClick(ui::Event& event);
    void OnClearTimeClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

    void Update() override;

protected:
    void Start() override;

private:
    using Action = ConsoleRow::Action;
    static void Fill(Ref<ui::List> buttons, const std::vector<Action>& actions);
    // The buttons that a lobby has, or a battle.
    void ShowScene();

    void SelectTable(const std::string& table);
    void AskForKeys(const std::string& table);
    void AskForValues(const std::string& key);
    void ShowTables();
    void ShowKeys();
    void TurnPage(int by);
    std::string OwnKey() const;

    void ShowArguments();
    void ChooseCommand(const std::string& word);
    void Remember(const std::string& line);
    void ShowHistory();
    void AskForTime(const std::string& command);
    void HandleFakeTimeResponse(const std::string& text);
    void ShowCheats();

    Ref<DataQuery> _query;
    bool _isInBattle = false;
    std::vector<std::string> m_tableList, m_keyList;
    std::string m_curTable, m_curValues, m_customCommandResult, m_lastClickCommand;
    int m_keyShowPage = 0;
    static std::vector<std::string> m_customCommandHistory; // of the whole run
};
