#include "filters/exchange/Tables.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/PageTree.h"
#include "fills/Outline.h"
#include "text/Layout.h"

namespace filters {
namespace {

constexpr std::int32_t lineWidth = unitsPerMillimetre / 5;
/// Around the letters of the first and the last row.
constexpr double margin = unitsPerMillimetre / 2.0;

void addLine(geometry::Path& path, RealPoint from, RealPoint to) {
  path.moveTo(rounded(from));
  path.lineTo(rounded(to));
}

geometry::Path linesOf(const Table& table, TableOutline how) {
  geometry::Path path;
  for (std::size_t i = 0; i < table.rows.size(); ++i) {
    const Table::Row& row = table.rows[i];
    const double left = row.edges.front(), right = row.edges.back();
    if (i == 0 || how != TableOutline::around) addLine(path, {left, row.top}, {right, row.top});
    if (i + 1 == table.rows.size()) addLine(path, {left, row.bottom}, {right, row.bottom});
    for (const double edge : row.edges) {
      if (how == TableOutline::cells || edge == left || edge == right)
        addLine(path, {edge, row.top}, {edge, row.bottom});
    }
  }
  return path;
}

}  // namespace

std::vector<Table> tablesIn(const text::Layout& layout, int frame,
                            const std::vector<std::vector<double>>& edges, const Matrix& toPage) {
  std::vector<Table> tables;
  int last = -2;
  for (const text::Line& line : layout.lines(frame)) {
    const int paragraph = layout.story()->place(line.range.begin).paragraph;
    if (std::size_t(paragraph) >= edges.size() || edges[std::size_t(paragraph)].size() < 2)
      continue;
    const double top = toPage.map(RealPoint{0, line.start.y + line.ascent}).y;
    const double bottom = toPage.map(RealPoint{0, line.start.y + line.descent}).y;
    if (paragraph == last) {
      tables.back().rows.back().bottom = bottom;
      continue;
    }
    if (paragraph != last + 1) tables.emplace_back();
    last = paragraph;
    Table::Row row{top, bottom, edges[std::size_t(paragraph)]};
    for (double& edge : row.edges) edge = toPage.map(RealPoint{edge, 0}).x;
    tables.back().rows.push_back(std::move(row));
  }
  for (Table& table : tables) {
    table.rows.front().top += margin;
    table.rows.back().bottom -= margin;
    for (std::size_t i = 1; i < table.rows.size(); ++i) {
      double& above = table.rows[i - 1].bottom;
      above = table.rows[i].top = (above + table.rows[i].top) / 2;
    }
  }
  return tables;
}

void drawOutlines(document::Drawing& drawing, const std::vector<Table>& tables, TableOutline how) {
  if (how == TableOutline::none || tables.empty()) return;
  document::Draft draft(drawing.version, drawing.lastId);
  const document::Node* const active = draft.find(draft.version().data().activeLayer);
  const document::NodeId layer = active->details->layer->onMasterPage;
  for (const Table& table : tables) {
    document::Node lines;
    lines.pathType = document::PathType::curve;
    lines.path = std::make_shared<const geometry::Path>(linesOf(table, how));
    lines.outline = std::make_shared<const fills::Outline>(lineWidth);
    const document::Node& here =
        *document::layerOnPage(draft.version(), *draft.find(table.page), layer);
    draft.add(std::move(lines), document::Spot::frontOf(here.id));
  }
  if (draft.settle()) drawing.version = draft.version();
}

}  // namespace filters
