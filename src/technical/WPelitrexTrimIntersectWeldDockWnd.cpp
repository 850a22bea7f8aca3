/*
 * Runs the panel that shapes the selected objects: the user chooses one of eight operations, sets
 * the options that go with it and presses one button. The choice is a number in the application's
 * preferences, and row() turns it into a table entry with name, icon, command and button text, so
 * the methods ask row() afresh. Options live in one static object that the fields write and the
 * divide command reads. The button sends its command through the main window, while
 * addShapingCommands supplies the enabling test for two of the commands and the work of one.
 */
#include "module/technical/WPelitrexTrimIntersectWeldDockWnd.h"

#include <array>

#include "base/Strings.h"
#include "document/operations/shapes/Boundary.h"
#include "framework/Commands.h"
#include "module/app/WVGApp.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/ShapingCommands.h"
#include "module/docview/ViewInUse.h"
#include "module/frame/CommandGates.h"
#include "module/states/ShapingPick.h"
#include "module/technical/MeasureFields.h"
#include "module/technical/ShapingOptions.h"
#include "names/commands.h"
#include "names/texts/editing.h"
#include "names/texts/operations.h"
#include "names/texts/technical.h"
#include "tools/base/Creation.h"

using technical::shapingOptions;
using technical::ShapingOptions;
namespace ui = dialogs::Shaping;

namespace {

using Operation = WPelitrexTrimIntersectWeldDockWnd::Operation;
using Kind = IDrawShapingData::Kind;

struct Row {
  TextId name;
  /// Its icon in the menus shows what it does.
  UINT page;
  /// What the panel's button sends.
  UINT command;
  TextId button;
  // Set for trim, intersect and weld alone. It selects the keep switches and decides which hint
  // about the next click is shown.
  std::optional<Kind> shaping = {};
};
/// In the order of the operations' numbers.
constexpr std::array<Row, 8> operations{{
    {texts::undo1062, cmd::trim, cmd::trimClickedObject, texts::shapingPickTarget, Kind::trim},
    {texts::undo1061, cmd::intersect, cmd::intersectWithClickedObject, texts::shapingPickTarget,
     Kind::intersect},
    {texts::undo1060, cmd::weld, cmd::weldToClickedObject, texts::shapingPickTarget, Kind::weld},
    {texts::undo1066, cmd::trimHiddenParts, cmd::trimHiddenPartsAtOnce, texts::transformApply},
    {texts::undo1067, cmd::trimFrontObject, cmd::trimFrontObjectAtOnce, texts::transformApply},
    {texts::undo1068, cmd::trimBackObject, cmd::trimBackObjectAtOnce, texts::transformApply},
    {texts::undo413, cmd::drawBoundary, cmd::outlineClickedArea, texts::shapingPickArea},
    {texts::undo414, cmd::divideIntoSegments, cmd::divideAtOnce, texts::transformApply},
}};

/// In the order of the list.
constexpr Operation listed[] = {Operation::boundary,  Operation::weld,       Operation::trim,
                                Operation::intersect, Operation::trimHidden, Operation::divide,
                                Operation::trimFront, Operation::trimBack};

const Row& row() {
  // The operation's number is the index, so the enum and the table must change together: boundary
  // is number 6 and finds the entry with cmd::outlineClickedArea.
  return operations[std::size_t(WPelitrexTrimIntersectWeldDockWnd::GetOperation())];
}

framework::Choice choiceOf(const Row& row) {
  // A page that is not among the commands leaves the choice with its name and an empty icon.
  const framework::Command* page = framework::Commands::all().find(row.page);
  return {loadString(row.name), page ? page->icon : ""};
}

/// Null for operations that ask nothing.
ShapingKeeps* kept() {
  return row().shaping ? shapingKeeps(*row().shaping) : nullptr;
}

// The field asks kept() at each call and holds no pointer, because the operation can change while
// the panel is open. Without keeps it shows no value and drops what is set.
panels::SwitchField keepField(bool ShapingKeeps::*part) {
  return {[part]() -> std::optional<bool> { return kept() && kept()->*part; },
          [part](bool on) {
            if (kept()) kept()->*part = on;
          }};
}

template <bool (*isSuitable)(WNodeHandle)>
void updateForSome(WVGDoc& document, CCmdUI& ui) {
  // One fitting node is enough to enable the command; the rest of the selection may be unsuitable.
  ui.Enable(selection::any(document, [&](const document::Version&, const document::Node& node) {
    return isSuitable(document.handle(node));
  }));
}

}  // namespace

ShapingOptions& technical::shapingOptions() {
  // Made at the first call and kept until the program ends, so the options outlast the panel and
  // the divide command sees what was set there.
  static ShapingOptions options;
  return options;
}

Operation WPelitrexTrimIntersectWeldDockWnd::GetOperation() {
  return Operation(g_pVGApp->GetAppPrefs().GetLastShapingRollupPageUsed());
}

void WPelitrexTrimIntersectWeldDockWnd::SetOperation(Operation operation) {
  g_pVGApp->GetAppPrefs().SetLastShapingRollupPageUsed(static_cast<int>(operation));
  // row() reads the number stored just above. Called before that, it would still name the previous
  // operation's command.
  endShapingPickBut(row().command);
}

bool WPelitrexTrimIntersectWeldDockWnd::OnInitDialog() {
  // The list has an order of its own, so a chosen place goes through listed and is not the
  // operation's number: place 1 is weld, which is operation 2.
  fields_.bind(ui::operation, framework::ChoiceField{
                                  {},
                                  120,
                                  [] {
                                    std::vector<framework::Choice> choices;
                                    for (const Operation each : listed)
                                      choices.push_back(choiceOf(operations[std::size_t(each)]));
                                    return choices;
                                  },
                                  [] { return choiceOf(row()); },
                                  [](std::size_t place) { SetOperation(listed[place]); }});
  fields_.bind(ui::keepSources, keepField(&ShapingKeeps::sources));
  fields_.bind(ui::keepTarget, keepField(&ShapingKeeps::target));
  ShapingOptions& options = shapingOptions();
  fields_.bind(ui::inFront, technical::switchField(options.isBoundaryInFront));
  fields_.bind(ui::deleteLines, technical::switchField(options.deletesLines));
  // Being constexpr, these can be read by the lambda below without a capture, even after this
  // method has returned.
  constexpr int fewest = 2, most = 360;
  fields_.bind(ui::segments,
               framework::NumberField{
                   {},
                   84,
                   [] {
                     return NumberFormat{.range = {fewest, most}, .unit = Unit::integer};
                   },
                   [&] { return std::optional(double(shapingOptions().division.count)); },
                   [](double count) {
                     // Rounded and not cut, so that 6.9999 becomes 7 segments and not 6.
                     shapingOptions().division.count = static_cast<int>(std::lround(count));
                   }});
  fields_.bind(ui::gap, technical::lengthField(
                            [] { return double(shapingOptions().division.gap); },
                            [](double gap) { shapingOptions().division.gap = toUnit(gap); }, 0));
  fields_.bind(ui::combine, technical::switchField(options.division.combines));
  fields_.bind(ui::groupAll, technical::switchField(options.division.groups));
  fields_.bind(ui::deleteShapes, technical::switchField(options.division.deletesSources));
  Refresh();
  return CDialog::OnInitDialog();
}

void WPelitrexTrimIntersectWeldDockWnd::Refresh() {
  const Operation operation = GetOperation();
  showItem(ui::keeping, kept() != nullptr);
  showItem(ui::boundary, operation == Operation::boundary);
  showItem(ui::division, operation == Operation::divide);
  WVGDoc* document = GetActiveVGDocIfIdle();
  SetDlgItemText(ui::apply, loadString(row().button));
  const bool picksTarget = row().shaping.has_value();
  // Three cases: with a target to pick the hint asks for the target, for boundary it asks for an
  // area, and for the others it is hidden, whatever its text.
  showItem(ui::nextClick, picksTarget || operation == Operation::boundary);
  SetDlgItemText(ui::nextClick, loadString(picksTarget ? texts::shapingNextNamesTarget
                                                       : texts::shapingNextNamesArea));
  // The panel asks for the state of the command itself and makes no test of its own. Without an
  // idle document the button stays off.
  enableItem(ui::apply, document && CmdUIEnabled(*document, row().command));
  FieldPanel::Refresh();
}

void WPelitrexTrimIntersectWeldDockWnd::onButton(UINT control) {
  if (control == ui::apply) apply();
}

void WPelitrexTrimIntersectWeldDockWnd::apply() {
  WVGDoc* document = GetActiveVGDocIfIdle();
  // Asked again, because the document or the selection may have changed since the last Refresh.
  if (!document || !CmdUIEnabled(*document, row().command)) return;
  // SendMessage returns only when the command has been handled, so the return to the drawing comes
  // after it.
  AfxGetMainWnd()->SendMessage(WM_COMMAND, row().command);
  returnToDrawing();
}

void technical::addShapingCommands(DocumentCommands& map) {
  map.update(cmd::outlineClickedArea, &updateForSome<&IsNodeUsableForBoundary>)
      .update(cmd::divideAtOnce, &updateForSome<&IsNodeDivisible>)
      .command(cmd::divideAtOnce, [](WVGDoc& document) {
        // A copy: the plane belongs to this one run and must not end up in the shared options.
        IDrawDivisionData division = shapingOptions().division;
        division.planeInUse = planeInUse(document);
        tools::report(LogDivideIntoSegments(document, division).result());
      });
}
