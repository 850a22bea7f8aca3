// 128-bit identities of interfaces, classes, commands' items and dockers.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

struct GUID {
  std::uint32_t data1 = 0;
  std::uint16_t data2 = 0;
  std::uint16_t data3 = 0;
  std::array<std::uint8_t, 8> data4{};

  friend constexpr bool operator==(const GUID&, const GUID&) = default;
  friend constexpr auto operator<=>(const GUID&, const GUID&) = default;
  constexpr bool isNull() const { return *this == GUID{}; }
};

using IID = GUID;
using CLSID = GUID;

constexpr GUID nullGuid{};

namespace guid_detail {

constexpr int hexDigit(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'a' && c <= 'f') return c - 'a' + 10;
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  return -1;
}

}  // namespace guid_detail

/// Reads "5f85cce2-041c-11d4-b32e-00a0c9e8a837", with or without braces, in any case.
constexpr std::optional<GUID> parseGuid(std::string_view text) {
  if (text.size() == 38 && text.front() == '{' && text.back() == '}') text = text.substr(1, 36);
  if (text.size() != 36) return std::nullopt;
  std::array<std::uint8_t, 16> bytes{};
  size_t digits = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    if (i == 8 || i == 13 || i == 18 || i == 23) {
      if (text[i] != '-') return std::nullopt;
      continue;
    }
    const int value = guid_detail::hexDigit(text[i]);
    if (value < 0) return std::nullopt;
    bytes[digits / 2] = static_cast<std::uint8_t>(bytes[digits / 2] << 4 | value);
    ++digits;
  }
  GUID guid;
  guid.data1 = std::uint32_t(bytes[0]) << 24 | std::uint32_t(bytes[1]) << 16 |
               std::uint32_t(bytes[2]) << 8 | bytes[3];
  guid.data2 = static_cast<std::uint16_t>(bytes[4] << 8 | bytes[5]);
  guid.data3 = static_cast<std::uint16_t>(bytes[6] << 8 | bytes[7]);
  for (size_t i = 0; i < 8; ++i) guid.data4[i] = bytes[8 + i];
  return guid;
}

/// "{5F85CCE2-041C-11D4-B32E-00A0C9E8A837}"_guid; a wrong text does not compile.
consteval GUID operator""_guid(const char* text, size_t size) {
  return parseGuid(std::string_view(text, size)).value();
}

/// Lower case, without braces.
std::string toText(const GUID& guid);

template <>
struct std::hash<GUID> {
  size_t operator()(const GUID& guid) const noexcept {
    std::uint64_t tail = 0;
    for (const auto byte : guid.data4) tail = tail << 8 | byte;
    const std::uint64_t head =
        std::uint64_t(guid.data1) << 32 | std::uint64_t(guid.data2) << 16 | guid.data3;
    return head * 0x9E3779B97F4A7C15u ^ tail;
  }
};
