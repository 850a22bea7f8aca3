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

std::string_view loginIn(std::string_view address) {
  const std::size_t slashes = address.find("//");
  if (slashes != address.npos) address.remove_prefix(slashes + 2);
  const std::string_view host = address.substr(0, address.find_first_of("/?#"));
  return host.substr(0, host.rfind('@') + 1);
}

std::string withoutLogin(std::string_view address) {
  const std::string_view login = loginIn(address);
  return std::string(address.data(), login.data()).append(login.end(), address.end());
}
