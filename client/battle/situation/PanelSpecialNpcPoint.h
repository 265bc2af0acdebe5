#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/client/objects.h"
#include "toolkit/widgets/Loader.h"

#include <functional>

// A special enemy on the situation map. It glows until the player has seen it once.
class PanelSpecialNpcPoint : public SkeinPanel {
public:
    Ref<ui::Loader> GIconLoader;

    using Click = std::function<void(const NpcPosBean& npc)>;
    void SetData(const Shared<NpcPosBean>& npcPosBean, Click onDeatialPopShowClick);

protected:
    void Start() override;
    void UpdateView() override;

private:
    Shared<NpcPosBean> _npcPosBean;
    Click _onDeatialPopShowClick;
};
