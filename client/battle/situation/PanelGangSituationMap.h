#pragma once

#include "client/battle/situation/TerritoryPicture.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/situation.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

// The battlefield's alliances by their score, and the land that each of them holds, in its own colour.
class PanelGangSituationMap : public SkeinPanel {
public:
    Ref<ui::List> GRankList;
    Ref<ui::Text> GMapNameText, GMapIdText;
    Ref<ui::Loader> GBGLoader, GStituationLoader;

    void Update() override;

protected:
    void Start() override;

private:
    void RequestMap();
    void OnGangSituationMapRes(const GangSituationMapRes::Data& reply);

    TerritoryPicture _picture{Colour{0.2f, 0.2f, 0.2f, 1}};
};
