/*
 * Gives an effect's object a scale of 1 and a limited life, and tints the materials of the
 * renderers below it.
 */
#include "client/ui/ParticleUIEffect.h"

#include "engine/model/Renderer.h"

COMPONENT(ParticleUIEffect, _duration);

void ParticleUIEffect::Start()
{
    Owner().SetLocalScale(Vector3(1));
    Owner().DestroyAfter(_duration);
}

void ParticleUIEffect::SetColor(Colour colour)
{
    for (const auto& renderer : Owner().GetAllBelow<Renderer>(true))
        if (renderer->OwnMaterial()) renderer->OwnMaterial()->SetMainColour(colour);
}
