// How a character is repeated over the page.
#pragma once

#include <cstdint>

/// How far apart the copies stand.
struct SymbolTileOptions {
  std::int32_t across = 0;
  std::int32_t up = 0;
  /// Every other row is moved by half a step.
  bool isBrick = false;

  /// As the user has left them.
  static SymbolTileOptions ofUser();
};

/// Lets the user set the options. False when he has cancelled that.
bool runSymbolTileDialog();
