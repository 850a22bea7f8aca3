/*
 * Writes parameter bytes as pairs of hexadecimal digits and reads them back.
 */
#include "plugins/Parameters.h"

#include <cstdint>
#include <cstdlib>

namespace plugins {

std::string toText(const std::string& parameters) {
  constexpr char digits[] = "0123456789abcdef";
  std::string text;
  // Zeros between other bytes stay: 01 00 2a 00 00 becomes "01002a". Nothing but zeros gives an
  // empty text.
  const std::size_t last = parameters.find_last_not_of('\0');
  for (const char c : parameters.substr(0, last == parameters.npos ? 0 : last + 1)) {
    text += {digits[std::uint8_t(c) >> 4], digits[std::uint8_t(c) & 15]};
  }
  return text;
}

std::string fromText(const std::string& text) {
  std::string parameters;
  for (std::size_t i = 0; i + 1 < text.size(); i += 2) {
    parameters += char(std::strtol(text.substr(i, 2).c_str(), nullptr, 16));
  }
  return parameters;
}

}  // namespace plugins
