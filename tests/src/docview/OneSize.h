// Wherever the user reads how large something is, he reads the same.
#pragma once

#include <cmath>

#include "harness/RunningProgram.h"
#include "module/docview/ViewInUse.h"
#include "module/docview/WVGDoc.h"
#include "module/finding/ObjectTest.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"

/// The bar against the panels and a search, for the only object that is selected. Empty when they
/// agree.
inline std::string sizesApart(RunningProgram& program) {
  const WVGDoc& drawing = program.document();
  const document::Version& version = drawing.version();
  const document::Node* const node = drawing.GetSelectionInfo().single();
  if (!node) return {};
  const auto& fields = program.frame().fieldsOf(cmd::objectSize);
  const auto bar = [&](int field) {
    return std::get<framework::NumberField>(fields[std::size_t(field)]).value();
  };
  if (!bar(0) || !bar(1)) return {};
  // Boxes are rounded outwards.
  constexpr double rounding = 4;
  const auto isApart = [&](RealPoint size) {
    return std::abs(size.x - *bar(0)) > rounding || std::abs(size.y - *bar(1)) > rounding;
  };
  const auto told = [](double x, double y) {
    return std::to_string(x) + " x " + std::to_string(y);
  };
  const RealPoint panel = groundOfSelection(drawing).sizeOf(version, {node->id});
  const RealPoint found = finding::sizeOf(version, *node);
  if (isApart(panel)) return told(*bar(0), *bar(1)) + ", in panels " + told(panel.x, panel.y);
  if (isApart(found)) return told(*bar(0), *bar(1)) + ", in a search " + told(found.x, found.y);
  return {};
}
