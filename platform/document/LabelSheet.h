// How labels lie on their sheet, as a drawing keeps it. Each is as large as a page.
#pragma once

#include <cstdint>
#include <string>

class WPrefsDoc;

/// Lengths are in document units.
struct LabelSheet {
  /// 0 for as many as there is room for.
  int columns = 0;
  int rows = 0;
  std::int32_t gapAcross = 0;
  std::int32_t gapDown = 0;
  /// 0 for whichever sheet is printed on: then they stand in its middle.
  std::int32_t width = 0;
  std::int32_t height = 0;
  // What stays free at the edges of the sheet.
  std::int32_t left = 0;
  std::int32_t top = 0;
  std::int32_t right = 0;
  std::int32_t bottom = 0;
  bool isRounded = false;
  /// Who lists it, and as what; empty for one that is in no list.
  std::string maker = {};
  std::string name = {};

  bool operator==(const LabelSheet&) const = default;
};

LabelSheet labelSheetOf(const WPrefsDoc& preferences);
void setLabelSheet(WPrefsDoc& preferences, const LabelSheet& sheet);
