// Dialogs. To make one:
//
// 1. Draw it in Qt Designer and save it as resources/dialogs/Copies.ui, with layouts, so that
//    it fits every language and font. The outermost widget gets a dynamic property `dialogId`, a
//    number, and each control that the program speaks to one called `controlId`; the code knows
//    them by the names of the file and of the widgets. OK, Cancel, Apply and Help are a
//    QDialogButtonBox: they have their ids. Texts are ids from resources/texts: <ui version="4.0"
//    idbasedtr="true"> at the top, and <string id="copies.title"/> for each. The outermost widget
//    is a QDialog for a window, a QWidget for a page of a sheet or a panel. Further classes, such
//    as "NumericBox" and "Canvas", are promoted widgets; native/Controls.cpp lists them all.
// 2. Derive a class, bind what the user changes and handle what happens:
//
//      #include "names/dialogs/Copies.h"
//
//      class CCopiesDialog : public CDialog {
//       public:
//        explicit CCopiesDialog(CWnd* parent = nullptr) : CDialog(dialogs::copies, parent) {}
//        int copies = 1;
//        std::string name;
//
//       protected:
//        using enum dialogs::Copies::Control;
//        void DoDataExchange(CDataExchange& dx) override {
//          DDX_Text(dx, nameField, name);
//          DDX_Text(dx, copiesBox, copies);
//        }
//        const MessageMap& GetMessageMap() const override {
//          static const auto map = MessageMapOf<CCopiesDialog>(CDialog::GetMessageMap())
//                                      .command(resetButton, &CCopiesDialog::OnReset)
//                                      .control(EN_CHANGE, nameField, &CCopiesDialog::OnName);
//          return map;
//        }
//      };
//
// 3. Open it: CCopiesDialog dialog; if (dialog.DoModal() == IDOK) { ... dialog.copies ... }
#pragma once

#include <filesystem>
#include <string>

#include "windows/CWinApp.h"
#include "windows/dialogs/CDataExchange.h"

class CDialog : public CWnd {
 public:
  CDialog() = default;
  /// Without a parent the dialog belongs to the main window, or to the dialog that is open.
  explicit CDialog(int templateId, CWnd* parent = nullptr)
      : templateId_(templateId), parent_(parent) {}
  ~CDialog() override;

  /// Opens the dialog and waits for its end. The answer is what EndDialog got; -1 when the dialog
  /// could not be opened.
  virtual int DoModal();
  /// Opens it without waiting, or puts it into its parent when it is a page. It lives as long as
  /// its window or its object, whichever ends first.
  virtual bool Create(int templateId, CWnd* parent = nullptr);
  void EndDialog(int result);

  /// Takes the controls' values into the members, or shows the members in the controls. False when
  /// the user has to correct something first: he has been told and stands in the field.
  bool UpdateData(bool save = true);

  // Controls by their id.
  void SetDlgItemText(int id, const std::string& text);
  std::string GetDlgItemText(int id) const;
  void CheckDlgButton(int id, int check);
  int IsDlgButtonChecked(int id) const;
  /// Checks one of a row of radio buttons.
  void CheckRadioButton(int first, int last, int checked);
  /// The checked one of a row; 0 for none.
  int GetCheckedRadioButton(int first, int last) const;
  void enableItem(int id, bool on = true);
  void showItem(int id, bool on = true);
  /// The button that Enter presses.
  void SetDefID(int id);
  /// Enables and checks the buttons whose ids are commands, as menus do it. For idle turns.
  void UpdateDialogControls();

  int templateId() const { return templateId_; }

  bool OnCmdMsg(UINT id, int code, CCmdUI* ui = nullptr,
                CommandHandlerInfo* info = nullptr) override;

 protected:
  const MessageMap& GetMessageMap() const override;
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
  LRESULT DefWindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

  /// Where the dialog is drawn.
  virtual std::filesystem::path templateFile() const;
  /// The controls stand and are not shown yet. The base shows the members in them. False: the
  /// focus stays where the dialog has put it; else the first control gets it.
  virtual bool OnInitDialog();
  virtual void DoDataExchange(CDataExchange&) {}
  /// F1 in a control, or the Help button with 0.
  virtual void OnHelp(int control);
  /// What the manual tells of the dialog, for those that are drawn anew each time.
  virtual int helpTopic() const { return templateId_; }
  virtual void OnOK();
  virtual void OnCancel();
  /// Takes the numbers that are still being typed. False when one was no value and the old one is
  /// back: the user has been told and stands in its field.
  bool takeTyped();

 private:
  bool open(CWnd* parent);

  int templateId_ = 0;
  CWnd* parent_ = nullptr;
  int result_ = -1;
  bool isRunning_ = false;
};
