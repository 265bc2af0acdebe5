/*
 * Builds a question box from a title, a text, costs and a button style, and turns whatever ends it
 * into at most one callback. Message boxes and questions with a cost both go through OpenBox,
 * which picks the layer and calls Init. A click leads to Answer, which clears both callbacks, runs
 * the chosen one and removes the box. Removal by other means ends in OnDestroy, which counts as a
 * cancel unless AnswerByButtonOnly was called.
 */
#include "client/ui/boxes/PanelConsumeDialog.h"

#include "client/core/ConfigSets.h"
#include "client/core/Session.h"
#include "client/core/loading/ResourceLoader.h"
#include "client/core/network/SocketWorker.h"
#include "client/core/texts/Localization.h"
#include "client/ui/SessionActions.h"
#include "client/ui/Utility.h"
#include "client/ui/boxes/Confirm.h"
#include "client/ui/panels/FitHeight.h"
#include "client/ui/panels/SkeinManager.h"
#include "client/ui/panels/UIManager.h"
#include "config/tables/goods.h"
#include "engine/device/Device.h"

PANEL(PanelConsumeDialog, nodes(TitleText, ContentText, PayBtn, ConfirmBtn, CancelBtn, GConsumeList),
      clicks(OnConfirmClick, OnCancelClick), controllers(Button_Change, Consume_IsShow));

static constexpr float Highest = 1000;

static void SetIfGiven(ui::Node& node, const std::string& text)
{
    if (!text.empty()) node.SetText(text);
}

void PanelConsumeDialog::Init(const std::string& title, const ui::Argument& content,
                              const std::vector<ConsumeData>& costs, EShowStyle style, const std::string& first,
                              const std::string& second, std::function<void()> confirm, std::function<void()> cancel)
{
    _ConfirmCallback = std::move(confirm);
    _CancelCallback = std::move(cancel);
    SetIfGiven(*TitleText, title);
    ContentText->SetText(ui::RichText::Format("{0}", {content}));
    ShowCosts(costs);
    // The value of the style is the page number, so the order of EShowStyle and the pages of this
    // controller must change together.
    Panel->GetController("Button_Change")->SetSelectedIndex(static_cast<int>(style));
    // The pay style has a button of its own; the other styles share ConfirmBtn. The second text is
    // used for e_confirmAndCancel alone.
    SetIfGiven(style == EShowStyle::e_pay ? *PayBtn : *ConfirmBtn, first);
    if (style == EShowStyle::e_confirmAndCancel) SetIfGiven(*CancelBtn, second);
    FitHeight(Panel, ContentText->GetParent(), Highest, Panel->GetHeight());
}

static void ShowCost(ui::Label& line, const ConsumeData& cost)
{
    // A type below 1 is time, and its count is in seconds. Time has no goods entry, hence no icon,
    // and IsLacking is false for it, so it isn't red.
    const bool isTime = cost.GoodType < 1;
    line.GetController("Contr_ConsumeType")->SetSelectedIndex(!isTime);
    line.GetController("IsRed")->SetSelectedIndex(cost.IsLacking());
    line.SetText(isTime ? Utility::SecondsToTimeLeftString(cost.ConsumeCount) : std::to_string(cost.ConsumeCount));
    const Goods* goods = isTime ? nullptr : Config<TGoods>().Get(cost.GoodType);
    // Goods that the config doesn't know still show their count, but get no icon here.
    if (!goods) return;
    constexpr int32_t Currencies = 2;
    const char* package = goods->goodsType == Currencies ? "基础包" : SkeinManager::Icons;
    line.SetIcon(SkeinManager::GetLocalUrl(package, goods->icon()));
}

void PanelConsumeDialog::ShowCosts(const std::vector<ConsumeData>& costs)
{
    Panel->GetController("Consume_IsShow")->SetSelectedIndex(!costs.empty());
    GConsumeList->ReturnItems();
    for (const ConsumeData& cost : costs)
        ShowCost(*GConsumeList->AddItem().As<ui::Label>(), cost);
}

void PanelConsumeDialog::OnConfirmClick(ui::Event&)
{
    Answer(_ConfirmCallback);
}

// Also the device's back key: where there is one button only, it means that one.
void PanelConsumeDialog::OnCancelClick(ui::Event&)
{
    // Returns without an answer: both callbacks stay set and the box stays open.
    if (_offersHelpDesk) return SessionActions::Current().ShowContactUs();
    const bool isOnlyOne = Panel->GetController("Button_Change")->GetSelectedIndex() == int(EShowStyle::e_confirm);
    Answer(isOnlyOne ? _ConfirmCallback : _CancelCallback);
}

// Answered before it calls back: the callback may close all windows, this one too.
void PanelConsumeDialog::Answer(const std::function<void()>& callback)
{
    const Ref<Object> self = &Owner();
    // A copy, because the parameter refers to one of the two members that the next line clears.
    const std::function<void()> answer = callback;
    // With both empty, a second click calls nothing, and OnDestroy doesn't add a cancel to an
    // answer already given.
    _ConfirmCallback = _CancelCallback = nullptr;
    if (answer) RunStep(answer);
    // Uses the local reference, since the callback may have destroyed this component.
    UIManager::Instance()->RemovePopupPanel(self);
}

void PanelConsumeDialog::OnDestroy()
{
    // Emptied before the call, so that a cancel which leads back here doesn't run twice.
    const auto cancel = std::exchange(_CancelCallback, nullptr);
    if (cancel && !_isAnswerByButtonOnly) cancel();
}

// --- Its doors

void UIManager::ShowMessageBox(const std::string& title, const ui::Argument& text, const std::string& first,
                               const std::string& second, MessageBoxDelegate close)
{
    OpenMessageBox(title, text, first, second, std::move(close));
}

// A build may lack some page. Without a browser the player reads where it is.
void UIManager::ShowWebView(const std::string& url)
{
    if (url.empty()) return Tell("NO_PAGE");
    // If the browser doesn't open, only an address that starts with "http" goes on to be shown as
    // text; others end here silently.
    if (Device::Browse(url) || !url.starts_with("http")) return;
    ShowMessageBox(Localization::Get("NO_BROWSER"), url, Localization::Get("MESSAGEBOX_YES"), {}, {});
}

void UIManager::ShowConsumeDialog(const std::string& title, const ui::Argument& content,
                                  const std::vector<ConsumeData>& costs, EShowStyle style, const std::string& first,
                                  const std::string& second, std::function<void()> confirm,
                                  std::function<void()> cancel)
{
    OpenBox(title, content, costs, style, first, second, std::move(confirm), std::move(cancel));
}

Ref<PanelConsumeDialog> UIManager::OpenMessageBox(const std::string& title, const ui::Argument& text,
                                                  const std::string& first, const std::string& second,
                                                  MessageBoxDelegate close)
{
    // Binds a button's number into a call without arguments, as Init wants them: 0 for the first
    // button, 1 for the second.
    const auto answer = [close](int32_t index) {
        return [close, index] {
            if (close) close(index);
        };
    };
    // Help takes the place of a missing second button, so a box with two answers doesn't get it.
    // It also needs a player who isn't logged in, a known server address and a contact page.
    const bool offersHelp = second.empty() && !Session::IsLogined() && !SocketWorker::_ServerIP.empty() &&
                            SessionActions::Current().HasContactUs();
    const std::string other = offersHelp ? Localization::Get("CHAT_CHANNEL_CONTACT_US") : second;
    // The help text counts as a second button here, so such a box gets the two-button style
    // although it has one answer.
    const Ref<PanelConsumeDialog> box =
        OpenBox(title, text, {}, other.empty() ? EShowStyle::e_confirm : EShowStyle::e_confirmAndCancel, first, other,
                answer(0), answer(1));
    if (box) box->AnswerByButtonOnly();
    if (box && offersHelp) box->OfferHelpDesk();
    return box;
}

Ref<PanelConsumeDialog> UIManager::OpenBox(const std::string& title, const ui::Argument& content,
                                           const std::vector<ConsumeData>& costs, EShowStyle style,
                                           const std::string& first, const std::string& second,
                                           std::function<void()> confirm, std::function<void()> cancel)
{
    // What goes wrong before everything is loaded stands over the loading screen, by itself.
    const Ref<PanelConsumeDialog> dialog =
        ResourceLoader::IsReady()
            ? AddPopupPanel<PanelConsumeDialog>()
            : SkeinManager::OpenPanelByScriptName<PanelConsumeDialog>(ui::Depth::Loading, GetMaxOrder());
    // Without a dialog both callbacks are dropped uncalled; the caller that gets a reference can
    // see it is null.
    if (dialog) dialog->Init(title, content, costs, style, first, second, std::move(confirm), std::move(cancel));
    return dialog;
}
