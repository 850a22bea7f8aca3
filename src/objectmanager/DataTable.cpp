/*
 * Serves the data of objects to a table: list() picks the rows, refresh() takes the latest version
 * and rebuilds what derives from it, and the cell methods answer from that copy. Lines, places,
 * fields and sums belong together, so what changes the drawing here ends with refresh(). Totals
 * are added up on demand and kept until then.
 */
#include "module/objectmanager/DataTable.h"

#include <unordered_set>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/Reach.h"
#include "document/operations/ObjectData.h"
#include "module/app/WVGApp.h"
#include "module/objectmanager/ObjectDataRows.h"
#include "module/objectmanager/TreeLabels.h"
#include "names/texts/objectmanager.h"
#include "tools/base/Creation.h"

namespace objectmanager {

using document::DataField;
using document::Node;
using document::TreeNodeType;

void DataTable::list(const std::vector<document::NodeId>& objects, int depth) {
  version_ = document_.latest();
  deepest_ = depth;
  lines_.clear();
  std::unordered_set<document::NodeId> listed;
  // A choice is led to the object that carries its data and then to its main key frame. Two chosen
  // states of one object give the same id twice; the second insert into listed fails, so one row
  // results.
  for (const document::NodeId id : objects) {
    const Node* const chosen = version_.find(id);
    // One that changes in an animation stands there once, whichever of its states is chosen.
    const Node* const object =
        chosen ? version_.find(mainKeyFrame(version_, dataTargetOf(version_, *chosen))) : nullptr;
    const Node* const parent = object ? version_.parent(*object) : nullptr;
    // The parts of effects and dimensions say nothing of themselves.
    if (parent && parent->treeNodeType != TreeNodeType::linkGroup &&
        listed.insert(object->id).second)
      add(*object, 0);
  }
  refresh();
}

void DataTable::add(const Node& object, int depth) {
  if (object.treeNodeType == TreeNodeType::linkGroup ||
      !isFree(version_, object, {document::Bar::keyFrame}))
    return;
  lines_.push_back({object.id, depth});
  // With deepest_ at 1, a group at depth 0 lists its members at depth 1, but a group among them
  // stays unopened.
  if (depth >= deepest_ || object.treeNodeType != TreeNodeType::group) return;
  object.children.fromFront([&](document::NodeId id) { add(*version_.find(id), depth + 1); });
}

void DataTable::refresh() {
  version_ = document_.latest();
  fields_ = *version_.data().dataFields;
  // Lines can go here, but none are added. Erasing shifts the later ones, so places_ is built
  // anew, and the sums go because they came from the earlier version.
  std::erase_if(lines_, [this](const Line& line) { return !version_.find(line.object); });
  places_.clear();
  for (std::size_t i = 0; i < lines_.size(); ++i) places_.emplace(lines_[i].object, i);
  sums_.clear();
}

const DataTable::Line* DataTable::lineOf(RowId row) const {
  const auto place = places_.find(row);
  return place == places_.end() ? nullptr : &lines_[place->second];
}

std::vector<RowId> DataTable::rowsIn(RowId) const {
  std::vector<RowId> rows;
  rows.reserve(lines_.size() + 1);
  for (const Line& line : lines_) rows.push_back(line.object);
  rows.push_back(totals);
  return rows;
}

std::string DataTable::title(RowId row) const {
  return row == totals ? loadString(texts::dataTotal) : std::string();
}

std::string DataTable::captionOf(RowId row, int column) const {
  const auto place = places_.find(row);
  // The totals row has no place, so the next line tests row again before it reads place.
  if (column >= int(fields_.size()) || (place == places_.end() && row != totals)) return {};
  const std::string line = row == totals ? title(row) : std::to_string(place->second + 1);
  return line + ": " + fields_[std::size_t(column)].name;
}

void DataTable::setWidths(const std::vector<DataField>& fields) {
  // How wide a column is shown is no step of the drawing.
  (void)document_.GetTransactionMgr()->correct([fields](document::Draft& draft) {
    // Fields are matched by name, and those not found keep their width. Without a difference
    // nothing is written to the draft.
    document::DataFields all = *draft.version().data().dataFields;
    for (DataField& each : all) {
      const auto same = std::ranges::find(fields, each.name, &DataField::name);
      if (same != fields.end()) each.width = same->width;
    }
    if (all != *draft.version().data().dataFields) {
      draft.data().dataFields = std::make_shared<const document::DataFields>(std::move(all));
    }
  });
  refresh();
}

std::optional<double> DataTable::totalOf(int column) const {
  // The entry is made empty first, so a column that has no total is remembered as such. column
  // must be below the number of fields, since it is not checked here.
  const auto [known, isNew] = sums_.try_emplace(column);
  const DataField& field = fields_[std::size_t(column)];
  if (!isNew || !field.hasTotal || !formatOf(field).isSummable()) return known->second;
  double sum = 0;
  // For lines at depths 0, 1, 1, 0 a field with sumsMembers adds up the first and the last,
  // another field all four.
  for (const Line& line : lines_) {
    // A group counts for its members.
    if (line.depth == 0 || !field.sumsMembers) {
      sum += sumOf(version_, *version_.find(line.object), field);
    }
  }
  return known->second = sum;
}

bool DataTable::canEdit(RowId row, int column) const {
  const Line* const line = lineOf(row);
  return line && column < int(fields_.size()) &&
         canEditData(version_, *version_.find(line->object), fields_[std::size_t(column)]);
}

std::string DataTable::plainText(RowId row, int column) const {
  const DataField& field = fields_[std::size_t(column)];
  if (const Line* line = lineOf(row)) {
    return plainData(version_, *version_.find(line->object), field);
  }
  const auto total = row == totals ? totalOf(column) : std::nullopt;
  return total ? formatOf(field).writePlainly({document::DataValue::Kind::number, *total})
               : std::string();
}

RowCell DataTable::cell(RowId row, int column) const {
  if (column >= int(fields_.size())) return {};
  const DataField& field = fields_[std::size_t(column)];
  const Line* const line = lineOf(row);
  if (!line) {
    const auto total = row == totals ? totalOf(column) : std::nullopt;
    return {.text = total ? formatOf(field).write(*total) : std::string(), .isBold = true};
  }
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  const Node& object = *version_.find(line->object);
  RowCell cell{.text = shownData(version_, object, field),
               .isBold = preferences.GetBoldSelected() && deepest_ > 0 && line->depth == 0,
               .isEditable = canEdit(row, column)};
  cell.isItalic = preferences.GetItalicizeReadOnly() && !cell.isEditable;
  // An editable cell for which dataOf() finds nothing starts empty, though cell.text may show
  // something.
  cell.edited = !cell.isEditable || dataOf(object, field.name) ? plainText(row, column) : "";
  // The tree of objects calls it so, too.
  if (field.name == document::nameField && cell.text.empty()) {
    cell.text = labelOf(version_, object);
    cell.isFaint = true;
  }
  // This comes after the test for an empty name, which the spaces would defeat. At depth 2 the
  // text moves by four spaces.
  if (field.isIndented) cell.text.insert(0, std::size_t(line->depth) * 2, ' ');
  return cell;
}

void DataTable::edit(RowId row, int column, const std::string& text) {
  if (!canEdit(row, column)) return;
  const std::string& field = fields_[std::size_t(column)].name;
  const document::Subject object(document_, {objectAt(row)});
  // Blank text clears the value instead of being stored. field refers into fields_, which
  // refresh() replaces, so refresh() has to come last.
  tools::report(trimmed(text).empty() ? LogObjectDataClearData(object, {field})
                                      : LogObjectDataModifyData(object, field, text));
  refresh();
}

}  // namespace objectmanager
