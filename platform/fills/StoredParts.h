// Helpers for reading and writing values made of other values.
#pragma once

#include <cstdint>

#include "base/Wire.h"

namespace fills {

/// Reads the fields inside the reader's current field.
template <class Each>
void readInside(wire::Reader& in, Each each) {
  wire::Reader inner = in.inside();
  while (inner.next()) each(inner);
  if (!inner.ok()) in.fail();
}

/// A row of whole numbers.
template <class Numbers>
void writeRow(wire::Writer& out, std::uint32_t field, const Numbers& numbers) {
  out.message(field, [&] {
    for (const auto number : numbers) out.bare(number);
  });
}

template <class Each>
void readRow(wire::Reader& in, Each each) {
  wire::Reader row(in.bytes());
  while (!row.atEnd()) each(row.bare());
  if (!row.ok()) in.fail();
}

template <class Enumeration>
Enumeration readEnumeration(wire::Reader& in, Enumeration first, Enumeration last) {
  return static_cast<Enumeration>(in.integerBetween(int(first), int(last)));
}

}  // namespace fills
