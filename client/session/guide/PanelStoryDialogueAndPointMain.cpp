#include "client/session/guide/PanelStoryDialogueAndPointMain.h"

#include "client/ui/panels/SkeinManager.h"
#include "config/tables/guide.h"
#include "toolkit/widgets/List.h"

PANEL(PanelStoryDialogueAndPointMain, nodes(Point, LeftIcon, RoleNameText, ContentText), clicks(OnNextClick),
      controllers(position, show), transitions(t0));

void PanelStoryDialogueAndPointMain::SetData(int32_t id, Ref<ui::Container> host, std::function<void()> closed)
{
    _showDialogueList = FindLines<TGuideEffectPointDialogue>(id);
    _showGuideComponent = host;
    _closeCallback = std::move(closed);
    SkeinPanel::SetData();
}

bool PanelStoryDialogueAndPointMain::ShowDialogue(size_t line)
{
    if (line >= _showDialogueList.size()) return false;
    const GuideEffectPointDialogue& row = *_showDialogueList[line];
    Panel->GetController("position")->SetSelectedIndex(row.position);
    Panel->GetController("show")->SetSelectedIndex(row.show);
    ShowSpeaker(row.roleOneImg(), row.roleOneName(), row.dialogue());
    Highlight(row);
    return true;
}

void PanelStoryDialogueAndPointMain::Highlight(const GuideEffectPointDialogue& row)
{
    enum { Whole, Items, FirstItem };
    const Ref<ui::Node> node = SkeinManager::FindNodeById(_showGuideComponent, row.value());
    const Ref<ui::List> list = node.As<ui::List>();
    // Whole needs just the node. The other types need a list with at least one child, which is
    // what makes GetChild(0) below valid.
    Point->SetVisible(node && (row.pointType == Whole || (list && list->CountChildren() > 0)));
    if (!Point->IsVisible()) return;
    Rect around = node->OnStage();
    if (row.pointType == FirstItem) around = list->GetChild(0)->OnStage();
    if (row.pointType == Items) {
        const Vector2 size = list->GetChild(0)->GetSize() * static_cast<float>(list->CountChildren());
        around = {around.x, around.y, size.x, size.y};
    }
    Point->SetSize({around.width, around.height});
    // OnStage gives stage coordinates, while the frame is placed within the panel, hence the
    // conversion.
    Point->SetPlace(Panel->FromStage({around.x, around.y}));
    Panel->GetTransition("t0")->Play();
}
