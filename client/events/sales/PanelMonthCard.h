#pragma once

#include "client/ui/panels/OpensWith.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/pay.h"
#include "toolkit/widgets/List.h"

// Month cards: a reward at once, and one for each day of the next month.
class PanelMonthCard : public SkeinPanel, public OpensWith<Shared<GetMonthcardListRep::Data>> {
public:
    Ref<ui::List> ItemList;

    // As the events hub knows them.
    void SetData(Shared<GetMonthcardListRep::Data> reply) override;

protected:
    void Start() override;
    void UpdateView() override;

private:
    // Red for as long as a card has a reward for today.
    void ShowPoint();

    Shared<GetMonthcardListRep::Data> _known;
};
