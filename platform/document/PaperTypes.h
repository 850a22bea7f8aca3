// The sizes of paper that pages can have.
#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <string>

#include "base/Units.h"

namespace document {

struct PaperType {
  /// Stands in files; 0 is for sizes of one's own.
  int number;
  /// The same in all languages.
  std::string name;
  /// In document units. A page can have it either way round.
  std::int32_t width;
  std::int32_t height;
  /// In which people tell its size. A drawing on this paper is measured in it.
  Unit unit = Unit::millimetre;
  /// For sizes that are told in pixels.
  Resolution resolution = {};
  /// It is printed as a whole, and not divided into pages.
  bool isEnvelope = false;

  std::int32_t shortSide() const { return std::min(width, height); }
  std::int32_t longSide() const { return std::max(width, height); }

  friend bool operator==(const PaperType&, const PaperType&) = default;
};

/// The number of the sheet of labels that a drawing is for.
constexpr int labelPaper = 1;

std::span<const PaperType> builtInPaperTypes();
/// With those that the user has named; see WPaperTypeMgr.h.
std::span<const PaperType> paperTypes();

/// The paper of a size, upright or lying; null for a size of one's own.
const PaperType* paperOfSize(std::int32_t width, std::int32_t height);

}  // namespace document
