/*
 * Colours a burst of sparks and removes it after its duration. BurstOn has UIManager make the
 * effect on a panel, centres it and tints it by quality.
 */
#include "client/ui/effects/ParticleUIEffect.h"

#include "client/ui/panels/UIManager.h"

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

void ParticleUIEffect::BurstOn(const Ref<ui::Container>& panel, int32_t quality)
{
    const Ref<Object> effect = UIManager::CreateEffect("icon_kuosan.prefab", &panel->Owner());
    if (!effect) return;
    // The origin is the panel's upper left corner with y upwards, so a panel of 200 by 100 has its
    // middle at (100, -50).
    effect->SetLocalPosition({panel->GetWidth() / 2, -panel->GetHeight() / 2, 0});
    // At 0 or below the sparks keep the colour of their prefab.
    if (const auto sparks = effect->Get<ParticleUIEffect>(); sparks && quality > 0)
        sparks->SetColor(UIManager::GetQualityColor(quality));
}
