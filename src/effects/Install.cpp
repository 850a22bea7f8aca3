// Live effects: blends, contours, extrusions and others that follow the objects they are made of.

#include "module/effects/EffectCopies.h"
#include "module/effects/Effects.h"
#include "module/effects/LensPanel.h"
#include "module/frame/PropertyFields.h"
#include "tools/blend/BlendTool.h"
#include "tools/brush/BrushTool.h"
#include "tools/contour/ContourTool.h"
#include "tools/distort/DistortTool.h"
#include "tools/envelope/EnvelopeTool.h"
#include "tools/extrude/ExtrudeTool.h"
#include "tools/lens/LensViewPoint.h"
#include "tools/perspective/PerspectiveTool.h"
#include "tools/shadow/ShadowTool.h"
#include "tools/transparency/TransparencyTool.h"

namespace effects {

void install() {
  InitializeBlendTool();
  InitializeContourTool();
  InitializeExtrudeTool();
  InitializeDistortTool();
  InitializeEnvelopeTool();
  InitializePerspectiveTool();
  InitializeShadowTool();
  InitializeTransparencyTool();
  InitializeBrushTool();
  InitializeLensViewPoint();
  addCommands<WVGDoc>(&addEffectCommands);
  addCommands<WVGDoc>(&addBlendCommands);
  addBlendPathPicking();
  addEffectCopies();
  addFields(&registerEffectFields);
  addFields(&registerLensPanel);
  registerEffectSections();
}

}  // namespace effects
