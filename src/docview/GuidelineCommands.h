// Making, finding and deleting the guidelines of the page that is shown. Each change is one step.
#pragma once

#include <array>
#include <functional>
#include <optional>

#include "base/Result.h"
#include "colour/Colour.h"
#include "document/Recipe.h"
#include "document/WNodeHandle.h"

class WVGDoc;

/// A guideline as the user tells it: places are counted from the origin of the rulers.
struct GUIDELINE {
  enum class Kind { horizontal, vertical, twoPoints, pointAndAngle };
  Kind kind = Kind::horizontal;
  Point first{};
  /// Of Kind::twoPoints.
  Point second{};
  /// Of Kind::pointAndAngle.
  Angle angle = 0;
  /// Nothing stays selected when it has been added.
  bool deselect = false;
};

enum class GuidelineCommand {
  add = 1,
  remove = 2,
  show = 11,
  hide = 12,
  snapOn = 21,
  snapOff = 22,
  /// All horizontal, all vertical or all slanted ones, as the entry is.
  removeSimilar = 31,
  removeAll = 32,
};

Result ExecuteGuidelineCommand(WVGDoc& document, GuidelineCommand command,
                               const GUIDELINE& entry = {});

/// Refused where the user could neither choose nor move a new one.
Result mayAddGuidelines(const WVGDoc& document);
/// The new guideline becomes the selection.
Result RecordGuideline(WVGDoc& document, const document::GuidelineRecipe& guideline);
Result AddGuideline(WVGDoc& document, const GUIDELINE& entry);
/// The first that lies on the entry's line.
WNodeHandle FindGuideline(const WVGDoc& document, const GUIDELINE& entry);
Result DeleteAllGuidelinesOnPage(WVGDoc& document);

/// New ones get these colours, and so do all that have those of before; who has coloured one by
/// hand keeps it. One step.
Result SetGuidelineColours(WVGDoc& document, const colour::Colour& own,
                           const colour::Colour& preset);

/// Of all pages, and those that lie on each page.
void forEachGuideline(const document::Version& version,
                      const std::function<void(const document::Node& page, const document::Node&,
                                               const document::GuidelineRecipe&)>& look);
/// On the active page.
document::Nodes guidelinesOnPage(const WVGDoc& document);
/// What an entry means; nothing for two points that are one.
std::optional<document::GuidelineRecipe> recipeOf(const WVGDoc& document, const GUIDELINE& entry);
/// From 0 for horizontal ones up to half a turn: a line has no end to point with.
Angle directionOf(const document::GuidelineRecipe& guideline);
/// Whether two lie on one line, as exactly as they can be shown and typed.
bool areAlike(const document::GuidelineRecipe& a, const document::GuidelineRecipe& b);

/// Where a guideline enters and leaves the paper; for one that passes by, a frame twice as large,
/// or four times, and so on.
std::array<Point, 2> IntersectGuidelineWithPaper(const Rect& paper,
                                                 const document::GuidelineRecipe& guideline);
