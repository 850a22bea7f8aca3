/*
 * Reads, adds up and changes what objects say in the fields of a drawing. The drawing holds the
 * list of fields and an object its own pairs of field name and value, so the two are matched by
 * name. valueOf asks summedFor whether members speak for an object and falls back on dataOf;
 * shownData and plainData write the result in the field's format. say and takeFields change a
 * draft, and leave it alone where nothing is new.
 */
#include "document/DataFields.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/Draft.h"
#include "document/Reach.h"
#include "document/Symbols.h"
#include "document/Within.h"
#include "document/operations/Rollovers.h"

namespace document {

DataFields usualFields() {
  DataFields fields{
      {.name = "Part number"},
      {.name = std::string(nameField)},
      // An assembly has one of its own: there may be four of it, with three screws each.
      {.name = std::string(quantityField), .format = "0.###", .hasTotal = true},
      {.name = "Material"},
      {.name = "Price", .format = "0.00", .sumsMembers = true, .hasTotal = true}};
  for (DataField& field : fields) field.isUsual = field.isForAll = true;
  return fields;
}

namespace {

const DataField* findIn(const DataFields& fields, std::string_view name) {
  const auto found = std::ranges::find(fields, name, &DataField::name);
  // Points into the list, so it is valid just as long as that list lives and is not changed.
  return found == fields.end() ? nullptr : &*found;
}

}  // namespace

const DataField* findField(const Version& version, std::string_view name) {
  return findIn(*version.data().dataFields, name);
}

DataFormat formatOf(const DataField& field) {
  const auto format = DataFormat::read(field.format);
  // A format that cannot be read counts as the general one.
  return format ? *format : DataFormat();
}

void setFormat(DataField& field, std::string format) {
  // Has to be asked before the format is replaced. A field that turns from text to numbers gets a
  // total, while one that had numbers before keeps the user's choice. Without numbers both flags
  // go.
  const bool wasSummable = formatOf(field).isSummable();
  field.format = std::move(format);
  const bool isSummable = formatOf(field).isSummable();
  field.hasTotal = isSummable && (field.hasTotal || !wasSummable);
  field.sumsMembers = isSummable && field.sumsMembers;
}

ObjectData saidBy(const Node& object) {
  return object.details && object.details->data ? *object.details->data : ObjectData();
}

std::optional<DataValue> valueIn(const ObjectData& data, std::string_view field) {
  const auto found = std::ranges::find(data, field, &Datum::field);
  return found == data.end() ? std::nullopt : std::optional(found->value);
}

void setValue(ObjectData& data, std::string_view field, const std::optional<DataValue>& value) {
  const auto found = std::ranges::find(data, field, &Datum::field);
  if (!value) {
    // Clearing a field that has no value changes nothing.
    if (found != data.end()) data.erase(found);
  } else if (found != data.end()) {
    found->value = *value;
  } else {
    data.push_back({std::string(field), *value});
  }
}

std::optional<DataValue> dataOf(const Node& object, std::string_view field) {
  if (field == nameField) {
    // An empty name counts as no value, not as an empty text.
    if (object.name().empty()) return std::nullopt;
    return DataValue{.text = object.name()};
  }
  if (field == numberField) return DataValue{DataValue::Kind::number, double(object.id)};
  if (!object.details || !object.details->data) return std::nullopt;
  return valueIn(*object.details->data, field);
}

namespace {

/// The group whose members speak for an object: itself, or what a symbol, a container or a rollover
/// holds that says nothing.
const Node* membersFor(const Version& version, const Node& object, std::string_view field) {
  // A group is returned even if it says something itself, as its members go before it. Other
  // objects must be silent for what they hold to count.
  if (object.treeNodeType == TreeNodeType::group) return &object;
  if (object.children.isEmpty() || dataOf(object, field)) return nullptr;
  // Other states show the same things once more.
  const bool isRollover = shownStateOf(object) != MouseState::none;
  return isRollover ? stateOf(version, object, MouseState::normal) : groupInside(version, object);
}

bool doMembersSay(const Version& version, const Node& group, std::string_view field) {
  bool doSay = false;
  version.forEachChild(group, [&](const Node& member) {
    // The loop runs on after a find, as the callback cannot end it. With further null no deeper
    // search is started then.
    const Node* const further = doSay ? nullptr : membersFor(version, member, field);
    doSay = doSay || dataOf(member, field) || (further && doMembersSay(version, *further, field));
  });
  return doSay;
}

/// Null where an object has no sum.
const Node* summedFor(const Version& version, const Node& object, const DataField& field) {
  const bool isSummable = field.sumsMembers && formatOf(field).isSummable();
  const Node* const members = isSummable ? membersFor(version, object, field.name) : nullptr;
  // Where no member says anything there is no sum, so the object's own value is used, or none.
  // Otherwise such a group would show 0.
  return members && doMembersSay(version, *members, field.name) ? members : nullptr;
}

}  // namespace

bool isSummed(const Version& version, const Node& object, const DataField& field) {
  return object.treeNodeType == TreeNodeType::group && summedFor(version, object, field);
}

double sumOf(const Version& version, const Node& object, const DataField& field) {
  if (const Node* const members = summedFor(version, object, field)) {
    double sum = 0;
    // Whatever becomes of an object in an animation, it is one.
    version.forEachChild(*members, [&](const Node& member) {
      // Goes down through nested groups: members with 2 and a group of 3 and 4 make 9, even if
      // that inner group says 10 itself. Quantities do not multiply anything here.
      if (isFree(version, member, {Bar::keyFrame})) sum += sumOf(version, member, field);
    });
    return sum;
  }
  const auto value = dataOf(object, field.name);
  // Text counts as 0, and so does a missing value.
  return value && value->kind == DataValue::Kind::number ? value->number : 0;
}

std::optional<DataValue> valueOf(const Version& version, const Node& object,
                                 const DataField& field) {
  // The same test as in sumOf, made here to tell a sum of 0 from no value at all.
  if (summedFor(version, object, field))
    return DataValue{DataValue::Kind::number, sumOf(version, object, field)};
  return dataOf(object, field.name);
}

std::string shownData(const Version& version, const Node& object, const DataField& field) {
  const auto value = valueOf(version, object, field);
  return value ? formatOf(field).write(*value) : std::string();
}

std::string plainData(const Version& version, const Node& object, const DataField& field) {
  const auto value = valueOf(version, object, field);
  return value ? formatOf(field).writePlainly(*value) : std::string();
}

ObjectData inFields(ObjectData data, const DataFields& before, const DataFields& now) {
  for (Datum& datum : data) {
    const DataField *const was = findIn(before, datum.field), *const is = findIn(now, datum.field);
    // Values stay as they are where the format is the same or where either list lacks the field.
    // Fields are found by name, so a renamed one is not recognised.
    if (was && is && was->format != is->format)
      datum.value = formatOf(*is).valueFrom(formatOf(*was), datum.value);
  }
  return data;
}

void say(Draft& draft, NodeId object, ObjectData data) {
  // The object must be in the draft. An equal list returns early, so the details are not changed
  // for nothing.
  if (data == saidBy(*draft.find(object))) return;
  draft.changeDetails(object, [&](Details& details) {
    // An object that says nothing has no list instead of an empty one; saidBy reads both alike, so
    // the comparison above holds.
    details.data = data.empty() ? nullptr : std::make_shared<const ObjectData>(std::move(data));
  });
}

void takeFields(Draft& draft, const Version& other, const std::vector<NodeId>& objects) {
  DataFields all = *draft.version().data().dataFields;
  const std::size_t before = all.size();
  const auto take = [&](const Node& node) {
    if (node.details && node.details->data) {
      for (const Datum& datum : *node.details->data) {
        // A field of the same name keeps this drawing's format and flags. As the search covers
        // what was just added, a field used by many objects comes in once.
        if (std::ranges::count(all, datum.field, &DataField::name) > 0) continue;
        const DataField* theirs = findField(other, datum.field);
        // An object may have a value in a field that its drawing does not list. Then the field
        // gets the name and the usual settings.
        all.push_back(theirs ? *theirs : DataField{.name = datum.field});
      }
    }
  };
  for (const NodeId id : objects) forEachWithin(other, *other.find(id), take);
  // Fields are added and not replaced, so the size alone tells whether there is something to
  // store.
  if (all.size() == before) return;
  draft.data().dataFields = std::make_shared<const DataFields>(std::move(all));
}

}  // namespace document
