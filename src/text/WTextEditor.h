// Edits the words of a text in a window of its own. The drawing shows each change at once; who
// opens the window keeps them or takes them back.
#pragma once

#include "document/TUSR.h"
#include "panels/BoundFields.h"
#include "windows/controls/CEdit.h"
#include "windows/dialogs/WTrackingDlg.h"
#include "windows/transfer/COleDropTarget.h"

class WTextEditor : public WTrackingDlg {
 public:
  explicit WTextEditor(TEXT& text);

  /// The keys that have the same meaning in the drawing.
  bool PreTranslateMessage(MSG& message) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  /// Enter in a list takes what is typed there, and no more.
  void OnOK() override;

 private:
  /// Takes the words of files that are dropped on the text.
  class FileTarget : public COleDropTarget {
   public:
    bool takes(const COleDataObject& data) const override;
    unsigned OnDragOver(CWnd& box, const COleDataObject& data, UINT keys, PixelPoint at) override;
    bool OnDrop(CWnd& box, const COleDataObject& data, unsigned effect, PixelPoint at) override;
  };

  void OnWords();
  void OnChange(UINT id);
  void OnOpen(UINT id) { fields_.fill(int(id)); }
  void OnTool(UINT id);
  void refresh();
  /// What a writing tool has changed or found in the text shows in the box too.
  void follow();
  CEdit& box() const;
  /// The text, with the letters selected that the box has.
  TEXT& selected();
  void select(text::Range range);

  TEXT& text_;
  /// As the box had them when they went into the text.
  std::u32string words_;
  /// As the box had it last.
  text::Range chosen_;
  /// Of the selected letters, with the sizes that they have on the page.
  TXT_Attributes look_;
  panels::BoundFields fields_{*this};
  FileTarget files_;
};
