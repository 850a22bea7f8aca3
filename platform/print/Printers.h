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
