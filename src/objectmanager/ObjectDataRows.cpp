#include "module/objectmanager/ObjectDataRows.h"

#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/KeyFrames.h"
#include "document/Reach.h"
#include "module/objectmanager/AdvancedData.h"

namespace objectmanager {

using document::DataField;
using document::Node;
using document::PathType;

const Node& dataTargetOf(const document::Version& version, const Node& node) {
  const bool isEffect = isEffectGroup(node) && controlsOf(node).size() == 1;
  return isEffect ? *version.find(controlsOf(node).front()) : node;
}

std::vector<document::NodeId> dataTargets(const WVGDoc& document) {
  const document::Version& version = document.version();
  document::Selection meant;
  for (const document::NodeId id : document::selectedNow(document))
    meant.add(dataTargetOf(version, *version.find(id)).id);
  return meant.ids();
}

const Node* dataTarget(const WVGDoc& document) {
  // An object with its extrusion and the slanted edges of that.
  constexpr std::size_t most = 3;
  if (document.selection().size() > most) return nullptr;
  const document::Version& version = document.version();
  const std::vector<document::NodeId> meant = dataTargets(document);
  const Node* const only = meant.size() == 1 ? version.find(meant.front()) : nullptr;
  if (!only || only->pathType == PathType::guideline) return nullptr;
  const Node* const parent = version.parent(*only);
  const bool isPart = parent && parent->treeNodeType == document::TreeNodeType::linkGroup;
  return isPart ? nullptr : only;
}

bool canEditData(const document::Version& version, const Node& object, const DataField& field) {
  return isFree(version, object, document::toChange) && field.name != document::numberField &&
         !isSummed(version, object, field);
}

void ObjectDataRows::show(const WVGDoc* document, const std::optional<Filter>& filter) {
  const Node* const object = document ? dataTarget(*document) : nullptr;
  isAdvanced_ = filter.has_value();
  fields_.clear();
  object_ = object ? object->id : document::noNode;
  if (!object) return version_.reset();
  version_ = document->latest();
  for (const DataField& field : *version_->data().dataFields) {
    const bool hasValue = dataOf(*object, field.name).has_value();
    const bool isWanted =
        !filter || ((filter->target.empty() || filter->target == targetOf(field)) &&
                    (field.type < 2 ? filter->withTypes01 : filter->withTypes23) &&
                    (hasValue || !filter->onlyWithValue));
    if (isWanted && (field.isForAll || hasValue)) fields_.push_back(field);
  }
}

const DataField* ObjectDataRows::fieldAt(RowId row) const {
  return row < fields_.size() ? &fields_[row] : nullptr;
}

std::vector<RowId> ObjectDataRows::rowsIn(RowId) const {
  std::vector<RowId> rows(fields_.size());
  for (RowId row = 0; row < rows.size(); ++row) rows[row] = row;
  return rows;
}

RowCell ObjectDataRows::cell(RowId row, int column) const {
  const DataField* const field = fieldAt(row);
  const Node* const object = version_ ? version_->find(object_) : nullptr;
  if (!field || !object) return {};
  if (column == Column::field) {
    RowCell cell{.text = field->name};
    if (isAdvanced_) cell.tick = dataOf(*object, field->name).has_value();
    return cell;
  }
  if (column == type) return {.text = std::to_string(field->type)};
  if (column == constraint) return {.text = field->constraint};
  RowCell cell{.text = shownData(*version_, *object, *field),
               .isEditable = canEditData(*version_, *object, *field)};
  if (cell.text.empty()) {
    cell.text = field->defaultValue.empty() ? "—" : field->defaultValue;
    cell.isFaint = true;
  }
  // The sum of a symbol is nothing that it says.
  const bool isSaid = !cell.isEditable || dataOf(*object, field->name);
  cell.edited = isSaid ? plainData(*version_, *object, *field) : std::string();
  return cell;
}

}  // namespace objectmanager
