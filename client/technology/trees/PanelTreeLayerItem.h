/*
 * Declares the lobby's item in a tree: a TechItem with a level text and two non-owning pointers,
 * to the trees and to one technology's row.
 */
#pragma once

#include "client/technology/trees/TechItem.h"
#include "toolkit/widgets/Text.h"

class TechTrees;
namespace qv {
struct TechTreesInfo;
}

// A technology of the lobby.
class PanelTreeLayerItem : public TechItem {
public:
    Ref<ui::Text> GLevelText;

    void SetData(const TechTreesInfo& techInfo, const TechTrees& trees, Clicked clicked);

protected:
    void UpdateView() override;

private:
    const TechTrees* _data = nullptr;
    const TechTreesInfo* _techInfo = nullptr;
};
