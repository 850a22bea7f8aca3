// A frame beside a published page that tells of its files: how large they are, and how long they
// take to arrive.
#pragma once

#include <array>
#include <string>

#include "module/web/Publishing.h"

namespace web {

struct Connection {
  const char* name;
  int bitsPerSecond;
};
constexpr std::array<Connection, 6> connections = {{{"14,400", 14'400},
                                                    {"28,800", 28'800},
                                                    {"33,600", 33'600},
                                                    {"56K", 57'600},
                                                    {"ISDN", 128'000},
                                                    {"T1", 1'540'000}}};

/// As in "2.0K".
std::string sizeText(std::uint64_t bytes);
/// In seconds, as in "1:30".
std::string durationText(std::uint64_t seconds);
std::uint64_t secondsFor(std::uint64_t bytes, const Connection& connection);

std::string framesetNameOf(const std::string& fileName);

/// The frameset with the page and, beside it, its statistics. The names are those of the framesets
/// before and after it; empty for none.
Result writeStatistics(const PageReport& page, const std::string& generator,
                       const std::string& previous, const std::string& next, OutputFolder& folder);

}  // namespace web
