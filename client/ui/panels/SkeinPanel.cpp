/*
 * Draws a panel through TryUpdateView, which SetData, SetStart and UpdateAfterProtocol each call
 * after changing their flag, so whichever comes last does the drawing. The overridable steps go
 * through HotfixScripts::Step, with their name and the C++ method.
 */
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
    // Set before sending, or an answer handled within SendProtocol would clear it too early.
    _hasProtocolSend = true;
    HotfixScripts::Step(*this, "SendProtocol", [this] { SendProtocol(); });
}

void SkeinPanel::UpdateAfterProtocol()
{
    _hasProtocolSend = false;
    TryUpdateView();
}

void SkeinPanel::GoWithout()
{
    if (_isDrawn)
        _hasProtocolSend = false; // what the player sees stays, and can change
    else if (UIManager::Instance()->IsPopup(Owner()))
        Close();
}

void SkeinPanel::TryUpdateView()
{
    if (!_isStart || !_hasData || _hasProtocolSend) return;
    _isDrawn = true;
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
    // Cleared so that the next opening from the cache, which runs Start again, doesn't draw on the
    // flags of the last one.
    _isStart = _hasData = _hasProtocolSend = _isDrawn = false;
    HotfixScripts::Step(*this, "OnClose", [this] { OnClose(); });
}

void SkeinPanel::Close()
{
    UIManager::Instance()->RemovePopupPanel(&Owner());
}
