// Fields for text, of one line or of several.
#pragma once

#include "windows/CWnd.h"

/// The text changed, by the user or by the program.
constexpr int EN_CHANGE = 0x0300;
constexpr int EN_SETFOCUS = 0x0100;
constexpr int EN_KILLFOCUS = 0x0200;

/// Places in a text, counted in UTF-16 units.
struct TextRange {
  int start = 0;
  int end = 0;

  friend bool operator==(const TextRange&, const TextRange&) = default;
};

class CEdit : public CWnd {
 public:
  TextRange GetSel() const;
  void SetSel(TextRange range);
  void SelectAll();
  /// Puts a text in place of the selected one.
  void ReplaceSel(const std::string& text);
  /// 0 for no limit.
  void LimitText(int characters = 0);

  /// Whether the user changed the text since it was set.
  bool GetModify() const;
  void SetModify(bool on = true);
  void SetReadOnly(bool on = true);
  /// Of several lines: shows spaces and tabs, and where lines end.
  void ShowMarks(bool ofBlanks, bool ofLineEnds);

  void Undo();
  void Cut();
  void Copy();
  void Paste();
  void Clear();

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
