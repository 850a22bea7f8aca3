#include "module/objectmanager/TablePages.h"

#include <cmath>
#include <functional>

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

using StoryPtr = std::shared_ptr<const text::Story>;

StoryPtr storyOf(const PrintedCell& cell, const fills::FillPtr& ink = nullptr) {
  text::CharacterFormat format;
  for (text::Type& type : format.types) {
    type.family = "Noto Sans";
    type.size = typeSize;
    type.style.weight = cell.isBold ? 700 : 400;
    if (cell.isItalic) type.style.italic = true;
  }
  format.fill = ink;
  return text::Story::of(cell.text, format);
}

std::int32_t widthOf(const PrintedCell& cell) {
  const auto story = storyOf(cell);
  const auto end =
      text::Layout::of(story, {text::Frame{}})->caretLine({story->paragraph(0).length(), true});
  return end ? std::int32_t(std::ceil(end->foot.x)) + 2 * inset : 0;
}

/// Columns with room for what stands in them, unless one would take most of the paper.
std::vector<PrintedTable::Column> fittedColumns(const PrintedTable& table) {
  std::vector<PrintedTable::Column> columns = table.columns;
  const std::int32_t most = (table.paperWidth - 2 * table.leftMargin) / 3;
  for (std::size_t i = 0; i < columns.size(); ++i) {
    std::vector<const PrintedCell*> longest;
    for (const PrintedTable::Row& row : table.rows) longest.push_back(&row.cells[i]);
    // Of thousands only a few can be the widest one.
    const auto few = std::min<std::size_t>(longest.size(), 20);
    std::ranges::partial_sort(longest, longest.begin() + std::ptrdiff_t(few), std::greater(),
                              [](const PrintedCell* each) { return each->text.size(); });
    longest.resize(few);
    std::int32_t wanted = widthOf({columns[i].title, true});
    for (const PrintedCell* each : longest) wanted = std::max(wanted, widthOf(*each));
    columns[i].width = std::max(columns[i].width, std::min(wanted, most));
  }
  return columns;
}

class Setter {
 public:
  Setter(const PrintedTable& table, Progress& progress)
      : table_(table), columns_(fittedColumns(table)), progress_(progress) {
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
      for (std::size_t column = 0; column < columns_.size();) {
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
      room -= columns_[end++].width;
    } while (end < columns_.size() && room >= columns_[end].width);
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
      edges.push_back(edges.back() + columns_[i].width);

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
      line("", [&](std::size_t i) { return PrintedCell{columns_[i].title, true}; });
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
    const auto story = fitted(cell, width - 2 * inset);
    const std::int32_t base = y_ - rowHeight + inset + typeSize / 8;
    addText(*draft_, story, {}, Matrix::translation(x + inset, base),
            document::Spot::frontOf(layer_));
  }

  /// Without further lines, and without the letters for which there is no room: three dots stand
  /// for them.
  StoryPtr fitted(PrintedCell cell, std::int32_t width) const {
    const auto story = storyOf(cell, ink_);
    const int whole = story->paragraph(0).length();
    int end = whole;
    if (std::int64_t(end) * typeSize > width) {
      const auto layout = text::Layout::of(story, {text::Frame{}});
      const auto fits = [&](int length, std::int32_t room) {
        const auto place = layout->caretLine({length, true});
        return !place || place->foot.x <= room;
      };
      if (!fits(end, width)) {
        while (end > 1 && !fits(end, width - typeSize)) --end;
      }
    }
    if (end == story->length()) return story;
    cell.text = story->text({0, end}) + (end < whole ? "…" : "");
    return storyOf(cell, ink_);
  }

  const PrintedTable& table_;
  const std::vector<PrintedTable::Column> columns_;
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
