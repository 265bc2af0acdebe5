#include "client/session/guide/GuideScene.h"

#include "toolkit/stage/Component.h"

static GuideScene nothing;
static GuideScene* current = &nothing;

GuideScene& GuideScene::Current()
{
    return *current;
}

void GuideScene::Set(GuideScene* scene)
{
    current = scene ? scene : &nothing;
}
