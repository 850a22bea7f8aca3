#include "base/Address.h"

#include <cstdio>

std::string encodedPath(std::string_view path) {
  std::string all;
  for (const char each : path) {
    const bool isPlain = (each >= 'a' && each <= 'z') || (each >= 'A' && each <= 'Z') ||
                         (each >= '0' && each <= '9') ||
                         std::string_view("/-_.~").find(each) != std::string_view::npos;
    if (isPlain) {
      all += each;
      continue;
    }
    char number[4];
    std::snprintf(number, sizeof number, "%%%02X", unsigned(static_cast<unsigned char>(each)));
    all += number;
  }
  return all;
}
