#pragma once

#include "client/technology/UnitTechs.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

#include <vector>

// A unit type. A tap opens its window, which goes along the units that it stands among.
class PanelTechnologyItem0 : public SkeinPanel {
public:
    Ref<ui::Loader> Icon;
    Ref<ui::Text> Name, Level;

    void SetData(const Shared<UnitTechs::List>& data, const LobbyTechInfo& info,
                 std::vector<const LobbyTechInfo*> techInfoList);

protected:
    void Start() override;
    void UpdateView() override;

private:
    void OnClick(ui::Event& event);

    Shared<UnitTechs::List> _data;
    const LobbyTechInfo* _info = nullptr;
    std::vector<const LobbyTechInfo*> _techInfoList;
};
