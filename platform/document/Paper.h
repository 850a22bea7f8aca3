// The paper on which things lie, and from where places on it are counted.
#pragma once

#include "base/Geometry.h"
#include "document/Version.h"

namespace document {

/// That of the page on which an object lies; of the one in use for what lies on every page.
Rect paperOf(const Version& version, const Node& object);

/// The place on a page from which rulers and macros count. It is kept as a distance from the lower
/// left corner, so that it stays there whatever size the page has.
Point zeroOf(const Version& version, const Node& page);
/// On the page in use.
Point zeroOf(const Version& version);
/// Puts it at a place of the page in use.
void setZero(WPrefsDoc& preferences, const Version& version, Point place);

}  // namespace document
