// The paper on which a drawing lies: white, with a soft shadow on the desktop.
#pragma once

#include "display/Scene.h"

display::Decoration pageFrame(const Rect& page);
