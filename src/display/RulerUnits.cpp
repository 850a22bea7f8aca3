/*
 * Converts the grid and guideline frequencies when the ruler units change, and rewrites the texts
 * that tell the scale when that changes. Both read the old preferences before they set the new
 * ones. setDrawingScale stores the scale first, then lets ScaleWords find and replace the old
 * wording, all within one step.
 */
#include "module/display/RulerUnits.h"

#include <cmath>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/OneStep.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/DocumentPreferences.h"
#include "document/operations/text/TextLog.h"
#include "module/docview/PresetGuidelines.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/rulers.h"
#include "text/Story.h"
#include "tools/base/Creation.h"

namespace {

/// "1 : 50", "2 : 1" or "1 : 2.5".
std::string textOfScale(double scale) {
  // The larger of the scale and its inverse is written, so the number is at least 1 and only its
  // side changes: 50 gives 1 : 50, and 0.5 gives 2 : 1. The scale must be above 0.
  const std::string one = "1", times = units::format(std::max(scale, 1 / scale), Unit::plain,
                                                     {.decimals = 3, .withName = false});
  const bool isSmaller = scale >= 1;
  return filled(loadString(texts::rulerScale), {isSmaller ? one : times, isSmaller ? times : one});
}

std::string withoutBlanks(std::string words) {
  std::erase(words, ' ');
  return words;
}

/// Directly on a layer, as the fields of a title block.
document::Nodes textsWith(const WVGDoc& document, const ScaleWords& words) {
  const document::Version& version = document.version();
  document::Nodes found;
  const auto look = [&](const document::Node& object) {
    if (document::isText(object) && isFree(version, object, document::toChange) &&
        words.in(*object.details->story))
      found.push_back(document.handle(object));
  };
  std::vector<const document::Node*> pages = version.pages();
  pages.push_back(&version.masterPage());
  for (const document::Node* page : pages) {
    version.forEachChild(*page,
                         [&](const document::Node& layer) { version.forEachChild(layer, look); });
  }
  return found;
}

}  // namespace

ScaleWords::ScaleWords(double before, double now)
    : before_(withoutBlanks(textOfScale(before))), now_(textOfScale(now)) {}

std::shared_ptr<const text::Story> ScaleWords::in(const text::Story& story) const {
  const std::string words = story.text();
  // Blanks don't count in the comparison, so 1:50 and 1 : 50 are both found. The whole text must
  // match; a longer one that contains the scale is left alone.
  if (withoutBlanks(words) != before_) return nullptr;
  // before_ has no blanks, so a difference here means that the text has some: 1:50 becomes 1:100,
  // and 1 : 50 becomes 1 : 100.
  const bool hasBlanks = words != before_;
  return story.replace({0, story.length()}, hasBlanks ? now_ : withoutBlanks(now_)).story;
}

void setRulerUnits(WVGDoc& document, Unit across, Unit down) {
  WPrefsDoc preferences = document.version().preferences();
  setRulerUnits(preferences, across, down);
  // Margins of an inch are others than those of 25 mm.
  tools::report(SetMeasures(document, preferences));
}

void setRulerUnits(WPrefsDoc& preferences, Unit across, Unit down) {
  // Lines are told by how many there are to a unit.
  const auto growth = [](Unit now, Unit before, double dots) {
    // One new unit measured in old ones: from inches to millimetres that is about 0.039, so 4
    // lines an inch become about 0.157 a millimetre.
    return units::convert(1, now, before, Resolution::perKilometre(dots));
  };
  // Both factors need the old units, so they come before the units are set below.
  const double x = growth(across, preferences.GetXRulerUnits(), preferences.GetHPixelResolution());
  const double y = growth(down, preferences.GetYRulerUnits(), preferences.GetVPixelResolution());
  preferences.SetXGridFreq(preferences.GetXGridFreq() * x);
  preferences.SetYGridFreq(preferences.GetYGridFreq() * y);
  preferences.SetHFrequencyForGuidelines(preferences.GetHFrequencyForGuidelines() * x);
  preferences.SetVFrequencyForGuidelines(preferences.GetVFrequencyForGuidelines() * y);
  preferences.SetXRulerUnits(across);
  preferences.SetYRulerUnits(down);
  // Only a drawing with a scale has things in one unit and its paper in another.
  if (preferences.GetWorldScale() == 1) preferences.SetWorldPageUnits(across);
}

Result setDrawingScale(WVGDoc& document, double scale) {
  const double before = document.version().preferences().GetWorldScale();
  if (before == scale) return {};
  return document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(loadString(texts::rulerScaleStep));
    Result set =
        LogPreferences(document, [&](WPrefsDoc& preferences) { preferences.SetWorldScale(scale); });
    // What a title block says of it stays true.
    if (!set) return set;
    const ScaleWords words(before, scale);
    for (const WNodeHandle& text : textsWith(document, words)) {
      // Clones and linked frames have followed already.
      if (const auto now = words.in(*textOf(text)->story())) set = LogTextEdit(text, now);
      // A failed edit ends the loop and is handed to allOrNothing, so that the scale isn't changed
      // without its texts.
      if (!set) break;
    }
    return set;
  });
}
