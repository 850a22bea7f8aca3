// Guidelines that a drawing makes by itself, on each page by its size: margins, columns, a grid.
// Its preferences say which.
#pragma once

#include <optional>
#include <vector>

#include "document/Recipe.h"
#include "document/Version.h"
#include "document/preferences/WPrefsDoc.h"
#include "print/Printers.h"

class WVGDoc;

/// Those for a paper, without any that would lie on each other. Without margins nobody knows what
/// the printer reaches. Fails where there would be more than anybody can use.
Outcome<std::vector<document::GuidelineRecipe>> presetGuidelines(
    const WPrefsDoc& preferences, const Rect& paper, const std::optional<print::Margins>& margins);

/// New ones in place of the old, as one step. What the user has drawn himself stays, and all that
/// he has made of them where nothing else is asked for than in the version `before`.
Result ApplyPresetGuidelines(WVGDoc& document, const document::Version* before = nullptr);
/// Sets unit, zero point, grid and the like. Where these guides follow, undo takes back both; where
/// they don't, what the user has made of them stays, and it is no step. Fails where there would be
/// too many: the old ones stay then, but the settings are taken.
Result SetMeasures(WVGDoc& document, const WPrefsDoc& wanted);
