/*
 * Draws a grid of cells into a dragged box, with the numbers of columns and rows from the
 * preferences. GraphPaperTool previews it as plain lines in outline() and creates it in draw()
 * through addGraphPaper(), which makes one group holding a rectangle for each cell. Both take
 * their positions from sideOf(), so preview and result divide the box alike.
 */
#include "tools/graphpaper/GraphPaperTool.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/Dressing.h"
#include "document/preferences/WPrefsApp.h"
#include "names/commands.h"
#include "names/texts/tools.h"
#include "tools/base/BoxTool.h"
#include "tools/base/Creation.h"

namespace {

constexpr tools::ToolId id{.number = 63,
                           .distinct = 0xB9,
                           .command = cmd::graphPaperTool,
                           .cursor = Cursor::cells,
                           .group = cmd::shapeTools,
                           .bar = "Grid of cells",
                           .barName = texts::barCells,
                           .staysWhenAllIsSelected = true};
/// Each of them is an object.
constexpr int mostCells = 250'000;

// Each new Cells reads the preferences again, so a changed setting counts from the next preview or
// drawing on.
struct Cells {
  int columns = tools::preferences().GetGraphPaperColumns();
  int rows = tools::preferences().GetGraphPaperRows();
};

/// Cells share their sides exactly, whatever the size of the whole.
std::int32_t sideOf(std::int32_t whole, int cell, int cells) {
  // Multiplying before dividing spreads the remainder: a whole of 100 in 3 cells has sides at 0,
  // 33, 66 and 100. The product needs 64 bits, since a large box times the cell number can exceed
  // 32.
  return std::int32_t(std::int64_t(whole) * cell / cells);
}

Result checkCells(int columns, int rows) {
  // The limit itself is allowed: 500 by 500 passes, 501 by 500 fails. The product is taken in 64
  // bits so that large counts can't wrap round and pass.
  if (std::int64_t(columns) * rows <= mostCells) return {};
  return Result::failure(filled(loadString(texts::toolsTooManyCells), {std::to_string(mostCells)}));
}

class GraphPaperTool : public tools::BoxTool {
 public:
  GraphPaperTool() : BoxTool(id) {}

 protected:
  geometry::Path outline(std::int32_t width, std::int32_t height) const override {
    const auto [columns, rows] = Cells();
    geometry::Path lines;
    // Both borders are included, so 3 columns and 2 rows take 4 upright and 3 level lines.
    for (int column = 0; column <= columns; ++column) {
      lines.moveTo({sideOf(width, column, columns), 0});
      lines.lineTo({sideOf(width, column, columns), height});
    }
    for (int row = 0; row <= rows; ++row) {
      lines.moveTo({0, sideOf(height, row, rows)});
      lines.lineTo({width, sideOf(height, row, rows)});
    }
    return lines;
  }

  Result draw(CZozivorView& view, const tools::Frame& frame) override {
    const auto [columns, rows] = Cells();
    return tools::createAll(view, [&](document::Draft& draft, const document::Spot& spot) {
      return tools::addGraphPaper(draft, frame, columns, rows, spot);
    });
  }
};

document::Node cellOf(const tools::Frame& frame, int columns, int rows, int column, int row) {
  // The size is the distance to the next side, not the whole divided by the count; rounding
  // therefore leaves no gap or overlap between neighbours.
  const std::int32_t left = sideOf(frame.width, column, columns);
  const std::int32_t bottom = sideOf(frame.height, row, rows);
  const document::RectangleRecipe recipe{sideOf(frame.width, column + 1, columns) - left,
                                         sideOf(frame.height, row + 1, rows) - bottom};
  return tools::shapeOf(document::PathType::rectangle, document::Recipe(recipe),
                        then(Matrix::translation(left, bottom), frame.placement));
}

}  // namespace

Outcome<document::NodeId> tools::addGraphPaper(document::Draft& draft, const Frame& frame,
                                               int columns, int rows, const document::Spot& spot) {
  // Checked before anything is added, so a refusal leaves the draft as it was.
  if (const Result few = checkCells(columns, rows); !few) return few;
  document::Node group;
  group.treeNodeType = document::TreeNodeType::group;
  // The group goes in first because the cells need its id for their spot.
  const document::NodeId whole = draft.add(std::move(group), spot);
  for (int row = 0; row < rows; ++row) {
    for (int column = 0; column < columns; ++column) {
      document::Node node = cellOf(frame, columns, rows, column, row);
      document::dress(node, draft.version());
      draft.add(std::move(node), document::Spot::frontOf(whole));
    }
  }
  return whole;
}

void InitializeGraphPaperTool() {
  tools::registerTool<GraphPaperTool>(id);
}
