/*
 * Ties an open question to a condition: a component on the question's object asks it with every
 * Update and removes the popup once it is false.
 */
#include "client/ui/boxes/CloseWhenOver.h"

#include "client/ui/boxes/PanelConsumeCrystalDialog.h"
#include "client/ui/boxes/PanelConsumeDialog.h"
#include "client/ui/panels/UIManager.h"
#include "toolkit/stage/Container.h"

class AskedWhile : public Component {
public:
    std::function<bool()> lasts;

    void Update() override
    {
        if (!lasts()) UIManager::Instance()->RemovePopupPanel(&Owner());
    }
};
COMPONENT(AskedWhile);

void CloseWhenOver(std::function<bool()> lasts)
{
    // Looks at the top panel, so the question must be opened just before this call. Under another
    // kind of panel the condition is dropped.
    const Ref<ui::Container> top = UIManager::Instance()->GetTopPanel();
    const Ref<Object> question = top ? top->Owner().Parent() : Ref<Object>();
    const bool isOne = question && (question->Get<PanelConsumeDialog>() || question->Get<PanelConsumeCrystalDialog>());
    if (isOne) question->Add<AskedWhile>()->lasts = std::move(lasts);
}
