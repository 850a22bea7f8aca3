// What ranges do to the look of their shapes.
#include "document/Clones.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/shapes/Curves.h"
#include "module/automation/coVGShapeRange.h"
#include "module/docview/WVGDoc.h"

void coVGShapeRange::applyNoFill() {
  applyFill(WFillHandle(fills::Fill()));
}
void coVGShapeRange::applyUniformFill(ComPtr<coVGColor> colour) {
  if (!colour) throw com::Error(E_INVALIDARG);
  applyFill(WFillHandle(fills::Fill(colour->colour())));
}
void coVGShapeRange::applyFillOf(ComPtr<coVGFill> fill) {
  if (subject().empty()) return;
  if (!fill) throw com::Error(E_INVALIDARG);
  applyFill(WFillHandle(fill->fill()));
}

void coVGShapeRange::restoreCloneLinks(int parts) {
  for (const WNodeHandle& object : subject()) {
    const document::Node& node = *document().version().find(object.GetStaticID());
    if (masterOf(node) == document::noNode) com::fail(E_FAIL, "automation.not-clones");
  }
  const auto has = [parts](int bit) { return bool(parts & bit); };
  change([&](const document::Subject& objects) {
    return LogCloneRevertToMaster(objects, {has(1), has(2), has(4), has(8), has(16)});
  });
}

ComPtr<coVGShapeRange> coVGShapeRange::convertOutlineToObject() {
  return rangeOf(command([](WVGDoc& document) { return LogOutlineToObject(document); }));
}

std::vector<com::Row> coVGShapeRange::rangeLookRows() {
  using R = coVGShapeRange;
  using com::method;
  return {
      method("Lock", &R::setLock<true>),
      method("Unlock", &R::setLock<false>),
      method("SetDisplayFlag", &R::setMark, "Value"),
      method("ApplyNoFill", &R::applyNoFill),
      method("ApplyUniformFill", &R::applyUniformFill, "Color"),
      method("ApplyFill", &R::applyFillOf, "Fill"),
      method("RestoreCloneLinks", &R::restoreCloneLinks, "Flags=31"),
      method("ConvertOutlineToObject", &R::convertOutlineToObject),
  };
}
