// A value made of named fields, as macros declare them with Type.
#pragma once

#include <memory>
#include <vector>

#include "com/Variant.h"

namespace com {

/// The names of the fields and what they begin as. The type of a field is that of its first value;
/// one that begins empty takes any.
struct RecordType {
  std::string name;
  std::vector<std::string> fields;
  std::vector<VARIANT> initial;
};

struct RecordContent {
  std::shared_ptr<const RecordType> type;
  std::vector<VARIANT> fields;
};

/// Copies share the fields until one is changed.
class Record {
 public:
  explicit Record(std::shared_ptr<const RecordType> type);

  const RecordType& type() const { return *shared_.get()->type; }
  const VARIANT& operator[](std::size_t field) const { return shared_.get()->fields[field]; }
  /// A value of another type is converted.
  void set(std::size_t field, const VARIANT& value);

 private:
  friend class ::VARIANT;
  explicit Record(Shared<RecordContent> shared) : shared_(std::move(shared)) {}

  Shared<RecordContent> shared_;
};

}  // namespace com
