// The measures that the property bar shows for a kind of shape: those of the selected object, or
// those that the tool in use will draw with.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "document/CTransactionMgr.h"
#include "document/MeasuringGround.h"
#include "document/Recipe.h"

class WVGDoc;

/// Whether that tool of the toolbox is in use.
bool isToolInUse(unsigned command);

/// For rectangles, ellipses, polygons, dimensions and live shapes. Of several, those of the one
/// chosen last. Nothing while neither such objects alone are selected nor their tool is in use.
template <class Measures>
std::optional<Measures> shownMeasures();

/// The same of all selected objects, found once for each change of them.
template <class Measures>
const std::vector<Measures>& allShownMeasures();
/// What all of them answer; nothing where they differ.
template <class Measures, class Ask>
auto inCommon(const Ask& ask) {
  std::optional<std::invoke_result_t<Ask, const Measures&>> answer;
  for (const Measures& each : allShownMeasures<Measures>()) {
    auto own = ask(each);
    if (answer && *answer != own) return decltype(answer)();
    answer = std::move(own);
  }
  return answer;
}

/// Changes each selected object, all in one step, and what their tool draws while that is in use.
template <class Measures>
void changeShownMeasures(const std::function<void(Measures&)>& change);
/// The same for the selected objects alone.
template <class Measures>
Result changeSelectedMeasures(WVGDoc& document, const std::function<void(Measures&)>& change);
/// Those of an object that has them, with sizes as they are now; and of listed objects, in one
/// step.
template <class Measures>
Measures measuresOf(const ZAdadTransDoc& document, const document::Node& object);
template <class Measures>
Result changeMeasures(const document::Subject& objects,
                      const std::function<void(Measures&)>& change);
/// All of them at once, for a single object.
template <class Measures>
void setShownMeasures(const Measures& measures) {
  changeShownMeasures<Measures>([&](Measures& own) { own = measures; });
}

/// Stretches the selected objects to a size that the user has typed. On a slanting plane rectangles
/// and ellipses become as if they had been drawn so large: turned by 45 degrees there, they could
/// also have been stretched on the page.
Result stretchToSize(WVGDoc& document, const document::MeasuringGround& ground, RealPoint factors,
                     int referencePoint, bool leavesOriginals);

/// Whether those of the selected rectangle have no radius, since it was stretched to one side.
bool areCornersOval();

/// New objects of its kind get the measures of the selected one.
void useMeasuresAsDefaults();
