// What the preferences say of grid and snapping.
#pragma once

#include "document/snapping/SnapFinder.h"

class WPrefsApp2;
class WPrefsDoc;

namespace document {

/// Its lines run through the rulers' zero point on the page in use.
DocumentGrid gridOf(const Version& version);
/// The same on another page: those of other sizes have it elsewhere.
DocumentGrid gridOf(const Version& version, const Node& page);
RealPoint gridStepOf(const WPrefsDoc& drawing);
SnapSettings snapSettings(const WPrefsApp2& program, const Version& version);
/// One kind alone, whatever the switches say, from three times as far.
SnapSettings snapSettingsFor(SnapKind kind, const WPrefsApp2& program, const Version& version);

}  // namespace document
