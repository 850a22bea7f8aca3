#include "com/SafeArray.h"

#include <algorithm>

namespace com {
namespace {

/// Of all elements together. What a macro asks for must not take the whole machine.
constexpr std::size_t mostBytes = std::size_t(1) << 30;

template <class Work>
auto withType(VARTYPE type, Work work) {
  switch (type) {
    case VT_I1:
      return work(std::int8_t());
    case VT_UI1:
      return work(std::uint8_t());
    case VT_I2:
      return work(std::int16_t());
    case VT_UI2:
      return work(std::uint16_t());
    case VT_I4:
      return work(std::int32_t());
    case VT_UI4:
      return work(std::uint32_t());
    case VT_I8:
      return work(std::int64_t());
    case VT_R4:
      return work(float());
    case VT_R8:
      return work(double());
    case VT_CY:
      return work(Currency());
    case VT_DATE:
      return work(Date());
    default:
      return work(bool());
  }
}

}  // namespace

std::size_t packedSize(VARTYPE type) {
  const bool isPacked =
      (type >= VT_I2 && type <= VT_DATE) || type == VT_BOOL || (type >= VT_I1 && type <= VT_I8);
  return isPacked ? withType(type, [](auto value) { return sizeof value; }) : 0;
}

ArrayContent::ArrayContent(VARTYPE elementType, std::vector<ArrayBound> given, VARIANT initial)
    : elementType(elementType), bounds(std::move(given)), initial(std::move(initial)) {
  const std::size_t packedBytes = packedSize(elementType);
  const std::size_t most = mostBytes / (packedBytes ? packedBytes : sizeof(VARIANT));
  count = bounds.empty() ? 0 : 1;
  for (const ArrayBound& bound : bounds) {
    if (bound.count > 0 && count > most / bound.count) throw Error(E_OUTOFMEMORY);
    count *= bound.count;
  }
  if (bounds.size() == 1) {
    lowest = bounds[0].lowest;
    rowCount = count;
  }
  if (elementType == VT_BSTR && this->initial.type() == VT_EMPTY) this->initial = BSTR();
  if (elementType == VT_DISPATCH) this->initial = VARIANT::nothing();
  if (packedBytes)
    packed.resize(count * packedBytes);
  else
    values.resize(count, this->initial);
}

void ArrayContent::failIndex() {
  throw Error(DISP_E_BADINDEX);
}

std::size_t ArrayContent::placeOf(std::span<const std::int32_t> indexes) const {
  if (indexes.size() != bounds.size() || indexes.empty()) failIndex();
  std::size_t place = 0;
  for (std::size_t i = bounds.size(); i-- > 0;) {
    const std::int64_t index = std::int64_t(indexes[i]) - bounds[i].lowest;
    if (index < 0 || index >= bounds[i].count) failIndex();
    place = place * bounds[i].count + static_cast<std::size_t>(index);
  }
  return place;
}

VARIANT ArrayContent::at(std::size_t place) const {
  if (packed.empty()) return values[place];
  return withType(elementType, [&]<class Type>(Type) { return VARIANT(packedAs<Type>()[place]); });
}

void ArrayContent::set(std::size_t place, VARIANT value) {
  if (packed.empty()) {
    values[place] = std::move(value);
  } else {
    withType(elementType,
             [&]<class Type>(Type) { packedAs<Type>()[place] = value.template as<Type>(); });
  }
}

ArrayContent ArrayContent::resized(std::vector<ArrayBound> wanted) const {
  ArrayContent other(elementType, std::move(wanted), initial);
  if (bounds.size() != other.bounds.size() || count == 0 || other.count == 0) return other;
  // Row by row: only the last dimension may be of another length, as macros' rules have it, but
  // nothing is read outside when others are.
  std::vector<std::int32_t> indexes;
  for (const ArrayBound& bound : other.bounds) indexes.push_back(bound.lowest);
  const auto isHere = [&] {
    for (std::size_t i = 0; i < bounds.size(); ++i) {
      const std::int64_t index = std::int64_t(indexes[i]) - bounds[i].lowest;
      if (index < 0 || index >= bounds[i].count) return false;
    }
    return true;
  };
  for (std::size_t place = 0; place < other.count; ++place) {
    if (isHere()) other.set(place, at(placeOf(indexes)));
    for (std::size_t i = 0; i < indexes.size(); ++i) {
      const ArrayBound& bound = other.bounds[i];
      if (indexes[i] < std::int64_t(bound.lowest) + bound.count - 1) {
        ++indexes[i];
        break;
      }
      indexes[i] = bound.lowest;
    }
  }
  return other;
}

}  // namespace com

SAFEARRAY::SAFEARRAY(std::vector<VARIANT> row, VARTYPE elementType)
    : SAFEARRAY(std::vector<Bound>{{0, static_cast<std::uint32_t>(row.size())}}, elementType) {
  com::ArrayContent& content = shared_.own();
  for (std::size_t i = 0; i < row.size(); ++i) content.set(i, row[i].to(elementType));
}

SAFEARRAY::SAFEARRAY(std::vector<Bound> bounds, VARTYPE elementType)
    : shared_(com::ArrayContent(elementType, std::move(bounds))) {}

VARIANT SAFEARRAY::at(const std::vector<std::int32_t>& indexes) const {
  return content().at(content().placeOf(indexes));
}

void SAFEARRAY::set(const std::vector<std::int32_t>& indexes, const VARIANT& value) {
  const std::size_t place = content().placeOf(indexes);
  VARIANT converted = value.to(elementType());
  shared_.own().set(place, std::move(converted));
}
