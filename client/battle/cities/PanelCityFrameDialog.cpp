/*
 * Lets the player choose the emblem of the cities among those the reply lists. The reply sets the
 * starting choice, a click on a row changes it locally, and only saving sends it. The window
 * closes once the save is answered.
 */
#include "client/battle/cities/PanelCityFrameDialog.h"

#include "client/battle/cities/PanelCityFrameItem.h"
#include "client/core/ConfigSets.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/waiting/Ask.h"
#include "config/tables/territory.h"
#include "toolkit/widgets/Button.h"

#include <algorithm>

PANEL(PanelCityFrameDialog, nodes(ItemList), clicks(OnSaveClick, OnCloseClick));

static constexpr int32_t None = 0;

void PanelCityFrameDialog::Start()
{
    SetProtocol();
    SetStart();
    // The window needs no data from its opener, so it makes this call itself.
    SetData();
}

void PanelCityFrameDialog::SendProtocol()
{
    AskToShow<OpenCityLogoListReq, OpenCityLogoListRep>(this, {}, &PanelCityFrameDialog::OnOpenCityLogoListRep);
}

void PanelCityFrameDialog::OnOpenCityLogoListRep(const Shared<OpenCityLogoListRep::Data>& reply)
{
    _data = reply;
    _currentIcon = reply->usingCityLogo;
    UpdateAfterProtocol();
}

void PanelCityFrameDialog::UpdateView()
{
    std::vector<const CityLogo*> logos;
    // Ids without a row in the config are left out.
    for (const auto& [id, time] : _data->cityLogo)
        if (const auto* logo = Config<TCityLogo>().Get(id)) logos.push_back(logo);
    // Emblems with flag 1 come first, then the lower sort: flag 1 with sort 9 precedes flag 0 with
    // sort 2. Equal ones keep their order.
    std::ranges::stable_sort(logos, {}, [](const CityLogo* logo) { return std::pair(logo->flag != 1, logo->sort); });
    // Falls back to the first emblem when the current one isn't listed. This has to follow the
    // sort, which decides what is first.
    if (!std::ranges::count(logos, _currentIcon, &CityLogo::id))
        _currentIcon = logos.empty() ? None : logos.front()->id;
    SkeinTools::SetGListData<PanelCityFrameItem>(ItemList, logos, [this](auto& item, const CityLogo* logo, int32_t) {
        item.SetData(*logo, *_data->cityLogo.Get(logo->id), [this, id = logo->id] { _currentIcon = id; });
        item.Panel.template As<ui::Button>()->SetSelected(logo->id == _currentIcon);
    });
}

void PanelCityFrameDialog::OnSaveClick(ui::Event&)
{
    if (!_data || _currentIcon == None) return;
    Ask<SaveCityLogoReq, SaveCityLogoRep>(this, {.iconId = _currentIcon}, [this](const auto&) { Close(); });
}
