/*
 * Draws one place of a gift bag and opens the popup for choosing when it is clicked. The page
 * follows from whether the bag is sold out, whether the player may choose here and whether goods
 * are set. The callback isn't called here but handed to the popup together with the bag.
 */
#include "client/events/sales/PanelActivityCustomGiftGoods.h"

#include "client/shop/pay/Catalogue.h"
#include "client/ui/goods/PanelPartGoods.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/shop.h"

PANEL(PanelActivityCustomGiftGoods, nodes(GItemLoader), clicks(OnOpenCustomClick), controllers(state));

void PanelActivityCustomGiftGoods::SetData(const Shared<GemItemBean>& gemItembean, const ShowInfo& shown, bool isCustom,
                                           std::function<void()> savecustomCallback)
{
    _gemItembean = gemItembean;
    _goods = shown;
    _isCustom = isCustom;
    _savecustomCallback = std::move(savecustomCallback);
    SkeinPanel::SetData();
}

void PanelActivityCustomGiftGoods::UpdateView()
{
    const bool isEmpty = _goods.id < 1 || _goods.num < 1;
    const LobbyGiftbag* row = Catalogue::GetGiftBag(*_gemItembean);
    const bool isSold = !row || _gemItembean->buyCount >= row->limitSingleCount;
    // The order decides: sold out beats the rest, and a bag without a table row counts as sold
    // out. With a limit of 2, buyCount 1 goes on to the next tests and 2 gives "sold".
    SetPage("state", isSold ? "sold" : !_isCustom ? "fixed" : isEmpty ? "open" : "chosen");
    GItemLoader->SetVisible(!isEmpty);
    if (!isEmpty) SkeinManager::CreateGLoaderObject<PanelPartGoods>(GItemLoader)->SetData(_goods, isSold || !_isCustom);
}

void PanelActivityCustomGiftGoods::OnOpenCustomClick(ui::Event&)
{
    UIManager::Instance()->OpenPanel("PanelCustomGiftPop", _gemItembean, _savecustomCallback);
}
