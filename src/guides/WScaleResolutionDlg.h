// Lets the user hold a ruler against the screen: two rulers are drawn there in the resolution that
// he changes until they agree with his own.
#pragma once

#include "application/TrueSize.h"
#include "names/dialogs/ScreenResolution.h"
#include "windows/dialogs/CDialog.h"

/// What it begins with, and what the user has found. True when that is something else.
bool RunScreenResolutionDialog(ScreenResolution& resolution, bool isMetric);

class WScaleResolutionDlg : public CDialog {
 public:
  WScaleResolutionDlg(const ScreenResolution& resolution, bool isMetric);

  const ScreenResolution& resolution() const { return resolution_; }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  class Rulers : public CWnd {
   public:
    Rulers(const ScreenResolution& resolution, bool isMetric)
        : resolution_(resolution), isMetric_(isMetric) {}

   protected:
    const MessageMap& GetMessageMap() const override;
    void OnPaint();

   private:
    const ScreenResolution& resolution_;
    bool isMetric_;
  };

  void OnChange();

  ScreenResolution resolution_;
  /// The rulers show centimetres.
  bool isMetric_;
  Rulers rulers_{resolution_, isMetric_};
};
