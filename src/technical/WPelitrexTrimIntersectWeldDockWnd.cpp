#include "module/technical/WPelitrexTrimIntersectWeldDockWnd.h"

#include <array>

#include "base/Strings.h"
#include "module/app/WVGApp.h"
#include "module/docview/ShapingCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/technical/BoundaryPicking.h"
#include "module/technical/MeasureFields.h"
#include "module/technical/ShapingOptions.h"
#include "names/texts/editing.h"
#include "names/texts/operations.h"
#include "tools/base/Creation.h"

using technical::shapingOptions;
using technical::ShapingOptions;

namespace {

using Operation = WPelitrexTrimIntersectWeldDockWnd::Operation;
using Shaping = IDrawShapingData::Operation;

constexpr UINT applyButton = 1040;
enum Group : int { keeping = 1014, boundary, division };

struct Row {
  TextId name;
  Shaping shaping;
};
/// In the order of the operations' numbers.
constexpr std::array<Row, 8> operations{{{texts::undo1062, Shaping::trim},
                                         {texts::undo1061, Shaping::intersect},
                                         {texts::undo1060, Shaping::weld},
                                         {texts::undo1066, Shaping::trimHidden},
                                         {texts::undo1067, Shaping::trimFront},
                                         {texts::undo1068, Shaping::trimBack},
                                         {texts::undo413, {}},
                                         {texts::undo414, {}}}};

/// Null for operations that ask nothing.
ShapingOptions::Kept* kept() {
  switch (WPelitrexTrimIntersectWeldDockWnd::GetOperation()) {
    case Operation::trim:
      return &shapingOptions().trim;
    case Operation::intersect:
      return &shapingOptions().intersect;
    case Operation::weld:
      return &shapingOptions().weld;
    default:
      return nullptr;
  }
}

panels::SwitchField keepField(bool ShapingOptions::Kept::*part) {
  return {[part]() -> std::optional<bool> { return kept() && kept()->*part; },
          [part](bool on) {
            if (kept()) kept()->*part = on;
          }};
}

Result shape(WVGDoc& document) {
  const Operation operation = WPelitrexTrimIntersectWeldDockWnd::GetOperation();
  if (operation == Operation::boundary) return technical::pickBoundary();
  if (operation == Operation::divide)
    return LogDivideIntoSegments(document, shapingOptions().division);
  IDrawShapingData data = usualShaping(operations[std::size_t(operation)].shaping);
  if (const ShapingOptions::Kept* keeps = kept()) {
    data.keepsSources = keeps->sources;
    data.keepsTarget = keeps->target;
  }
  return RunShapingOnSelection(document, data);
}

}  // namespace

ShapingOptions& technical::shapingOptions() {
  static ShapingOptions options;
  return options;
}

Operation WPelitrexTrimIntersectWeldDockWnd::GetOperation() {
  return Operation(g_pVGApp->GetAppPrefs().GetLastShapingRollupPageUsed());
}

void WPelitrexTrimIntersectWeldDockWnd::SetOperation(Operation operation) {
  g_pVGApp->GetAppPrefs().SetLastShapingRollupPageUsed(static_cast<int>(operation));
}

bool WPelitrexTrimIntersectWeldDockWnd::OnInitDialog() {
  fields_.bind(1013,
               framework::ChoiceField{{},
                                      120,
                                      [] {
                                        std::vector<framework::Choice> choices;
                                        for (const Row& row : operations)
                                          choices.push_back({loadString(row.name), ""});
                                        return choices;
                                      },
                                      [] {
                                        const Row& row = operations[std::size_t(GetOperation())];
                                        return framework::Choice{loadString(row.name), ""};
                                      },
                                      [](std::size_t place) { SetOperation(Operation(place)); }});
  fields_.bind(1000, keepField(&ShapingOptions::Kept::sources));
  fields_.bind(1001, keepField(&ShapingOptions::Kept::target));
  ShapingOptions& options = shapingOptions();
  fields_.bind(1053, technical::switchField(options.isBoundaryInFront));
  fields_.bind(1054, technical::switchField(options.deletesLines));
  constexpr int fewest = 2, most = 360;
  fields_.bind(1084, framework::NumberField{
                         {},
                         84,
                         [] {
                           return NumberFormat{.range = {fewest, most}, .unit = Unit::integer};
                         },
                         [&] { return std::optional(double(shapingOptions().division.count)); },
                         [](double count) {
                           shapingOptions().division.count = static_cast<int>(std::lround(count));
                         }});
  fields_.bind(1085, technical::lengthField(
                         [] { return double(shapingOptions().division.gap); },
                         [](double gap) { shapingOptions().division.gap = toUnit(gap); }, 0));
  fields_.bind(1081, technical::switchField(options.division.combines));
  fields_.bind(1082, technical::switchField(options.division.groups));
  fields_.bind(1083, technical::switchField(options.division.deletesSources));
  Refresh();
  return CDialog::OnInitDialog();
}

void WPelitrexTrimIntersectWeldDockWnd::Refresh() {
  const Operation operation = GetOperation();
  showItem(keeping, kept() != nullptr);
  showItem(boundary, operation == Operation::boundary);
  showItem(division, operation == Operation::divide);
  WVGDoc* document = GetActiveVGDocIfIdle();
  enableItem(applyButton, document && document->TreeMgr()->NumSelected() > 0);
  FieldPanel::Refresh();
}

void WPelitrexTrimIntersectWeldDockWnd::onButton(UINT control) {
  if (control == applyButton) apply();
}

void WPelitrexTrimIntersectWeldDockWnd::apply() {
  WVGDoc* document = GetActiveVGDocIfIdle();
  if (document && document->TreeMgr()->NumSelected() > 0) tools::report(shape(*document));
}
