#pragma once

#include "client/names.h"
#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/role.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct CombatExpression;
}

// The player chooses an emote that everybody sees over a map object. Each costs goods, and the next one has to wait.
class PanelExpressionMain : public SkeinPanel, public OpensWith<MapObjId, int32_t, int32_t> {
public:
    Ref<ui::List> GExpressionList;
    Ref<ui::Loader> GItemLoader;
    Ref<ui::Text> GTimeText, GPromptText;
    void OnUseClick(ui::Event& event);
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(MapObjId object, int32_t level, int32_t weaponType) override;

protected:
    void Start() override;
    void SendProtocol() override;
    void UpdateView() override;

private:
    void OnQueryExpressionRep(const Shared<QueryExpressionRep::Data>& reply);
    void RequestItemInBag();
    void ShowEmotes();
    void RefreshText();

    MapObjId _actorId;
    Shared<QueryExpressionRep::Data> _data;
    int32_t _itemOwnNum = 0;
    const CombatExpression* _chosen = nullptr;
};
