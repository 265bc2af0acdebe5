#include "client/names.h"
#include "engine/object/Object.h"

namespace {

// Marks an asset for those who build bundles.
class AssetsValidator : public Component {};

COMPONENT(AssetsValidator);

}
