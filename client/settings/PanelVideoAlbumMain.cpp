/*
 * Lists the videos of TVideoIndex and plays the chosen one in a WebView, or through UIManager
 * where none can be made. The view is made on the first click, reused for later ones and given up
 * when it closes, so every method that uses it first tests _webView. Once a page has loaded,
 * scripts zoom it and, on a topic page, click through to the videos. Class names and scale come
 * from switches, with defaults here.
 */
#include "client/settings/PanelVideoAlbumMain.h"

#include "client/core/ConfigSets.h"
#include "client/core/GameSwitches.h"
#include "client/core/LocalTime.h"
#include "client/core/Session.h"
#include "client/session/reports/Monitor.h"
#include "client/ui/panels/SkeinTools.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/Lists.h"
#include "config/tables/entry.h"
#include "engine/Log.h"
#include "engine/device/Preferences.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

PANEL(PanelVideoAlbumMain, nodes(GItemList), clicks(OnForwardClick, OnBackClick, OnFinishClick, OnCloseClick));
PANEL(PanelVideoAlbumItem, nodes(GTitleText, GDescText, GIconLoader), clicks(ClickItem));

namespace {

constexpr const char* UserAgent = "Mozilla/5.0 (Windows NT 6.1; WOW64) AppleWebKit/537.36 (KHTML, like Gecko) "
                                  "Chrome/58.0.3029.110 Safari/537.36";

// What the videos' pages are told. The names of classes come from a server: they stay texts.
std::string Quote(const std::string& text)
{
    // JSON quoting also makes a valid script string: a"b becomes "a\"b", so a name cannot end the
    // string early. Letters beyond ASCII are escaped, and broken UTF-8 is replaced where dump
    // would otherwise throw.
    return nlohmann::json(text).dump(-1, ' ', true, nlohmann::json::error_handler_t::replace);
}

std::string ClickAll(const std::string& className)
{
    // The lookup also finds elements that have further classes; the comparison keeps those whose
    // class text is exactly the name. For "tab-item", an element with "tab-item active" is not
    // clicked. Doubled braces are how fmt writes a single one.
    return fmt::format("var x = document.getElementsByClassName({0}); var i;for (i = 0; i < x.length; i++) "
                       "{{if(x[i].className=={0})x[i].click();}}",
                       Quote(className));
}

std::string RemoveAll(const std::string& className)
{
    return fmt::format("var x = document.getElementsByClassName({0});var i;for (i = 0; i < x.length; i++) "
                       "{{if(x[i].parentNode!=null)x[i].parentNode.removeChild(x[i]);}}",
                       Quote(className));
}

std::string ZoomAll(const std::string& className, float zoom)
{
    return fmt::format("var x = document.getElementsByClassName({0});var i;for (i = 0; i < x.length; i++) "
                       "{{if(x[i].className=={0})x[i].style.zoom =\"{1}\"}}",
                       Quote(className), zoom);
}

std::vector<std::string> Names(const char* key, const char* usual)
{
    std::vector<std::string> names = config::Split(GameUtils::Switch(key, std::string(usual)), ';');
    // "a;;b" gives a and b, and an empty switch gives no names at all. A name may hold blanks, as
    // an element's class text does.
    std::erase(names, "");
    return names;
}

float Scale()
{
    constexpr float Usual = 0.75f;
    const float scale = config::ReadFloat(GameUtils::Switch("video_scale", std::string())).value_or(Usual);
    // Text that is no number, zero and negative values all give 0.75. The result must be above
    // zero because CheckNoScaleDiv divides by it.
    return scale > 0 ? scale : Usual;
}

}

void PanelVideoAlbumMain::OnCreate()
{
    // Keeps the day of the month on which this role last opened the album; the role's id in the
    // key keeps several roles on one device apart.
    Preferences::SetInt("OnVideoClick_" + std::to_string(Session::RoleId()), LocalTime().tm_mday);
    Every(1, 3, [this] { CheckNoScaleDiv(); });
}

void PanelVideoAlbumMain::Start()
{
    SkeinTools::SetGListData<PanelVideoAlbumItem>(GItemList, Config<TVideoIndex>()._data,
                                                  [this](auto& item, const VideoIndex& video, int32_t) {
                                                      item.SetData(video, [this](int32_t id) { OnItemClick(id); });
                                                  });
    SetStart();
}

void PanelVideoAlbumMain::OnItemClick(int32_t id)
{
    const VideoIndex* video = Config<TVideoIndex>().Get(id);
    if (!video) return;
    // Remembered for WebViewOnOnPageFinished, which is told only the address but reports the id
    // with it.
    _id = id;
    Monitor::OpenVideoUrl(id, video->url());
    if (!_webView) InitWebView();
    if (_webView)
        _webView->Load(video->url(), UserAgent);
    else
        UIManager::Instance()->ShowWebView(video->url());
}

// Leaves _webView empty where the platform has no view. On closing, the pointer is moved out at
// once, so the next click makes a new view, while the old one is destroyed only in a later
// callback and not inside its own. It travels in a shared_ptr because std::function needs a
// closure that can be copied.
void PanelVideoAlbumMain::InitWebView()
{
    _webView = WebView::Make();
    if (!_webView) return;
    _webView->onPageFinished = [this](const std::string& address) { WebViewOnOnPageFinished(address); };
    // It calls while it still runs.
    _webView->onClosed = [this] { After(0, [closed = std::shared_ptr<WebView>(std::move(_webView))] {}); };
}

void PanelVideoAlbumMain::WebViewOnOnPageFinished(const std::string& address)
{
    if (address.find("/topic/") != address.npos)
        ClickTabs();
    else if (address.find("/watch?") != address.npos)
        Monitor::OpenVideoUrl(_id, address);
    // Each page that loads is a new document, so the zoom has to be set again every time.
    _webView->Run(fmt::format("document.body.style.zoom={};", Scale()), {});
}

// A topic opens on its text: the first click leads to its videos, the second to their list.
void PanelVideoAlbumMain::ClickTabs()
{
    const auto tabs = Names("video_jump", "tab-text fs-14 ls-0 c-pointer;tab-item");
    if (tabs.empty()) return;
    // The rest waits until the first click's script is done. By then the panel or its view may be
    // gone, so both are tested. Unwanted elements are removed before the second click, which
    // happens only if a second name is given.
    _webView->Run(ClickAll(tabs[0]), [self = Ref(this), tabs] {
        if (!self || !self->_webView) return;
        for (const std::string& name : Names("remove_divs", "")) {
            self->_webView->Run(RemoveAll(name), {});
            Log::Info("removeDiv {}", name);
        }
        if (tabs.size() > 1) self->_webView->Run(ClickAll(tabs[1]), {});
    });
}

// Some things keep their size on a page that is zoomed.
void PanelVideoAlbumMain::CheckNoScaleDiv()
{
    if (!_webView) return;
    // The two zooms cancel out: 0.75 for the page times 1 / 0.75 for the element is 1. It is
    // repeated because a page can add such elements after it has loaded.
    for (const std::string& name : Names("video_noScale", "geetest_panel_next"))
        _webView->Run(ZoomAll(name, 1 / Scale()), {});
}

void PanelVideoAlbumMain::OnForwardClick(ui::Event&)
{
    if (_webView) _webView->GoForward();
}

void PanelVideoAlbumMain::OnBackClick(ui::Event&)
{
    if (_webView) _webView->GoBack();
}

void PanelVideoAlbumMain::OnFinishClick(ui::Event&)
{
    if (_webView) _webView->Close();
}

void PanelVideoAlbumMain::OnCloseClick(ui::Event&)
{
    Close();
}

void PanelVideoAlbumItem::SetData(const VideoIndex& row, std::function<void(int32_t id)> callback)
{
    // The row is kept by address, so it must outlive this item. Both fields are set before the
    // base's SetData, as UpdateView reads _video without testing it.
    _video = &row;
    _clicked = std::move(callback);
    SkeinPanel::SetData();
}

void PanelVideoAlbumItem::UpdateView()
{
    GTitleText->SetText(_video->title());
    GDescText->SetText(_video->text());
    GIconLoader->SetUrl(SkeinManager::GetLocalUrl("基础包", _video->icon()));
}

void PanelVideoAlbumItem::ClickItem(ui::Event&)
{
    if (_clicked) _clicked(_video->id);
}
