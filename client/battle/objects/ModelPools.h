#pragma once

#include "client/battle/view/IPresenter.h"
#include "client/names.h"
#include "engine/object/Object.h"

#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace engine {
class Prefab;
}

// Models that objects borrow while they are in view: one pool for each kind, by the model's name.
class ModelPools {
public:
    void Create(Object& scene);
    void Clear();

    // None when there is no such model: the object then shows none.
    Ref<IPresenter> AllocateModel(const Actor& actor);
    void RecycleModel(Ref<IPresenter> presenter);
    // What a building shows in place of itself: ruins, a building site. By a key of the caller's.
    Ref<Object> AllocateStateModel(const std::string& name, const std::string& bundle, const std::string& asset);
    void RecycleStateModel(const std::string& name, Ref<Object> model);
    // A facility fills its squares of the map.
    static void FitSquares(int32_t facility, Object& model);

    // Lets go of what has not been needed for a while, a few at a time.
    void Update();

private:
    struct ModelPool2 {
        std::shared_ptr<Prefab> prefab;
        std::vector<Ref<IPresenter>> parked;
        double releaseTime = 0;

        void SetReleaseCD();
        void TryRelease();
    };

    static std::string GetModelName(const Actor& actor);
    static void FitFacility(const Actor& actor, Object& model);

    // Whatever hangs here is hidden.
    Ref<Object> PoolRoot;
    std::map<std::string, ModelPool2> _modelPools2;
    std::unordered_map<const IPresenter*, ModelPool2*> _usingModel2ModelPool2;
    std::map<std::string, std::vector<Ref<Object>>> _stateModelPools;
};
