#pragma once

#include "client/session/guide/GuidePointer.h"
#include "protocol/messages/common/map.h"
#include "toolkit/widgets/RichText.h"

#include <optional>

namespace qv {
struct GuideEffectTap;
struct GuideMain;
}

// Asks the player to tap something: a node of a panel, or an object on the battlefield.
class PanelGuideTap : public GuidePointer {
public:
    Ref<ui::RichText> TipsText;
    void OnTrrigerAreaClick(ui::Event& event);
    void OnHandClick(ui::Event& event);

    void SetData(const GuideMain& step, Ref<ui::Container> host, std::function<void()> done);

    void Update() override;

protected:
    void UpdateView() override;

private:
    bool FindTarget();
    bool CanAppear() const;
    Ref<ui::Node> FindNode() const;
    std::optional<MapObjId> FindObject() const;
    void FinishedGuideTap();

    const GuideMain* _guideMainConfig = nullptr;
    const GuideEffectTap* _guideEffectTapConfig = nullptr;
    Ref<ui::Container> _showGuideCompoent;
    std::function<void()> _clickCallback;
    Ref<ui::Node> _targetUI;
    std::optional<MapObjId> _targetActor;
    double _findTargetTime = 0; // of the next search
    int32_t _findTargetCount = 0;
    int32_t _protectCount = 0; // taps beside it
};
