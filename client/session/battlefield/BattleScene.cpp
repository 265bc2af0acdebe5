/*
 * Keeps the one battlefield scene that the session talks to. Until a scene is set, and after it is
 * taken away, Current gives a NoScene, so callers need no null check before they use it.
 */
#include "client/session/battlefield/BattleScene.h"

#include "client/core/Provided.h"
#include "protocol/messages/common/map.h"
#include "toolkit/stage/Container.h"

namespace {

class NoScene : public BattleScene {
public:
    void Build() override {}
    // Kept although nothing is drawn, so that GetViewParam gives back what was set last.
    void SetViewParam(const ViewParam& given) override { _view = given; }
    ViewParam GetViewParam() override { return _view; }
    // True, so that nobody waits for ground that will never load.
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
    void UpdateCommandsBar(bool) override {}
    // The one answer here that callers must test, since there is no container to give.
    Ref<ui::Container> MainScreen() override { return {}; }

private:
    ViewParam _view;
};

}

BattleScene& BattleScene::Current()
{
    return Provided<BattleScene, NoScene>::Get();
}

void BattleScene::Set(BattleScene* scene)
{
    Provided<BattleScene, NoScene>::Set(scene);
}
