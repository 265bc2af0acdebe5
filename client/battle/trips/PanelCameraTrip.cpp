/*
 * Ends the running camera trip when the player taps its screen.
 */
#include "client/battle/trips/PanelCameraTrip.h"

#include "client/battle/trips/CameraTripManage.h"

PANEL(PanelCameraTrip, clicks(OnSkipClick));

void PanelCameraTrip::OnSkipClick(ui::Event&)
{
    CameraTripManage::Instance()->SkipCameraTrip();
}
