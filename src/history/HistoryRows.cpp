/*
 * Presents the history of the active drawing as a flat list. Row 0 is the beginning and row n the
 * state after n steps, so a row's number is the count of undos that stand behind it. present() is
 * the border: rows up to it are read as undo steps, rows above it as redo steps, and cell() and
 * canChoose() turn a row into a step by its distance from there. Nothing is kept between calls;
 * each asks the active document anew.
 */
#include "module/history/HistoryRows.h"

#include <numeric>

#include "base/Strings.h"
#include "framework/Commands.h"
#include "module/docview/ViewExtras.h"
#include "module/docview/WVGDoc.h"
#include "names/commands.h"
#include "names/texts/history.h"

using document::Operation;

namespace {

/// Operations look like the commands that do them.
struct Look {
  Operation operation;
  UINT command;
};
constexpr Look looks[] = {
    {Operation::outlineColour, cmd::outlineColour},
    {Operation::fill, cmd::fillColour},
    {Operation::outlineWidth, cmd::outlineWidth},
    {Operation::outline, cmd::outlineDialog},
    {Operation::editCurve, cmd::nodeTool},
    {Operation::move, cmd::moveByValue},
    {Operation::moveTo, cmd::moveByValue},
    {Operation::stretch, cmd::scaleByValue},
    {Operation::stretchTo, cmd::scaleByValue},
    {Operation::rotate, cmd::rotateByValue},
    {Operation::skew, cmd::skewByValue},
    {Operation::envelope, cmd::envelopeTool},
    {Operation::extrude, cmd::extrudeTool},
    {Operation::blend, cmd::blendTool},
    {Operation::contour, cmd::contourTool},
    {Operation::align, cmd::alignAndDistribute},
    {Operation::dropShadow, cmd::dropShadowTool},
    {Operation::distortion, cmd::distortTool},
    {Operation::noteDimension, cmd::horizontalDimensionTool},
    {Operation::createDimension, cmd::horizontalDimensionTool},
    {Operation::brush, cmd::brushTool},
    {Operation::retieConnector, cmd::connectorTool},
    {Operation::tieConnector, cmd::connectorTool},
    {Operation::meshFill, cmd::meshFillTool},
    {Operation::type, cmd::textTool},
    {Operation::dimension, cmd::horizontalDimensionTool},
    {Operation::cutCorners, cmd::roundAndBevelCorners},
};

std::string iconOf(Operation operation) {
  const auto look = std::ranges::find(looks, operation, &Look::operation);
  const framework::Command* const command =
      look == std::end(looks) ? nullptr : framework::Commands::all().find(look->command);
  // Operations that the table lacks, and commands that aren't found, share this general icon.
  return command ? command->icon : "document-edit";
}

const CTransactionMgr* history() {
  WVGDoc* const document = GetActiveVGDoc();
  return document ? document->GetTransactionMgr() : nullptr;
}

}  // namespace

RowId HistoryRows::present() {
  return history() ? history()->GetNumUndos() : topRow;
}

std::vector<RowId> HistoryRows::rowsIn(RowId parent) const {
  // The list is flat: only the root has rows below it.
  if (parent != topRow || !history()) return {};
  std::size_t redos = 0;
  while (history()->CanRedoTransaction(redos)) ++redos;
  // One more than the steps, for the beginning: 3 undos and 2 redos give rows 0 to 5.
  std::vector<RowId> rows(present() + redos + 1);
  std::iota(rows.begin(), rows.end(), RowId(0));
  return rows;
}

bool HistoryRows::canChoose(RowId row) const {
  if (!history()) return false;
  WVGDoc& document = *GetActiveVGDoc();
  // The distance is what counts. With 5 steps done, row 3 needs 2 undos and row 7 needs 2 redos,
  // while row 5 needs none.
  return row <= present() ? present() - row <= stepsWithinReach(document, true)
                          : row - present() <= stepsWithinReach(document, false);
}

RowCell HistoryRows::cell(RowId row, int) const {
  if (!history()) return {};
  if (row == 0)
    return {.text = loadString(texts::historyStart),
            .icon = "document-new",
            .isFaint = !canChoose(row)};
  const RowId now = present();
  if (row <= now) {
    // Step 0 is the latest one: with 5 steps done, row 5 shows undo 0 and row 1 shows undo 4.
    const std::size_t step = now - row;
    return {.text = history()->GetUndoName(step),
            .icon = iconOf(*history()->CanUndoTransaction(step)),
            .isFaint = !canChoose(row)};
  }
  // The first row after the present is redo 0, hence the 1 that is taken off.
  const std::size_t step = row - now - 1;
  return {.text = history()->GetRedoName(step),
          .icon = iconOf(*history()->CanRedoTransaction(step)),
          .isFaint = true};
}
