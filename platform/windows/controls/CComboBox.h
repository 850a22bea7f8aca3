// A field with a list that drops down; the field may take text of the user's own.
#pragma once

#include <string>
#include <vector>

#include "surface/Bitmap.h"
#include "windows/CWnd.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/ListSample.h"

constexpr int CBN_SELCHANGE = 1;
constexpr int CBN_SETFOCUS = 3;
constexpr int CBN_KILLFOCUS = 4;
/// The user typed in the field.
constexpr int CBN_EDITCHANGE = 5;
/// The list is about to open: time to fill it.
constexpr int CBN_DROPDOWN = 7;
constexpr int CBN_CLOSEUP = 8;
/// The user chose an entry, maybe the same again.
constexpr int CBN_SELENDOK = 9;

/// Places count from 0; -1 is none. Choosing by the program tells nobody.
class CComboBox : public CWnd {
 public:
  int AddString(const std::string& text) { return InsertString(-1, text); }
  int InsertString(int index, const std::string& text);
  void DeleteString(int index);
  void ResetContent();
  /// In place of all entries, and quicker than one by one. None is chosen.
  void SetStrings(const std::vector<std::string>& texts);
  int GetCount() const;

  std::string GetLBText(int index) const;
  void SetItemData(int index, Parameter data);
  Parameter GetItemData(int index) const;
  void SetItemIcon(int index, const std::string& name);
  void SetItemBitmap(int index, const CBitmap& picture);
  void SetSamples(ListSample sample);

  int FindStringExact(const std::string& text, int after = -1) const;
  int FindString(const std::string& start, int after = -1) const;
  int GetCurSel() const;
  void SetCurSel(int index);
  /// Chooses the entry that begins with a text; -1 and no change when there is none.
  int SelectString(const std::string& start);

  /// No list opens: the owner shows something of its own at CBN_DROPDOWN.
  void LeaveOpeningToOwner();
  bool GetDroppedState() const;

  void LimitText(int characters);

 protected:
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
};
