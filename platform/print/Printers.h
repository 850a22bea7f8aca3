// The printers of this machine and its network.
#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

#include "base/Result.h"

namespace print {

struct Printer {
  /// Names it to the system.
  std::string name;
  /// "Office, second floor (AB 1234)"
  std::string description;
  bool isDefault = false;
};

/// Empty where there are none, or nothing answers that knows them.
std::vector<Printer> printers();

/// What a printer can't reach at the edges of a sheet, in document units.
struct Margins {
  std::int32_t left = 0;
  std::int32_t top = 0;
  std::int32_t right = 0;
  std::int32_t bottom = 0;

  friend bool operator==(const Margins&, const Margins&) = default;
};

/// Of the printer that is used by default; where it doesn't say, those that most printers have. It
/// may take long to answer.
Margins marginsOf(std::int32_t width, std::int32_t height);

struct Order {
  std::string printer;
  std::string title;
  int copies = 1;
  /// Whole copies one after the other, and not all first pages first.
  bool isCollated = true;
  /// Of all sheets, in document units; 0 for what the printer holds ready.
  std::int32_t width = 0;
  std::int32_t height = 0;
};

/// Hands a PDF file over. Success means that the printer's queue has it.
Result send(const std::filesystem::path& file, const Order& order);

}  // namespace print
