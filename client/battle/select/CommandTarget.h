#pragma once

#include "engine/object/Component.h"

#include <cstdint>

// Marks on the map what a command aims at, the plainer the further the camera is away.
class BaseCommandTarget : public engine::Component {
protected:
    void Start() override;
    // Of detail, on a layer of the camera.
    virtual int32_t LevelOn(int32_t layer) const { return layer > 2 ? 1 : 0; }

private:
    void OnChangeLayer(int32_t from, int32_t to);
};

class BuildFacilityCommandTarget : public BaseCommandTarget {
protected:
    int32_t LevelOn(int32_t layer) const override { return layer > 1 ? layer - 1 : 0; }
};
