#include "module/styles/ColourStyleRows.h"

#include <algorithm>

#include "panels/Swatch.h"

using styles::ColourStyle;
using styles::ColourStyleId;

void ColourStyleRows::show(styles::ColourStyles styles,
                           std::optional<std::vector<ColourStyleId>> only) {
  styles_ = std::move(styles);
  only_ = std::move(only);
}

std::vector<RowId> ColourStyleRows::rowsIn(RowId parent) const {
  const ColourStyle* const style = parent == topRow ? nullptr : styles_.find(parent);
  if (parent != topRow && !style) return {};
  const auto isShown = [&](const ColourStyle& each) {
    return !only_ || std::ranges::count(*only_, each.id) > 0;
  };
  std::vector<RowId> rows;
  for (const ColourStyle& each :
       style ? std::span<const ColourStyle>(style->shades) : styles_.all()) {
    if (isShown(each)) rows.push_back(each.id);
  }
  return rows;
}

RowCell ColourStyleRows::cell(RowId row, int) const {
  const ColourStyle* const style = styles_.find(row);
  if (!style) return {};
  return {.text = style->name,
          .picture = swatches::ofColour(style->colour),
          .isEditable = renamed != nullptr};
}

bool ColourStyleRows::hasRows(RowId row) const {
  return !rowsIn(row).empty();
}

RowId ColourStyleRows::parentOf(RowId row) const {
  const ColourStyle* const parent = styles_.parentOf(row);
  return parent ? parent->id : topRow;
}

void ColourStyleRows::edit(RowId row, int, const std::string& text) {
  if (renamed) renamed(row, text);
}
