#pragma once

#include "client/lobby/main/E_AssemblyEntryState.h"
#include "client/ui/panels/SkeinPanel.h"
#include "protocol/messages/lobby/freefight.h"
#include "toolkit/widgets/List.h"

// The matches that have not begun yet. The role registers for one of them, or cancels.
class PanelAssemblyBattleList : public SkeinPanel {
public:
    Ref<ui::List> GItemList;
    void OnCloseClick(ui::Event&) { Close(); }

    void SetData(E_AssemblyEntryState state, int32_t registerId);
    // For its items.
    void OnRegisterClick(int32_t match);

protected:
    void UpdateView() override;

private:
    enum class RegisterType : int32_t { Register = 1, Cancel = 2 };
    void Send(RegisterType type, int32_t match);

    E_AssemblyEntryState _assemblyEntryState{};
    int32_t _registerId = 0;
};
