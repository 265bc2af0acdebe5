/*
 * Declares the album window and the row that shows one video in its list. A row knows only its own
 * video and a callback; a click passes the video's id to the window, which owns the web view and
 * does the playing.
 */
#pragma once

#include "client/settings/WebView.h"
#include "client/ui/panels/SkeinPanel.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/Loader.h"
#include "toolkit/widgets/Text.h"

namespace qv {
struct VideoIndex;
}

// Videos about the game: pages of the web that play over it.
class PanelVideoAlbumMain : public SkeinPanel {
public:
    Ref<ui::List> GItemList;

    void OnForwardClick(ui::Event& event);
    void OnBackClick(ui::Event& event);
    void OnFinishClick(ui::Event& event);
    void OnCloseClick(ui::Event& event);

protected:
    void OnCreate() override;
    void Start() override;

private:
    void OnItemClick(int32_t id);
    void InitWebView();
    void WebViewOnOnPageFinished(const std::string& address);
    void ClickTabs();
    void CheckNoScaleDiv();

    std::unique_ptr<WebView> _webView; // none while no video is open
    // The video clicked last, for reports about pages reached from it.
    int32_t _id = 0;
};

class PanelVideoAlbumItem : public SkeinPanel {
public:
    Ref<ui::Text> GTitleText, GDescText;
    Ref<ui::Loader> GIconLoader;

    void SetData(const VideoIndex& video, std::function<void(int32_t id)> clicked);
    void ClickItem(ui::Event& event);

protected:
    void UpdateView() override;

private:
    // Not owned; it points at the row given to SetData, which must come before UpdateView or a
    // click.
    const VideoIndex* _video = nullptr;
    std::function<void(int32_t)> _clicked;
};
