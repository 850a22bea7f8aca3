// Where the selected curves begin and end, and how many nodes they have. A place that is typed
// holds for all of them.
#pragma once

#include <vector>

#include "framework/Fields.h"

std::vector<framework::Field> firstNodeOfCurves();
std::vector<framework::Field> lastNodeOfCurves();
std::vector<framework::Field> nodesOfCurves();
