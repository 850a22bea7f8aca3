// How the lines of an outline end and turn corners, as buttons.
#pragma once

#include <vector>

#include "framework/Fields.h"

std::vector<framework::Field> cornersOfOutline();
std::vector<framework::Field> endsOfOutline();
