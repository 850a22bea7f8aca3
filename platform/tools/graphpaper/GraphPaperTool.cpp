#include "tools/graphpaper/GraphPaperTool.h"

#include "fills/Outline.h"
#include "tools/base/BoxTool.h"
#include "tools/base/Creation.h"

namespace {

constexpr tools::ToolId id{.number = 63, .distinct = 0xB9, .command = 37680};
constexpr int columns = 4;
constexpr int rows = 3;

/// Cells share their sides exactly, whatever the size of the whole.
std::int32_t sideOf(std::int32_t whole, int cell, int cells) {
  return std::int32_t(std::int64_t(whole) * cell / cells);
}

class GraphPaperTool : public tools::BoxTool {
 public:
  GraphPaperTool() : BoxTool(id) {}

 protected:
  geometry::Path outline(std::int32_t width, std::int32_t height) const override {
    geometry::Path lines;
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
    const auto look = std::make_shared<const fills::Outline>();
    return tools::createAll(view, [&](document::Draft& draft, const document::Spot& spot) {
      document::Node group;
      group.treeNodeType = document::TreeNodeType::group;
      const document::NodeId whole = draft.add(std::move(group), spot);
      for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
          draft.add(cell(frame, column, row, look), document::Spot::frontOf(whole));
        }
      }
      return whole;
    });
  }

 private:
  static document::Node cell(const tools::Frame& frame, int column, int row,
                             const std::shared_ptr<const fills::Outline>& look) {
    const std::int32_t left = sideOf(frame.width, column, columns);
    const std::int32_t bottom = sideOf(frame.height, row, rows);
    const document::RectangleRecipe recipe{sideOf(frame.width, column + 1, columns) - left,
                                           sideOf(frame.height, row + 1, rows) - bottom};
    document::Node node = tools::shapeOf(document::PathType::rectangle, document::Recipe(recipe),
                                         then(Matrix::translation(left, bottom), frame.placement));
    node.outline = look;
    return node;
  }
};

}  // namespace

void InitializeGraphPaperTool() {
  tools::registerTool<GraphPaperTool>(id);
}
