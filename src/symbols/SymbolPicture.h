// What a symbol shows, as a small picture for lists.
#pragma once

#include "document/Version.h"
#include "surface/Bitmap.h"

/// As large as it fits into a square of so many pixels; empty for a symbol without objects.
CBitmap pictureOfSymbol(const document::Version& version, document::NodeId definition, int side);
