// Dialogs that ask how the colours of a bitmap shall be changed, and show what becomes of it.
#pragma once

#include "names/dialogs/BlackAndWhite.h"
#include "names/dialogs/LimitedColours.h"
#include "raster/ColourMode.h"
#include "windows/dialogs/CDialog.h"

class ColourModeDialog : public CDialog {
 public:
  /// What the controls said last.
  const raster::ColourMode& mode() const { return mode_; }

 protected:
  ColourModeDialog(int templateId, const raster::ImagePtr& image);

  /// Reads the controls, and enables those that count.
  virtual raster::ColourMode read() = 0;
  void showPreview();

  bool OnInitDialog() override;
  bool OnCommand(WPARAM wParam, LPARAM lParam) override;
  void OnOK() override;

 private:
  /// Small enough to follow the hand.
  raster::ImagePtr sample_;
  raster::ColourMode mode_;
};

class BlackAndWhiteDialog : public ColourModeDialog {
 public:
  explicit BlackAndWhiteDialog(const raster::ImagePtr& image)
      : ColourModeDialog(dialogs::blackAndWhite, image) {}

 protected:
  bool OnInitDialog() override;
  raster::ColourMode read() override;
};

class PalettedDialog : public ColourModeDialog {
 public:
  explicit PalettedDialog(const raster::ImagePtr& image)
      : ColourModeDialog(dialogs::limitedColours, image) {}

 protected:
  bool OnInitDialog() override;
  raster::ColourMode read() override;
};

/// Begins with the inks that the bitmap has.
class DuotoneDialog : public ColourModeDialog {
 public:
  explicit DuotoneDialog(const raster::ImagePtr& image);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  raster::ColourMode read() override;

 private:
  void OnColour(UINT button);
  void OnOverprintColour();
  void OnUse();
  void OnLoad();
  void OnSave();
  std::array<int, 4>& shownOverprint();

  raster::Duotone duotone_;
};
