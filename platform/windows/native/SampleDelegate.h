// Draws the entries of a box's list with their samples.
#pragma once

#include "windows/controls/ListSample.h"

class QComboBox;

namespace native {

void showSamples(QComboBox& box, ListSample sample);

}  // namespace native
