// A picture beside each entry of a list. It is made when the entry comes into sight, so that a list
// of thousands opens at once.
#pragma once

#include <functional>
#include <string>

#include "surface/Bitmap.h"

/// Only what the picture covers counts: it is shown in the colour of the entry's text.
using ListSample = std::function<CBitmap(const std::string& entry, PixelSize size, double scale)>;
