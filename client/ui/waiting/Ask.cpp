#include "client/ui/waiting/Ask.h"

#include "client/core/network/Refusal.h"
#include "client/ui/waiting/ConnectionTrouble.h"
#include "client/ui/waiting/ErrCodeManager.h"

AskedByPlayer::AskedByPlayer(bool readsRefusals, bool isData) : _readsRefusals(readsRefusals), _isData(isData) {}

void WhenAnswered(Component* owner, std::function<void()> call)
{
    ConnectionTrouble::Instance()->WhenAnswered(owner, std::move(call));
}

int32_t AskedByPlayer::End(const qvio::Body& answer, bool isAskerThere)
{
    _waiting = {};
    if (!answer) {
        const char* told = _isData ? "CONNECTING_BUSY" : "CONNECTING_UNKNOWN";
        UIManager::Instance()->OnSilence(isAskerThere ? told : "");
        return 0;
    }
    if (ErrCodeManager::TellsOf(answer)) return RefusalIn(answer);
    if (_readsRefusals) return 0;
    ErrCodeManager::ShowServerError(RefusalIn(answer));
    return RefusalIn(answer);
}
