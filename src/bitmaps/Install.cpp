// Pictures made of pixels.

#include "document/operations/BitmapEffects.h"
#include "module/bitmaps/BitmapCommands.h"
#include "module/bitmaps/ColourPicking.h"
#include "module/bitmaps/WBitmapFXServices.h"
#include "module/controls/Busy.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"

namespace bitmaps {

namespace {

/// The drawing waits for it; the user sees how far it is, and can stop it.
Result runStoppable(const std::string& title, const std::function<Result(Progress&)>& work) {
  std::optional<WVGDoc::ExclusiveOperation> waiting;
  if (WVGDoc* const drawing = GetActiveVGDoc()) waiting.emplace(*drawing);
  return answerStoppable<Result>(title, work);
}

}  // namespace

void install() {
  document::operations::setLongWork(&runStoppable);
  addCommands<WVGView>(&addBitmapCommands);
  addCommands<WVGView>(&addEffectCommands);
  addCommands<WVGView>(&addMakingCommands);
  installImageFilters();
  WBitmapFXServices::install();
  registerBitmapSection();
  InitializeColourPicking();
  addFields(&registerColourMaskPanel);
}

}  // namespace bitmaps
