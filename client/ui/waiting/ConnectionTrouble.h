#pragma once

#include "client/names.h"
#include "client/ui/panels/Waiting.h"
#include "engine/object/Component.h"

#include <string>
#include <vector>

class PanelConsumeDialog;

// What the player is told when the servers don't answer, and the way back. UIManager has the doors.
class ConnectionTrouble : public Component {
public:
    static Ref<ConnectionTrouble> Instance() { return instance; }

    // In a battle: reconnect, and log in again after repeated errors. Elsewhere the client starts anew.
    void Show(const std::string& key);
    void ReConnect();

    void OnSilence(bool isTold);

    void LateUpdate() override;

protected:
    void OnCreate() override;

private:
    void TellTooLong(const std::vector<Waiting::TooLong>& ended);
    void EndBattleEntry(const std::string& key);
    void OfferReport();
    bool OffersReLogin();
    Routine AskAgain();

    static Ref<ConnectionTrouble> instance;
    Routine _coroutineReConnect;
    // Lives as long as the player is being told: a box, or the scene that is left because of it.
    Ref<Object> _toldConnectionError;
    int32_t _ConnectionErrorCount = 0;
    double _ConnectionStartTime = 0;
    Ref<PanelConsumeDialog> _toldSilence;
    Routine _askingAgain;
};
