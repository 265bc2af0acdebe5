/*
 * Asks for a number and hands it to the callback given to SetData. Submitting the field and
 * clicking confirm take the same path, while the close button leaves without calling back.
 */
#include "client/ui/goods/PanelChangeNumDialog.h"

#include "client/ui/goods/GoodsOperateBase.h"

#include <algorithm>

PANEL(PanelChangeNumDialog, nodes(GCountInput), clicks(OnConfirmClick, OnCloseClick));

void PanelChangeNumDialog::SetData(int32_t defaultCount, std::function<void(int32_t)> confirm)
{
    // Both fields are filled before the base is told, as UpdateView reads the number.
    _defaultCount = defaultCount;
    _confirmCallback = std::move(confirm);
    SkeinPanel::SetData();
}

void PanelChangeNumDialog::Start()
{
    GCountInput->onSubmit.Add(this, &PanelChangeNumDialog::OnConfirmClick);
    SetStart();
}

void PanelChangeNumDialog::UpdateView()
{
    GCountInput->SetText(std::to_string(_defaultCount));
}

void PanelChangeNumDialog::OnConfirmClick(ui::Event&)
{
    // Text that is no number gives 0, and so does -5. There is no upper limit here.
    if (_confirmCallback) _confirmCallback(std::max(GoodsOperateBase::ReadNumber(GCountInput), 0));
    Close();
}
