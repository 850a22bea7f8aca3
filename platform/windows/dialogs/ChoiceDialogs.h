// The desktop's own dialogs for a colour and for a font.
#pragma once

#include <array>
#include <optional>
#include <string>

/// Red, green and blue from 0 to 255. Nothing when the user cancels.
std::optional<std::array<int, 3>> chooseColour(std::array<int, 3> preset);

struct ChosenFont {
  std::string face;
  int points = 12;
  int weight = 400;
  bool italic = false;
  bool underline = false;
  bool strikeOut = false;
};
std::optional<ChosenFont> chooseFont(const ChosenFont& preset);
