#include "client/session/battlefield/BattleScene.h"

#include "protocol/messages/common/map.h"
#include "toolkit/stage/Component.h"

namespace {

class NoScene : public BattleScene {
public:
    void Build() override {}
    void SetViewParam(const ViewParam& given) override { view = given; }
    ViewParam GetViewParam() override { return view; }
    bool IsTerrainIdle() override { return true; }
    void LookAtLogicPos(const Vector2D&) override {}
    bool IsSpecialCity(const Vector2D&) override { return false; }
    void RequestCameraViewSet() override {}
    void RebuildObjects() override {}
    bool IsPlayingTrip() override { return false; }
    void RequestBuildingStateUpdate() override {}
    void ShowPolicyEffect(const MapObjId&, const Policy&) override {}
    void ShowRefreshPoint(int32_t, const Vector2D&, int64_t) override {}
    void ShowSituation() override {}
    void UpdateCommandsBar() override {}
    Ref<ui::Component> MainScreen() override { return {}; }

private:
    ViewParam view;
};

NoScene none;
BattleScene* current = &none;

}

BattleScene& BattleScene::Current()
{
    return *current;
}

void BattleScene::Set(BattleScene* scene)
{
    current = scene ? scene : &none;
}
