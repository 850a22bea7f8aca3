// What a sheet behind the others tells about a job: for who keeps the films, or looks for what went
// wrong with them.
#pragma once

#include <string>
#include <vector>

namespace print {

struct Job;

struct Report {
  bool isOn = false;
  bool hasProgram = true;
  bool hasPrinter = true;
  bool hasFonts = true;
  /// Of pictures that stay in files of their own.
  bool hasFiles = true;
  /// Pages, copies and sheets.
  bool hasJob = true;
  bool hasInks = true;

  friend bool operator==(const Report&, const Report&) = default;
};

std::vector<std::string> reportOf(const Job& job, std::size_t sheets);

}  // namespace print
