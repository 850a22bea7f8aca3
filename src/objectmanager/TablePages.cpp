#include "module/objectmanager/TablePages.h"

#include "document/DocumentData.h"
#include "document/LayerData.h"
#include "document/PageTree.h"
#include "document/TextFrames.h"
#include "fills/Fill.h"
#include "fills/Outline.h"
#include "geometry/Path.h"
#include "text/Layout.h"

namespace objectmanager {

namespace {

using document::Draft;
using document::NodeId;

// 14, 10 and 2 points; the column of row titles is 48 wide.
constexpr std::int32_t rowHeight = 49'389, typeSize = 35'278, inset = 7056, titleWidth = 169'333;

class Setter {
 public:
  Setter(const PrintedTable& table, Progress& progress) : table_(table), progress_(progress) {
    WPrefsDoc preferences;
    preferences.SetPaperWidth(table.paperWidth);
    preferences.SetPaperHeight(table.paperHeight);
    drawing_ = document::newDrawing(preferences);
    draft_.emplace(drawing_.version, drawing_.lastId);
  }

  document::Version run() {
    const std::int32_t room = table_.paperHeight - 2 * table_.topMargin;
    const auto rowsOfPage =
        std::size_t(std::max(room / rowHeight - int(table_.hasColumnTitles), 1));
    progress_.setTotal(table_.rows.size());
    bool isFirst = true;
    for (std::size_t row = 0; row < table_.rows.size(); row += rowsOfPage) {
      const std::size_t end = std::min(row + rowsOfPage, table_.rows.size());
      for (std::size_t column = 0; column < table_.columns.size();) {
        if (progress_.isCancelled()) return draft_->version();
        const std::size_t next = lastColumnFrom(column);
        beginPage(std::exchange(isFirst, false));
        page(row, end, column, next);
        column = next;
      }
      progress_.advance(end - row);
    }
    (void)draft_->settle();
    return draft_->version();
  }

 private:
  /// Behind the last one that has room beside it.
  std::size_t lastColumnFrom(std::size_t first) const {
    std::int32_t room = table_.paperWidth - 2 * table_.leftMargin - left();
    std::size_t end = first;
    do {
      room -= table_.columns[end++].width;
    } while (end < table_.columns.size() && room >= table_.columns[end].width);
    return end;
  }

  std::int32_t left() const { return table_.hasRowTitles ? titleWidth : 0; }

  void beginPage(bool isFirst) {
    const document::DocumentData& data = draft_->version().data();
    const NodeId page = isFirst ? data.activePage : addPage(*draft_, data.newPage);
    const NodeId layer = draft_->find(data.activeLayer)->details->layer->onMasterPage;
    layer_ = layerOnPage(draft_->version(), *draft_->find(page), layer)->id;
    y_ = table_.paperHeight / 2 - table_.topMargin;
  }

  void page(std::size_t row, std::size_t endRow, std::size_t column, std::size_t endColumn) {
    const std::int32_t start = table_.leftMargin - table_.paperWidth / 2;
    const std::int32_t top = y_;
    std::vector<std::int32_t> edges{start};
    if (table_.hasRowTitles) edges.push_back(start + titleWidth);
    for (std::size_t i = column; i < endColumn; ++i)
      edges.push_back(edges.back() + table_.columns[i].width);

    const auto line = [&](const std::string& title, const auto& cellAt) {
      std::size_t edge = 0;
      const auto set = [&](const PrintedCell& cell) {
        letter(edges[edge], edges[edge + 1] - edges[edge], cell);
        ++edge;
      };
      if (table_.hasRowTitles) set({title});
      for (std::size_t i = column; i < endColumn; ++i) set(cellAt(i));
      y_ -= rowHeight;
    };
    if (table_.hasColumnTitles) {
      line("", [&](std::size_t i) { return PrintedCell{table_.columns[i].title, true}; });
    }
    for (; row < endRow; ++row) {
      line(table_.rows[row].title, [&](std::size_t i) { return table_.rows[row].cells[i]; });
    }
    if (table_.hasGrid) grid(edges, top);
  }

  void grid(const std::vector<std::int32_t>& edges, std::int32_t top) {
    auto path = std::make_shared<geometry::Path>();
    for (const std::int32_t x : edges) path->moveTo({x, top}), path->lineTo({x, y_});
    for (std::int32_t y = top; y >= y_; y -= rowHeight) {
      path->moveTo({edges.front(), y});
      path->lineTo({edges.back(), y});
    }
    document::Node node;
    node.pathType = document::PathType::curve;
    node.path = std::move(path);
    node.outline = std::make_shared<fills::Outline>();
    draft_->add(std::move(node), document::Spot::frontOf(layer_));
  }

  void letter(std::int32_t x, std::int32_t width, const PrintedCell& cell) {
    if (cell.text.empty()) return;
    text::CharacterFormat format;
    for (text::Type& type : format.types) {
      type.family = "Noto Sans";
      type.size = typeSize;
      type.style.weight = cell.isBold ? 700 : 400;
      if (cell.isItalic) type.style.italic = true;
    }
    format.fill = ink_;
    const auto story = fitted(text::Story::of(cell.text, format), width - 2 * inset);
    const std::int32_t base = y_ - rowHeight + inset + typeSize / 8;
    addText(*draft_, story, {}, Matrix::translation(x + inset, base),
            document::Spot::frontOf(layer_));
  }

  /// Without the letters for which there is no room, and without further lines.
  static std::shared_ptr<const text::Story> fitted(std::shared_ptr<const text::Story> story,
                                                   std::int32_t width) {
    int end = story->paragraph(0).length();
    if (std::int64_t(end) * typeSize > width) {
      const auto layout = text::Layout::of(story, {text::Frame{}});
      const auto fits = [&](int length) {
        const auto place = layout->caretLine({length, true});
        return !place || place->foot.x <= width;
      };
      while (end > 1 && !fits(end)) --end;
    }
    return end == story->length() ? story : story->erase({end, story->length()}).story;
  }

  const PrintedTable& table_;
  Progress& progress_;
  document::Drawing drawing_;
  std::optional<Draft> draft_;
  const fills::FillPtr ink_ = std::make_shared<fills::Fill>(colour::Colour::black());
  NodeId layer_ = document::noNode;
  /// The upper edge of the next row.
  std::int32_t y_ = 0;
};

}  // namespace

document::Version pagesOf(const PrintedTable& table, Progress& progress) {
  return Setter(table, progress).run();
}

}  // namespace objectmanager
