#include "base/Markup.h"

std::string escaped(std::string_view text) {
  std::string result;
  result.reserve(text.size());
  for (const char c : text) {
    switch (c) {
      case '&':
        result += "&amp;";
        break;
      case '<':
        result += "&lt;";
        break;
      case '>':
        result += "&gt;";
        break;
      case '"':
        result += "&quot;";
        break;
      default:
        // XML has no way to write other control characters.
        if (static_cast<unsigned char>(c) >= ' ' || c == '\t' || c == '\n') result += c;
    }
  }
  return result;
}
