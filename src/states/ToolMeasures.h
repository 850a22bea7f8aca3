// The measures that the property bar shows for a kind of shape: those of the selected object, or
// those that the tool in use will draw with.
#pragma once

#include <optional>

#include "document/Recipe.h"

/// Whether that tool of the toolbox is in use.
bool isToolInUse(unsigned command);

/// For rectangles, ellipses, polygons and dimensions. Nothing while neither such an object is
/// selected nor its tool in use.
template <class Measures>
std::optional<Measures> shownMeasures();

/// Changes the selected object as one step, and what its tool draws while that is in use.
template <class Measures>
void setShownMeasures(const Measures& measures);

/// New objects of its kind get the measures of the selected one.
void useMeasuresAsDefaults();
