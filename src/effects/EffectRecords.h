// The effect that bars, dialogs and commands mean: that of the selected object, or what the tool in
// use gives to the next one.
#pragma once

#include "effects/lens/Lens.h"
#include "module/docview/WVGDoc.h"
#include "tools/blend/BlendTool.h"
#include "tools/brush/BrushTool.h"
#include "tools/contour/ContourTool.h"
#include "tools/distort/DistortTool.h"
#include "tools/envelope/EnvelopeTool.h"
#include "tools/extrude/ExtrudeTool.h"
#include "tools/shadow/ShadowTool.h"

/// None when nothing shows such an effect, and its tool is not in use.
template <class Record>
std::optional<Record> shownEffect();

/// Changes it as one step.
template <class Record>
void setShownEffect(const Record& record);

template <class Record, class Change>
void changeShownEffect(Change&& change) {
  auto record = shownEffect<Record>();
  if (!record) return;
  change(*record);
  setShownEffect(*record);
}

/// Whether an object of the selection has the effect.
template <class Record>
bool isEffectSelected();
