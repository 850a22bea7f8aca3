// Asks for the parameters of any effect.
#pragma once

#include <functional>
#include <optional>

#include "base/Files.h"
#include "raster/effects/Catalogue.h"
#include "windows/dialogs/CDialog.h"

class EffectDialog : public CDialog {
 public:
  explicit EffectDialog(raster::effects::Settings settings);

  /// What the controls say.
  raster::effects::Settings settings;
  /// Hears it after each step.
  std::function<void(const raster::effects::Settings&)> onChange;
  /// The part of the screen that shows the picture, which the dialog leaves free.
  PixelRect subjectOnScreen;

 protected:
  std::filesystem::path templateFile() const override;
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  bool OnCommand(WPARAM wParam, LPARAM lParam) override;

 private:
  void OnSlider(LPARAM slider);
  void OnReset();
  void chooseColour(std::size_t parameter);

  /// Calls work(parameter, its place).
  template <class Work>
  void forEach(Work work) const;
  /// The entry of lists that is seen.
  std::size_t entry() const;
  void show();
  void read();
  void tell();

  std::optional<TemporaryFile> template_;
};
