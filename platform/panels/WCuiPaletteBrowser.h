// The panel with all palettes: a tick shows one at the edge of the window.
#pragma once

#include "base/Event.h"
#include "colour/WClrPaletteMgr.h"
#include "names/dialogs/PaletteBrowser.h"
#include "windows/dialogs/CDialog.h"

class WCuiOspManager;

class WCuiPaletteBrowser : public CDialog {
 public:
  static constexpr int layout = dialogs::paletteBrowser;

  explicit WCuiPaletteBrowser(WCuiOspManager& bars) : bars_(bars) {}

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  // A panel is not left by Enter or Escape.
  void OnOK() override {}
  void OnCancel() override {}

 private:
  void list();
  void OnIdle();
  void OnTick();
  void OnEdit();

  WCuiOspManager& bars_;
  std::vector<WClrPaletteMgr::Known> palettes_;
  /// Those that were ticked last.
  std::vector<std::filesystem::path> shown_;
  bool isListing_ = false;
  Subscription changes_;
};
