// Asks for the parameters of any effect.
#pragma once

#include <functional>
#include <optional>

#include "base/Files.h"
#include "panels/CurveEditor.h"
#include "panels/PictureView.h"
#include "raster/effects/Catalogue.h"
#include "windows/dialogs/CDialog.h"

class EffectDialog : public CDialog {
 public:
  /// Where the effect is for drawn objects alone there is no picture.
  EffectDialog(raster::effects::Settings settings, raster::ImagePtr image);

  /// False when it can't be shown, since there is no room on the disk for its drawing.
  const Result& isDrawn() const { return isDrawn_; }

  /// What the controls say.
  raster::effects::Settings settings;
  /// Hears it after each step.
  std::function<void(const raster::effects::Settings&)> onChange;
  /// The part of the screen that shows the picture, which the dialog leaves free.
  PixelRect subjectOnScreen;

 protected:
  std::filesystem::path templateFile() const override;
  const MessageMap& GetMessageMap() const override;
  int helpTopic() const override;
  bool OnInitDialog() override;
  bool OnCommand(WPARAM wParam, LPARAM lParam) override;

 private:
  void OnSlider(LPARAM slider);
  void OnReset();
  void chooseColour(std::size_t parameter);
  /// The next click into the picture gives the parameter its colour.
  void pickColour(std::size_t parameter);
  void takeColour(std::size_t parameter, const colour::Colour& colour);
  void initPictures();
  /// A part of the picture in which the colour that shall be replaced stands out.
  raster::ImagePtr withFoundColour(const raster::ImagePtr& part) const;
  void showLevels();
  void showCurve(std::size_t parameter);
  void readCurve(std::size_t parameter);

  /// Calls work(parameter, its place).
  template <class Work>
  void forEach(Work work) const;
  /// The entry of lists that is seen.
  std::size_t entry() const;
  void show();
  void read();
  void tell();

  std::optional<TemporaryFile> template_;
  Result isDrawn_;
  raster::ImagePtr image_;
  raster::Histogram histogram_;
  panels::PictureView picture_;
  panels::CurveEditor levels_;
  panels::CurveEditor curve_;
  /// Of the curve that is seen.
  panels::CurveEditor::Handles handles_;
};
