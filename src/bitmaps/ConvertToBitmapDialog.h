// Asks what a bitmap made of the selected objects shall be like, and says how much room it takes.
#pragma once

#include "document/operations/BitmapMaking.h"
#include "panels/BoundPage.h"

class ConvertToBitmapDialog : public panels::BoundPage {
 public:
  /// Begins with what the user chose last. `area` is what the objects take on the page.
  ConvertToBitmapDialog(const Rect& area, std::shared_ptr<const colour::Conversion> colours);

  /// What the colour mode has no use for is off here, and comes back with another mode.
  IDrawConvertToBitmapData wanted() const;

 protected:
  void bind() override;
  void showRest() override;
  bool OnCommand(WPARAM wParam, LPARAM lParam) override;
  void OnOK() override;

 private:
  /// What is typed, with or without its unit; nothing for what is no resolution.
  std::optional<int> typedResolution() const;
  std::uint64_t bytes() const;

  const Rect area_;
  IDrawConvertToBitmapData data_;
};
