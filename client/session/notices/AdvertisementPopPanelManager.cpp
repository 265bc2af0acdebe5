/*
 * Queues pop-up windows for the lobby, one after the other. Both listeners end in Show, which
 * picks and sorts the table's rows and starts ShowEach; that routine waits for a free screen
 * before it opens the next one. The login's rows come after a delay held in _afterLogin, and ids
 * sent by the lobby cancel that delay and replace the queue, though a window already open stays.
 */
#include "client/session/notices/AdvertisementPopPanelManager.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/time/ServerClock.h"
#include "client/core/time/UtilityTools.h"
#include "client/session/login/LobbySession.h"
#include "client/session/notices/PanelActivityGuide.h"
#include "client/session/notices/PanelSeasonGuide.h"
#include "client/ui/panels/PopGuidePanelManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/entry.h"

#include <algorithm>

static constexpr int32_t AfterLogin = 1;

void AdvertisementPopPanelManager::OnCreate()
{
    SocketWorker::AddProtListener<LobbyLoginRep>(this, &AdvertisementPopPanelManager::OnLobbyLoginRep);
    SocketWorker::AddProtListener<LobbySynPoolRep>(this, &AdvertisementPopPanelManager::OnLobbySynPoolRep);
}

// _shown counts as well as the routine, which ends as soon as the last window is opened. Without a
// lobby the answer is false.
bool AdvertisementPopPanelManager::HavePrompt()
{
    const auto lobby = Session::Lobby;
    const auto adverts = lobby ? lobby->Owner().Get<AdvertisementPopPanelManager>() : nullptr;
    return adverts && (adverts->_shown || adverts->_showing.IsRunning());
}

// What is no date is no limit.
static bool IsItsTime(const PromptWindow& row)
{
    const int64_t now = ServerClock::Calendar();
    const auto start = UtilityTools::ReadDate(row.startTime()), end = UtilityTools::ReadDate(row.endTime());
    // Both ends are included.
    return (!start || *start <= now) && (!end || now <= *end);
}

void AdvertisementPopPanelManager::OnLobbyLoginRep(const LobbyLoginRep::Data& reply)
{
    if (reply.retCode != LobbyLoginRep::SUCCESS) return;
    _afterLogin = After(
        1, [this] { Show([](const PromptWindow& row) { return row.inspireType == AfterLogin && IsItsTime(row); }); });
}

void AdvertisementPopPanelManager::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply)
{
    if (reply.promptIds.empty() || !LobbySession::IsOfSession(reply)) return;
    _afterLogin.Stop(); // it would take their place
    // Catching reply by reference is enough, as Show calls this before it returns and does not
    // keep it. Dates are not checked for rows the lobby names.
    Show([&](const PromptWindow& row) {
        return row.inspireType != AfterLogin && std::ranges::count(reply.promptIds, row.id) > 0;
    });
}

template <class Panel>
static Ref<Object> Open(const PromptWindow& row, LobbyPopPanelOrder order)
{
    const Ref<Panel> panel = UIManager::Instance()->AddPopupPanel<Panel>();
    // Then _shown stays empty and ShowEach goes on to the next row.
    if (!panel) return {};
    const Ref<Object> window = &panel->Owner();
    PopGuidePanelManager::Instance()->AddLobbyPopPanel(order, window);
    panel->SetData(row);
    return window;
}

void AdvertisementPopPanelManager::Show(const std::function<bool(const PromptWindow&)>& isWanted)
{
    std::vector<const PromptWindow*> rows;
    for (const PromptWindow& row : Config<TPromptWindow>()._data)
        if (isWanted(row)) rows.push_back(&row);
    // Highest order first, and rows of equal order as in the table: orders 5, 9, 5 come out as
    // second, first, third.
    std::ranges::stable_sort(rows, std::greater(), &PromptWindow::order);
    _showing.Stop();
    _showing = StartRoutine(ShowEach(std::move(rows)));
}

// Only in the lobby: one that is shown once a day remembers that it was opened.
Routine AdvertisementPopPanelManager::ShowEach(std::vector<const PromptWindow*> rows)
{
    for (const PromptWindow* row : rows) {
        // _shown turns empty once its window is destroyed, which lets the next one through.
        co_await Until([this] { return !_shown && !UIManager::Instance()->IsShowBg(); });
        if (row->_template == "panelActiviteGuide1")
            _shown = Open<PanelSeasonGuide>(*row, LobbyPopPanelOrder::PanelSeasonGuide);
        if (row->_template == "panelActiviteGuide2")
            _shown = Open<PanelActivityGuide>(*row, LobbyPopPanelOrder::PanelActivityGuide);
    }
}
