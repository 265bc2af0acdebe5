#pragma once

#include "client/names.h"
#include "client/ui/boxes/ConsumeData.h"
#include "client/ui/panels/EShowStyle.h"
#include "client/ui/panels/ISkeinPanel.h"
#include "toolkit/widgets/Button.h"
#include "toolkit/widgets/List.h"
#include "toolkit/widgets/RichText.h"

// Asks the player before something is done, and shows what it costs. Opened by UIManager::ShowConsumeDialog.
class PanelConsumeDialog : public Component, public ISkeinPanel {
public:
    Ref<ui::Text> TitleText;
    Ref<ui::RichText> ContentText;
    Ref<ui::Button> PayBtn;
    Ref<ui::Button> ConfirmBtn;
    Ref<ui::Button> CancelBtn;
    Ref<ui::List> GConsumeList;
    void OnConfirmClick(ui::Event& event);
    void OnCancelClick(ui::Event& event);

    // Texts that are empty keep what the design says.
    void Init(const std::string& title, const ui::Argument& content, const std::vector<ConsumeData>& costs,
              EShowStyle style, const std::string& first, const std::string& second, std::function<void()> confirm,
              std::function<void()> cancel);
    // Whoever is asked with a cost gets a no when something else closes the box. This one then says nothing.
    void AnswerByButtonOnly() { _isAnswerByButtonOnly = true; }
    // The second button then leads there and nowhere else: the box still waits for the first one.
    void OfferHelpDesk() { _offersHelpDesk = true; }

protected:
    void OnDestroy() override;

private:
    void ShowCosts(const std::vector<ConsumeData>& costs);
    void Answer(const std::function<void()>& callback);

    std::function<void()> _ConfirmCallback;
    std::function<void()> _CancelCallback;
    bool _isAnswerByButtonOnly = false;
    bool _offersHelpDesk = false;
};
