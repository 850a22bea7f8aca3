// The list below the buttons for undo and redo: a click takes all steps down to there.
#pragma once

#include "names/dialogs/Steps.h"
#include "windows/dialogs/CDialog.h"

class WVGDoc;

class WUndoRedoDlg : public CDialog {
 public:
  static constexpr int layout = dialogs::steps;

  WUndoRedoDlg(WVGDoc& document, bool isUndo)
      : CDialog(layout), document_(document), isUndo_(isUndo) {}

  bool isDone() const { return isDone_; }
  /// How many steps the user wants; 0 when he has changed his mind.
  int chosen() const { return chosen_; }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;
  void OnCancel() override { isDone_ = true; }

 private:
  void FillList();
  void ShowStatus(int place);
  void OnPoint();

  WVGDoc& document_;
  const bool isUndo_;
  int chosen_ = 0;
  bool isDone_ = false;
};

/// `button` lies on the screen.
void showUndoSteps(CWnd& frame, const PixelRect& button);
void showRedoSteps(CWnd& frame, const PixelRect& button);
