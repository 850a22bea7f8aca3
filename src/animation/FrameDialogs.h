// Dialogs that add frames, take them away and name them. They work on the active drawing, at the
// frame that the user looks at.
#pragma once

#include "windows/dialogs/CDialog.h"

/// How many frames, and on which side of the active one.
class FrameCountDialog : public CDialog {
 public:
  FrameCountDialog(int templateId, int countBox) : CDialog(templateId), countBox_(countBox) {}

 protected:
  bool OnInitDialog() override;
  void OnOK() override;
  virtual Result apply(int count, bool isBefore) = 0;

 private:
  int countBox_;
};

class WInsertFrameDialog : public FrameCountDialog {
 public:
  WInsertFrameDialog();

 protected:
  Result apply(int count, bool isBefore) override;
};

class WDeleteFrameDialog : public FrameCountDialog {
 public:
  WDeleteFrameDialog();

 protected:
  bool OnInitDialog() override;
  Result apply(int count, bool isBefore) override;
};

class WLabelFrameDialog : public CDialog {
 public:
  WLabelFrameDialog();

 protected:
  void DoDataExchange(CDataExchange& dx) override;
  void OnOK() override;

 private:
  std::string label_;
};
