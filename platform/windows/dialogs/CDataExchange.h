// Values that travel between a dialog's controls and its members, in DoDataExchange.
#pragma once

#include <string>

class CDialog;
class CWnd;

/// After the first value that cannot be taken the others are left alone.
class CDataExchange {
 public:
  CDataExchange(CDialog& dialog, bool save) : m_bSaveAndValidate(save), dialog_(dialog) {}

  CDialog& dialog() const { return dialog_; }
  /// True: from the controls to the members.
  const bool m_bSaveAndValidate;

  /// Tells the user what is wrong with a control and takes him there.
  void Fail(int control, const std::string& message);
  bool hasFailed() const { return failed_; }

 private:
  CDialog& dialog_;
  bool failed_ = false;
};

void DDX_Text(CDataExchange& dx, int control, std::string& value);
void DDX_Text(CDataExchange& dx, int control, int& value);
void DDX_Text(CDataExchange& dx, int control, double& value);
/// BST_UNCHECKED, BST_CHECKED or BST_INDETERMINATE.
void DDX_Check(CDataExchange& dx, int control, int& value);
/// The text of a combo box.
void DDX_CBString(CDataExchange& dx, int control, std::string& value);
/// The value of a numeric box.
void DDX_SpinCtrl(CDataExchange& dx, int control, double& value);

/// Keeps the field from taking more characters.
void DDV_MaxChars(CDataExchange& dx, int control, const std::string& value, int most);
