// Which part of a picture is imported, and in how many pixels.
#pragma once

#include "module/filters/CropFrame.h"
#include "windows/dialogs/CDialog.h"

class ImportPictureDialog : public CDialog {
 public:
  ImportPictureDialog(std::string name, raster::ImagePtr image);

  /// After OK: the part, and the pixels that it gets. It stays as large on the page.
  PixelRect area;
  PixelSize size;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  int numberIn(int box);
  void OnArea();
  void OnResolution();
  void OnWidth();
  void OnHeight();
  void show();

  std::string name_;
  raster::ImagePtr image_;
  CropFrame frame_;
  /// How many new pixels come of an old one, along each side.
  double scale_ = 1;
};
