// Where the tables of a text lie on its pages, and lines for them: a text holds their words alone.
#pragma once

#include <vector>

#include "document/Draft.h"

namespace text {
class Layout;
}

namespace filters {

/// The numbers stand in macros.
enum class TableOutline : std::uint8_t { none, around, rows, cells, count };

/// As far as it stands on one page.
struct Table {
  struct Row {
    double top = 0;
    double bottom = 0;
    /// Of its cells, from left to right.
    std::vector<double> edges;
  };

  document::NodeId page = document::noNode;
  std::vector<Row> rows;
};

/// Those in a frame of a text. `edges` has those of the cells for each paragraph that is a row, and
/// nothing for others.
std::vector<Table> tablesIn(const text::Layout& layout, int frame,
                            const std::vector<std::vector<double>>& edges, const Matrix& toPage);

/// One object for each table, on the active layer.
void drawOutlines(document::Drawing& drawing, const std::vector<Table>& tables, TableOutline how);

}  // namespace filters
