/*
 * Gives a tree control its rows from two sources: the colour styles of this drawing, whose row is
 * simply the style's id, and those of other drawings, whose row is the id XORed with a number made
 * for that drawing. That number alone is the drawing's title row. Each lookup first asks drawingOf
 * which source a row belongs to, then undoes the XOR to find the style. As the numbers come from
 * positions in others_, a row of another drawing holds only until showOthers gets a different
 * list.
 */
#include "module/styles/ColourStyleRows.h"

#include <algorithm>

#include "panels/Swatch.h"

using styles::ColourStyle;
using styles::ColourStyleId;

namespace {

/// Drawings may have the same styles, but each has rows of its own.
RowId rowOfDrawing(std::size_t drawing) {
  // One is added because the first drawing would otherwise get 0, and an id XORed with 0 is the id
  // itself, the same row as an equal style of this drawing.
  return (drawing + 1) * 0x9E3779B97F4A7C15;
}

}  // namespace

std::optional<std::size_t> ColourStyleRows::drawingOf(RowId row) const {
  if (row == topRow || styles_.find(row)) return std::nullopt;
  for (std::size_t i = 0; i < others_.size(); ++i) {
    // A second XOR with the same number gives back the id: (id ^ own) ^ own == id.
    if (row == rowOfDrawing(i) || others_[i].styles.find(row ^ rowOfDrawing(i))) return i;
  }
  return std::nullopt;
}

const ColourStyle* ColourStyleRows::findInOthers(RowId row) const {
  const auto drawing = drawingOf(row);
  return drawing ? others_[*drawing].styles.find(row ^ rowOfDrawing(*drawing)) : nullptr;
}

const styles::ColourStyles& ColourStyleRows::stylesAround(RowId row) const {
  const auto drawing = drawingOf(row);
  return drawing ? others_[*drawing].styles : styles_;
}

RowId ColourStyleRows::rowOf(const WVGDoc& document, ColourStyleId style) const {
  const auto other = std::ranges::find(others_, &document, &Drawing::document);
  // A document that is not among the others counts as this drawing, so its ids are returned
  // unchanged.
  return other == others_.end() ? style
                                : style ^ rowOfDrawing(std::size_t(other - others_.begin()));
}

void ColourStyleRows::show(styles::ColourStyles styles,
                           std::optional<std::vector<ColourStyleId>> only) {
  styles_ = std::move(styles);
  only_ = std::move(only);
}

std::vector<RowId> ColourStyleRows::rowsIn(RowId parent) const {
  if (const auto drawing = drawingOf(parent)) {
    const RowId own = rowOfDrawing(*drawing);
    const ColourStyle* const above = findInOthers(parent);
    std::vector<RowId> rows;
    // A title row has no style above, so it lists the top styles of its drawing; a style row lists
    // its shades.
    for (const ColourStyle& each :
         above ? std::span<const ColourStyle>(above->shades) : others_[*drawing].styles.all()) {
      rows.push_back(each.id ^ own);
    }
    return rows;
  }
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
  // Titles are added only at the top level, where style is null, and so stand behind this
  // drawing's own styles.
  for (std::size_t i = 0; !style && i < others_.size(); ++i) rows.push_back(rowOfDrawing(i));
  return rows;
}

RowCell ColourStyleRows::cell(RowId row, int) const {
  if (const auto drawing = drawingOf(row)) {
    const ColourStyle* const other = findInOthers(row);
    return other ? RowCell{.text = other->name,
                           .picture = swatches::ofColour(other->colour),
                           .isEditable = renamed != nullptr}
                 : RowCell{.text = others_[*drawing].title, .icon = "document-open"};
  }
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
  if (const auto drawing = drawingOf(row)) {
    const RowId own = rowOfDrawing(*drawing);
    if (row == own) return topRow;
    const ColourStyle* const above = others_[*drawing].styles.parentOf(row ^ own);
    return above ? above->id ^ own : own;
  }
  const ColourStyle* const parent = styles_.parentOf(row);
  return parent ? parent->id : topRow;
}

void ColourStyleRows::edit(RowId row, int, const std::string& text) {
  if (renamed) renamed(row, text);
}
