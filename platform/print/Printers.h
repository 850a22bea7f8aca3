// The printers of this machine and its network. All of these may take long to answer.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "base/Result.h"
#include "base/Threads.h"
#include "print/Paper.h"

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

struct Abilities {
  Stock stock = {};
  bool printsBothSides = false;
  /// It takes jobs, but they wait until somebody starts it again.
  bool isStopped = false;
};

/// An empty name stands for the printer that is used by default. Fails for one that is gone.
Outcome<Abilities> abilitiesOf(const std::string& printer);

/// Of the printer that is used by default; where it doesn't say, those that most printers have.
Margins marginsOf(std::int32_t width, std::int32_t height);

struct Order {
  /// Where a sheet is turned over.
  enum class Sides { one, longEdge, shortEdge };

  std::string printer = {};
  std::string title = {};
  int copies = 1;
  /// Whole copies one after the other, and not all first pages first.
  bool isCollated = true;
  Sides sides = Sides::one;
};

/// A PDF file whose pages are upright sheets of one size.
struct Batch {
  std::filesystem::path file;
  Paper paper;
};

/// Success means that the printer's queue has them all. Otherwise it keeps none: nothing is printed
/// before the last one has arrived.
Result send(const std::vector<Batch>& batches, const Order& order, Progress& progress);

}  // namespace print
