#include "client/ui/boxes/PanelTip.h"

void PanelTip::PlaceAt(const Ref<ui::Container>& target)
{
    if (!target) return;
    const Vector2 size = Bg->GetSize(), room = Panel->GetSize();
    Vector2 place = Panel->FromStage(target->ToStage(target->GetSize() / 2.f));
    if (place.x + size.x > room.x) place.x -= size.x;
    if (place.y + size.y > room.y) place.y -= size.y;
    // One that is higher than the room on either side covers its target. A long target's middle can be off the screen.
    Bg->SetPlace(glm::max(glm::min(place, room - size), Vector2(0)));
}
