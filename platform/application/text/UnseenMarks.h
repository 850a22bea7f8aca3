// Small pictures for spaces, tabs and the ends of lines, which are shown but never printed.
#pragma once

#include "document/Node.h"
#include "geometry/Path.h"

class WPrefsApp;

/// Lines on the page, for the kinds that the preferences want.
geometry::Path unseenMarksOf(const document::Node& text, const WPrefsApp& preferences,
                             double smallestSize);
