/*
 * Keeps the current scene in Provided<GuideScene>: Set stores it and Current fetches it.
 */
#include "client/session/guide/GuideScene.h"

#include "client/core/Provided.h"
#include "toolkit/stage/Container.h"

GuideScene& GuideScene::Current()
{
    return Provided<GuideScene>::Get();
}

void GuideScene::Set(GuideScene* scene)
{
    Provided<GuideScene>::Set(scene);
}
