#include "client/ui/waiting/Ask.h"

#include "client/core/network/Refusal.h"
#include "client/ui/PlayerState.h"
#include "client/ui/waiting/ErrCodeManager.h"

static bool WaitsFor(Asking how)
{
    return how == Asking::Action || how == Asking::First || how == Asking::Data;
}

static Waiting WaitFor(Ref<const Component> asker, Asking how)
{
    if (how == Asking::Action) {
        ShownData::OnDeed();
        return Waiting::ForDeed();
    }
    if (how == Asking::First) return Waiting::ForData(asker);
    return how == Asking::Data ? Waiting::ForView(asker) : Waiting();
}

AskedByPlayer::AskedByPlayer(Ref<const Component> asker, bool readsRefusals, Asking how)
    : _waiting(WaitFor(asker, how)), _readsRefusals(readsRefusals), _how(how)
{
}

int32_t AskedByPlayer::End(const qvio::Body& answer, bool isAskerThere)
{
    _waiting = {};
    const bool isTold = isAskerThere && WaitsFor(_how);
    if (!answer) {
        UIManager::Instance()->OnSilence(!isTold                  ? ""
                                         : _how == Asking::Action ? "CONNECTING_UNKNOWN"
                                                                  : "CONNECTING_BUSY");
        return 0;
    }
    // Whoever has closed the window meanwhile still sees what has come of it, and what it has cost him.
    if (!isAskerThere && _how == Asking::Action) {
        GameUtils::SynPlayerGem();
        ShownData::AskAnew();
    }
    if (ErrCodeManager::TellsOf(answer)) return RefusalIn(answer);
    if (_readsRefusals) return 0;
    if (WaitsFor(_how)) ErrCodeManager::ShowServerError(RefusalIn(answer));
    return RefusalIn(answer);
}
