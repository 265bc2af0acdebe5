#include "toolkit/stage/Host.h"

#include "toolkit/stage/Stage.h"

namespace ui {

void Host::Show(Ref<ui::Component> component, Space where)
{
    if (root && root != component) root->Destroy();
    root = component;
    space = where;
    if (!component) return;
    component->RemoveFromParent();
    component->Owner().SetParent(&Owner());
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
