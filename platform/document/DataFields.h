// What objects say of themselves beside their looks: part numbers, materials, prices. A drawing has
// fields, and each object a value for some of them, which goes with it wherever it is copied.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "document/DataFormat.h"
#include "document/Version.h"

namespace document {

struct DataField {
  std::string name;
  /// See DataFormat.h; empty for the general one.
  std::string format = {};
  std::string defaultValue = {};
  // Macros give these a meaning.
  std::string constraint = {};
  std::string target = {};
  int type = 0;

  /// New drawings have it too.
  bool isUsual = false;
  /// Offered for every object, whether that has a value or not.
  bool isForAll = false;
  /// A group has the sum of its members.
  bool sumsMembers = false;
  bool hasTotal = false;
  /// In tables: members of groups stand behind their groups, deeper ones farther.
  bool isIndented = false;
  /// Of its column, in steps of 1.27 mm; 0 for the usual one.
  int width = 0;

  friend bool operator==(const DataField&, const DataField&) = default;
};

/// Of a drawing, in the order in which they are listed.
using DataFields = std::vector<DataField>;

struct Datum {
  std::string field;
  DataValue value;

  friend bool operator==(const Datum&, const Datum&) = default;
};
/// Of an object, in the order in which they came.
using ObjectData = std::vector<Datum>;

/// The object's name in the tree and in the status bar. It and the object's number are fields that
/// nobody can change or delete.
constexpr std::string_view nameField = "Name";
constexpr std::string_view numberField = "KVTStaticID";
/// How many there are of a part; 0 for one that is drawn once more.
constexpr std::string_view quantityField = "Quantity";
inline bool isReserved(std::string_view field) {
  return field == nameField || field == numberField;
}

/// Those of a new drawing that nobody has given others.
DataFields usualFields();
/// Null when the drawing has no such field.
const DataField* findField(const Version& version, std::string_view name);
DataFormat formatOf(const DataField& field);
/// A column of numbers gets a total, and others have no sums.
void setFormat(DataField& field, std::string format);

/// In all fields.
ObjectData saidBy(const Node& object);
std::optional<DataValue> valueIn(const ObjectData& data, std::string_view field);
/// None clears it.
void setValue(ObjectData& data, std::string_view field, const std::optional<DataValue>& value);
/// What the object itself holds; for the reserved fields what the drawing knows.
std::optional<DataValue> dataOf(const Node& object, std::string_view field);
/// A group in a field that sums its members up, where one of these says something: what the group
/// says itself does not count then.
bool isSummed(const Version& version, const Node& object, const DataField& field);
/// What there is to add up in it: of a group that is summed that of its members, and so of a
/// symbol, a container and a rollover that say nothing themselves.
double sumOf(const Version& version, const Node& object, const DataField& field);
/// That sum, or what the object says itself.
std::optional<DataValue> valueOf(const Version& version, const Node& object,
                                 const DataField& field);
/// As the field's format shows it; empty without a value.
std::string shownData(const Version& version, const Node& object, const DataField& field);
/// As the user edits it, and other programs take it.
std::string plainData(const Version& version, const Node& object, const DataField& field);

/// The same in fields of which some may have another format.
ObjectData inFields(ObjectData data, const DataFields& before, const DataFields& now);

class Draft;
/// Lets an object say this, and nothing else.
void say(Draft& draft, NodeId object, ObjectData data);
/// Adds the fields in which objects of another drawing say something.
void takeFields(Draft& draft, const Version& other, const std::vector<NodeId>& objects);

}  // namespace document
