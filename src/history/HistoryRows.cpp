#include "module/history/HistoryRows.h"

#include "base/Strings.h"
#include "framework/Commands.h"
#include "module/docview/ViewExtras.h"
#include "module/docview/WVGDoc.h"
#include "names/commands.h"
#include "names/texts/history.h"

namespace {

/// Operations look like the commands that do them.
struct Look {
  int operation;
  UINT command;
};
constexpr Look looks[] = {
    {16, cmd::outlineColour},
    {17, cmd::fillColour},
    {18, cmd::outlineWidth},
    {19, cmd::outlineDialog},
    {22, cmd::nodeTool},
    {48, cmd::moveByValue},
    {49, cmd::scaleByValue},
    {50, cmd::rotateByValue},
    {51, cmd::skewByValue},
    {64, cmd::envelopeTool},
    {72, cmd::extrudeTool},
    {76, cmd::blendTool},
    {82, cmd::contourTool},
    {96, cmd::alignAndDistribute},
    {164, cmd::dropShadowTool},
    {169, cmd::distortTool},
    {243, cmd::horizontalDimensionTool},
    {249, cmd::horizontalDimensionTool},
    {250, cmd::horizontalDimensionTool},
    {293, cmd::brushTool},
    {299, cmd::connectorTool},
    {300, cmd::connectorTool},
    {311, cmd::meshFillTool},
    {328, cmd::textTool},
    {350, cmd::brushTool},
    {353, cmd::horizontalDimensionTool},
    {354, cmd::horizontalDimensionTool},
    {356, cmd::roundAndBevelCorners},
};

std::string iconOf(int operation) {
  const auto look = std::ranges::find(looks, operation, &Look::operation);
  const framework::Command* const command =
      look == std::end(looks) ? nullptr : framework::Commands::all().find(look->command);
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
  std::vector<RowId> rows;
  if (parent != topRow || !history()) return rows;
  WVGDoc& document = *GetActiveVGDoc();
  const RowId last = present() + stepsWithinReach(document, false);
  for (RowId row = present() - stepsWithinReach(document, true); row <= last; ++row) {
    rows.push_back(row);
  }
  return rows;
}

RowCell HistoryRows::cell(RowId row, int) const {
  if (!history()) return {};
  if (row == 0) return {loadString(texts::historyStart), "document-new"};
  const RowId now = present();
  if (row <= now) {
    const std::size_t step = now - row;
    return {history()->GetUndoName(step), iconOf(history()->CanUndoTransaction(step))};
  }
  const std::size_t step = row - now - 1;
  return {.text = history()->GetRedoName(step),
          .icon = iconOf(history()->CanRedoTransaction(step)),
          .isFaint = true};
}
