/*
 * Gives the capture list its own row type, adding nothing else.
 */
#pragma once

#include "client/battle/troops/ArmyPickerItem.h"

class PanelCaptureItem : public ArmyPickerItem {};
