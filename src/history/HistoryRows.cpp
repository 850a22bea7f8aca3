#include "module/history/HistoryRows.h"

#include <numeric>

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
  if (parent != topRow || !history()) return {};
  std::size_t redos = 0;
  while (history()->CanRedoTransaction(redos) != 0) ++redos;
  std::vector<RowId> rows(present() + redos + 1);
  std::iota(rows.begin(), rows.end(), RowId(0));
  return rows;
}

bool HistoryRows::canChoose(RowId row) const {
  if (!history()) return false;
  WVGDoc& document = *GetActiveVGDoc();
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
    const std::size_t step = now - row;
    return {.text = history()->GetUndoName(step),
            .icon = iconOf(history()->CanUndoTransaction(step)),
            .isFaint = !canChoose(row)};
  }
  const std::size_t step = row - now - 1;
  return {.text = history()->GetRedoName(step),
          .icon = iconOf(history()->CanRedoTransaction(step)),
          .isFaint = true};
}
