#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/area.h"
#include "protocol/messages/ls/battlefield.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

namespace engine {
enum class Key : uint8_t;
}
namespace qv {
struct Battlefield;
}

// Where a player who has been on the battlefield before, and has no city left, begins again.
class PanelSelectArea : public SkeinPanel {
public:
    Ref<ui::Loader> Map;
    Ref<ui::List> ItemList;
    Ref<ui::Text> UnlockTime;
    void OnConfirmClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

protected:
    void OnCreate() override;
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnAreaCheckRep(const AreaCheckRep::Data& reply);
    void OnAreaJoinRep(const AreaJoinRep::Data& reply);
    void OnQuitBattlefieldRes(const QuitBattlefieldRes::Data& answer);
    void OnNotifyURKicked(const NotifyURKicked::Data& notice);
    void Propose();
    void ShowAreas();
    // The arrow keys lead through the battlefields whose archives lie in "Resources/map".
    void Press(engine::Key key);
    void Preview(const qv::Battlefield& battlefield);

    AreaCheckRep::Data _reply;
    int32_t _area = 1;
    int32_t _preview = 0; // a row of the battlefields
};
