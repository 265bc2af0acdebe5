/*
 * Draws a head picture with an optional frame around it, and can load itself into a slot of
 * another window. SetData stores both values and UpdateView turns them into pictures and
 * controller pages.
 */
#include "client/ui/people/PanelCharacterIcon.h"

#include "client/ui/goods/GoodsManager.h"
#include "client/ui/panels/ShowIcon.h"
#include "client/ui/panels/SkeinTools.h"
#include "config/tables/goods.h"

PANEL(PanelCharacterIcon, nodes(Icon, HeadFrame), controllers(Frame_IsShow, Head_IsKnown));

void PanelCharacterIcon::SetData(const std::string& icon, int32_t headFrame)
{
    _icon = icon;
    _headFrame = headFrame;
    SkeinPanel::SetData();
}

void PanelCharacterIcon::UpdateView()
{
    constexpr const char* Anybody = "user";
    // A name without a known picture gets the general one, and the page tells the design which
    // case it is.
    const bool isKnown = SkeinManager::HasIcon(_icon);
    SetPage("Head_IsKnown", isKnown);
    if (isKnown)
        ShowIcon(Icon, _icon);
    else
        Icon->SetIcon(Anybody);
    Panel->GetController("Frame_IsShow")->SetSelectedIndex(_headFrame != 0);
    // Number 0 skips the lookup. A number that finds no item still selects the page with a frame,
    // but has no picture for it.
    const Goods* frame = _headFrame != 0 ? GoodsManager::GetGoods(_headFrame) : nullptr;
    ShowIcon(HeadFrame, frame ? frame->vKey() : "");
}

void SkeinTools::LoadCharacterIcon(Ref<ui::Loader> loader, const std::string& icon, int32_t headFrame)
{
    if (const auto head = SkeinManager::CreateGLoaderObject<PanelCharacterIcon>(loader)) head->SetData(icon, headFrame);
}
