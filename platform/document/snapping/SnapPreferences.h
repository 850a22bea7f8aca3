// What the preferences say of grid and snapping.
#pragma once

#include "document/snapping/SnapFinder.h"

class WPrefsApp2;
class WPrefsDoc;

namespace document {

DocumentGrid gridOf(const WPrefsDoc& drawing);
SnapSettings snapSettings(const WPrefsApp2& program, const WPrefsDoc& drawing);
/// One kind alone, whatever the switches say, from three times as far.
SnapSettings snapSettingsFor(SnapKind kind, const WPrefsApp2& program, const WPrefsDoc& drawing);

}  // namespace document
