// A list of texts, of which one or several are chosen.
#pragma once

#include <string>
#include <vector>

#include "surface/Bitmap.h"
#include "windows/CWnd.h"

constexpr int LBN_SELCHANGE = 1;
constexpr int LBN_DBLCLK = 2;
constexpr int LBN_SETFOCUS = 4;
constexpr int LBN_KILLFOCUS = 5;
/// The tick of an entry may have changed, by the user or by the program.
constexpr int LBN_CHECKCHANGE = 40;
constexpr int LBN_CLICKED = 41;

/// Places count from 0; -1 is none. Choosing by the program tells nobody.
class CListBox : public CWnd {
 public:
  int AddString(const std::string& text) { return InsertString(-1, text); }
  /// Before another entry, or at the end with -1. Answers its place: in a sorted list its own.
  int InsertString(int index, const std::string& text);
  void DeleteString(int index);
  void ResetContent();
  int GetCount() const;

  std::string GetText(int index) const;
  void SetText(int index, const std::string& text);
  /// A number or a record of the program's own.
  void SetItemData(int index, Parameter data);
  Parameter GetItemData(int index) const;
  void SetItemIcon(int index, const std::string& name);
  void SetItemBitmap(int index, const CBitmap& picture);
  /// Gives the entry a box to tick.
  void SetCheck(int index, bool on);
  bool GetCheck(int index) const;

  /// The first entry behind `after` that is the text, or begins with it, whatever the case.
  int FindStringExact(const std::string& text, int after = -1) const;
  int FindString(const std::string& start, int after = -1) const;

  int GetCurSel() const;
  void SetCurSel(int index);
  void SetSel(int index, bool on = true);
  bool GetSel(int index) const;
  std::vector<int> GetSelItems() const;

  /// In the list's own pixels; empty for an entry out of sight.
  PixelRect GetItemRect(int index) const;

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
