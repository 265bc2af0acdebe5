#pragma once

#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/ls/battlearrange_diplomacy.h"
#include "toolkit/widgets/Button.h"

#include <functional>

// What another alliance asks for, or has answered.
class PanelGangDiplomacyApplyItem : public SkeinPanel {
public:
    Ref<ui::Button> Button1, Button2; // yes, or seen; no
    Ref<ui::Text> Context, Time;
    void OnAgreeClick(ui::Event& event) { Answer(event, true); }
    void OnRefuseClick(ui::Event& event) { Answer(event, false); }

    enum { OPERRATIONTYPE = 1, READTYPE = 2 }; // of a ForeignApplyBean
    using Answered = std::function<void(const Shared<ForeignApplyBean>& apply, bool isAgree)>;
    void SetData(bool mayAnswer, const Shared<ForeignApplyBean>& apply, Answered answered);

    // The words for a change of relation. They are for whoever sends it, for whoever is asked ("Req"), or tell the
    // answer ("Res").
    static std::string GetDipMsg(int32_t from, int32_t to, const std::string& kind);

protected:
    void UpdateView() override;

private:
    void Answer(ui::Event& event, bool isAgree);

    bool _mayAnswer = false;
    Shared<ForeignApplyBean> _apply;
    Answered _answered;
};
