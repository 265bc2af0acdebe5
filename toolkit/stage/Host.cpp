/*
 * Ties a root container to an object and tells Stage when the host is enabled, disabled, reordered
 * or given a new root.
 */
#include "toolkit/stage/Host.h"

#include "toolkit/stage/Stage.h"

namespace ui {

void Host::Show(Ref<Container> container, Space where)
{
    // Showing the same container again must not destroy it.
    if (root && root != container) root->Destroy();
    root = container;
    space = where;
    if (!container) return;
    container->RemoveFromParent();
    container->Owner().SetParent(&Owner());
    Stage::Mount(*this);
}

void Host::SetDepth(Depth value)
{
    depth = value;
    Stage::Sort();
}

void Host::SetOrder(int value)
{
    order = value;
    Stage::Sort();
}

void Host::OnEnable()
{
    Stage::Add(*this);
}

void Host::OnDisable()
{
    Stage::Remove(*this);
}

}
