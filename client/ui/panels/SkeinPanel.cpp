#include "client/ui/panels/SkeinPanel.h"

#include "client/core/loading/HotfixScripts.h"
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
    HotfixScripts::Step(*this, "SendProtocol", [this] { SendProtocol(); });
}

void SkeinPanel::SendProtocol()
{
    _waiting = Waiting(UIWaitingEndType::Close);
}

void SkeinPanel::UpdateAfterProtocol()
{
    _waiting = {};
    UIManager::Instance()->EndWaiting();
    _hasProtocolSend = false;
    TryUpdateView();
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
    _isStart = _hasData = _hasProtocolSend = false;
    _waiting = {};
    HotfixScripts::Step(*this, "OnClose", [this] { OnClose(); });
}

void SkeinPanel::Close()
{
    UIManager::Instance()->RemovePopupPanel(&Owner());
}
