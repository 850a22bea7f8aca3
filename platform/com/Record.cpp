#include "com/Record.h"

namespace com {

Record::Record(std::shared_ptr<const RecordType> type)
    : shared_(RecordContent{type, type->initial}) {}

void Record::set(std::size_t field, const VARIANT& value) {
  const VARTYPE wanted = type().initial[field].type();
  VARIANT converted = wanted == VT_EMPTY ? value : value.to(wanted);
  shared_.own().fields[field] = std::move(converted);
}

}  // namespace com
