#include "client/ui/waiting/Ask.h"

#include "client/core/network/Refusal.h"
#include "client/ui/waiting/ErrCodeManager.h"

AskedByPlayer::AskedByPlayer(Ref<const Component> asker, bool readsRefusals, Asking how)
    : _waiting(how == Asking::Seen ? Waiting::For(asker) : Waiting()), _readsRefusals(readsRefusals), _how(how)
{
}

int32_t AskedByPlayer::End(const qvio::Body& answer, bool isAskerThere)
{
    _waiting = {};
    const bool isSeen = _how == Asking::Seen;
    if (!answer) {
        if (_how != Asking::Again) UIManager::Instance()->OnSilence(isSeen && isAskerThere);
        return 0;
    }
    if (ErrCodeManager::TellsOf(answer)) return RefusalIn(answer);
    if (_readsRefusals) return 0;
    if (isSeen) ErrCodeManager::ShowServerError(RefusalIn(answer));
    return RefusalIn(answer);
}
