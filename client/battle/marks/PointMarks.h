#pragma once

#include "client/names.h"
#include "engine/object/Object.h"
#include "engine/object/Signal.h"
#include "protocol/messages/ls/globallist_mark.h"

#include <vector>

// The places that are marked on this battlefield: the player's own, and those of the alliance, which stand on the map.
class PointMarks : public Component {
public:
    // None outside a battle.
    static Ref<PointMarks> Instance() { return _instance; }

    // Without marks before the server's first answer.
    const PointMarkRes::Data& Get() const { return PointMarkResData; }
    // In the order of the list.
    std::vector<Shared<PointMark>> Get(bool isGangMark) const;
    Signal<> OnChange;

    // The player may mark places for the alliance, and take its marks away.
    bool MayEdit() const;
    int32_t CountOwnGangMarks() const;

    // Those on the map. Kept on the device.
    static bool ShowGangMarking();

protected:
    void OnCreate() override;

private:
    void OnSynPointsRes(const PointMarkRes::Data& reply);
    void OnAddPointRes(const PointMarkAddRes::Data& reply);
    void OnRevisePointRes(const PointMarkReviseRes::Data& reply);
    void OnDeletePointRes(const PointMarkDeleteRes::Data& reply);
    void Remove(bool isGangMark, int32_t id);
    void ShowOnMap();

    static Ref<PointMarks> _instance;
    PointMarkRes::Data PointMarkResData;
    Ref<Object> _gangMarkingRoot;
};
