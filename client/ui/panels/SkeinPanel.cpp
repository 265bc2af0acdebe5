#include "client/ui/panels/SkeinPanel.h"

#include "client/core/loading/HotfixScripts.h"
#include "client/core/network/Refusal.h"
#include "client/ui/panels/UIManager.h"

void SkeinPanel::SetData()
{
    _hasData = true;
    TryUpdateView();
}

void SkeinPanel::SetStart()
{
    _isStart = true;
    TryUpdateView();
}

void SkeinPanel::SetProtocol()
{
    _hasProtocolSend = true;
    AskForData([this] { HotfixScripts::Step(*this, "SendProtocol", [this] { SendProtocol(); }); });
}

void SkeinPanel::SendProtocol()
{
    _waiting = Waiting(UIWaitingEndType::Never);
}

void SkeinPanel::UpdateAfterProtocol()
{
    DataCame();
    _hasProtocolSend = false;
    TryUpdateView();
}

// --- The servers' data

static Event<>& AskingAnew()
{
    static auto& asking = *new Event<>;
    return asking;
}

void SkeinPanel::AskAnew()
{
    AskingAnew().Raise();
}

void SkeinPanel::OnAskAnew()
{
    if (_ask) AskForData(_ask);
}

void SkeinPanel::OnEnable()
{
    if (_isAsking && _silences > 0) AskForData(_ask);
}

void SkeinPanel::AskForData(std::function<void()> ask)
{
    AskingAnew().Add(this, &SkeinPanel::OnAskAnew);
    _isAsking = true;
    _ask = ask;
    _questions = SocketWorker::Instance()->GetQuestions().Follow(
        [self = Ref(this), number = ++_asked](const qvio::Body& answer) {
            if (self && self->_isAsking && self->_asked == number) self->OnAnswer(answer);
        },
        ask);
}

void SkeinPanel::DataCame()
{
    SocketWorker::Instance()->GetQuestions().Forget(std::exchange(_questions, {}));
    _isAsking = false;
    _hasCome = true;
    _silences = 0;
    _waiting = {};
}

// One that still waits for its data has been refused, or nothing came.
void SkeinPanel::OnAnswer(const qvio::Body& answer)
{
    constexpr int32_t MostSilences = 2;
    if (answer && RefusalIn(answer) == 0) return;
    if (!answer) UIManager::Instance()->OnSilence(_waiting ? "CONNECTING_BUSY" : "");
    _waiting = {};
    if (!_hasCome && (answer || ++_silences == MostSilences)) ShowNothing();
}

void SkeinPanel::ShowNothing()
{
    if (UIManager::Instance()->IsPopup(Owner())) return Close();
    DataCame();
    SetData();
}

void SkeinPanel::TryUpdateView()
{
    if (!_isStart || !_hasData || _hasProtocolSend) return;
    HotfixScripts::Step(*this, "UpdateView", [this] { UpdateView(); });
}

void SkeinPanel::CreateByManager()
{
    HotfixScripts::Step(*this, "OnFirstOpen", [this] { OnFirstOpen(); });
}

void SkeinPanel::OpenByManager()
{
    HotfixScripts::Step(*this, "OnOpen", [this] { OnOpen(); });
}

void SkeinPanel::ReturnToPoolByManager()
{
    _isStart = _hasData = _hasProtocolSend = _isAsking = _hasCome = false;
    _ask = nullptr;
    _waiting = {};
    HotfixScripts::Step(*this, "OnClose", [this] { OnClose(); });
}

void SkeinPanel::Close()
{
    UIManager::Instance()->RemovePopupPanel(&Owner());
}
