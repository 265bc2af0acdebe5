/*
 * Holds drawing back until a panel has started, has data and waits for no answer; whichever step
 * comes last sets off UpdateView.
 */
#include "client/ui/SkeinPanel.h"

#include "client/ui/UIManager.h"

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
    SendProtocol();
}

void SkeinPanel::SendProtocol()
{
    UIManager::Instance()->BeginWaiting();
}

void SkeinPanel::UpdateAfterProtocol()
{
    UIManager::Instance()->EndWaiting();
    _hasProtocolSend = false;
    TryUpdateView();
}

void SkeinPanel::TryUpdateView()
{
    if (_isStart && _hasData && !_hasProtocolSend) UpdateView();
}

void SkeinPanel::ReturnToPoolByManager()
{
    // Cleared so that a panel used again does not draw before its new data and start.
    _isStart = _hasData = _hasProtocolSend = false;
    OnClose();
}

void SkeinPanel::Close()
{
    UIManager::Instance()->RemovePopupPanel(&Owner());
}
