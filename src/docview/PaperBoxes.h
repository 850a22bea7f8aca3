// The boxes for the size of a page: its paper, the sides and how it lies. Each follows the others.
#pragma once

#include <cstdint>

#include "base/Units.h"

class CDialog;

class PaperBoxes {
 public:
  static constexpr double largestSide = 457'200'000;

  struct Controls {
    int papers;
    int width, height;
    int portrait, landscape;
  };
  PaperBoxes(CDialog& dialog, const Controls& controls) : dialog_(dialog), controls_(controls) {}

  void show(std::int32_t width, std::int32_t height, Unit unit, Resolution across, Resolution up);
  /// The list of papers may have become another one.
  void showPapers();

  // The user has changed a side, chosen a paper, or turned the page.
  void takeSize();
  void takePaper();
  void turn(bool isLandscape);

  std::int32_t width() const { return width_; }
  std::int32_t height() const { return height_; }

 private:
  void setSize(std::int32_t width, std::int32_t height);
  void showPaper();

  CDialog& dialog_;
  Controls controls_;
  std::int32_t width_ = 0;
  std::int32_t height_ = 0;
};
