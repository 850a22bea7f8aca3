// Sheets: dialogs of several pages, chosen by tabs or, in a wizard, one after the other.
//
//   WPropertySheet sheet(texts::settings);
//   GeneralPage general;
//   sheet.AddPage(general);
//   if (sheet.DoModal() == IDOK) ...
//
// A page is a CDialog whose file has a QWidget outside. Its window is made when it is first shown.
#pragma once

#include <string>
#include <vector>

#include "base/TextId.h"
#include "windows/dialogs/CDialog.h"

class CPropertySheet;

class CPropertyPage : public CDialog {
 public:
  explicit CPropertyPage(int templateId, TextId caption = {});
  CPropertyPage(int templateId, std::string caption)
      : CDialog(templateId), caption_(std::move(caption)) {}
  ~CPropertyPage() override;

  const std::string& caption() const { return caption_; }
  CPropertySheet* GetSheet() const { return sheet_; }
  /// Enables the sheet's Apply button.
  virtual void SetModified(bool on = true);

  /// The page comes to the front. False leaves the sheet where it was.
  virtual bool OnSetActive();
  /// Another page or OK was chosen. False keeps the page; the base takes the controls' values.
  virtual bool OnKillActive();
  /// Cancel was chosen. False keeps the sheet open.
  virtual bool OnQueryCancel() { return true; }

  /// Where a wizard goes: the template of a page, 0 for the neighbour, -1 to stay.
  virtual int OnWizardNext() { return 0; }
  virtual int OnWizardBack() { return 0; }
  /// False keeps the wizard open.
  virtual bool OnWizardFinish() { return true; }

 protected:
  const MessageMap& GetMessageMap() const override;
  /// What the user sets on the page in front can be applied.
  bool OnCommand(WPARAM wParam, LPARAM lParam) override;
  /// OK and Apply, after all checks. Outside a sheet the page is a dialog like any other.
  void OnOK() override;
  void OnCancel() override;

 private:
  friend class CPropertySheet;

  std::string caption_;
  CPropertySheet* sheet_ = nullptr;
};

// Parts of every sheet by their id.
constexpr int sheetTabs = 12320;
constexpr int ID_WIZBACK = 12323;
constexpr int ID_WIZNEXT = 12324;
constexpr int ID_WIZFINISH = 12325;

/// Buttons of a wizard, added up.
constexpr int PSWIZB_BACK = 1;
constexpr int PSWIZB_NEXT = 2;
constexpr int PSWIZB_FINISH = 4;
constexpr int PSWIZB_DISABLEDFINISH = 8;

class CPropertySheet : public CDialog {
 public:
  explicit CPropertySheet(TextId caption, CWnd* parent = nullptr, int firstPage = 0);
  explicit CPropertySheet(std::string caption, CWnd* parent = nullptr, int firstPage = 0);
  ~CPropertySheet() override;

  /// Before or while the sheet is open. Pages belong to the caller and outlive the sheet.
  void AddPage(CPropertyPage& page);
  void RemovePage(CPropertyPage& page);
  CPropertyPage* GetPage(int index) const;
  CPropertyPage* GetActivePage() const { return GetPage(active_); }
  int GetPageCount() const { return static_cast<int>(pages_.size()); }
  int GetPageIndex(const CPropertyPage* page) const;
  int GetActiveIndex() const { return active_; }
  /// False when the page that is shown, or the new one, refuses.
  bool SetActivePage(int index);

  /// Before the sheet opens. Its answer is then ID_WIZFINISH or IDCANCEL.
  void SetWizardMode() { isWizard_ = true; }
  void SetWizardButtons(int buttons);

  /// Asks or tells every page that has a window. The answers to orders (WM_COMMAND and their like,
  /// and 0x5000 to 0x5FFF) are combined by "and", those to questions by "or".
  LRESULT SendToAllPages(UINT message, WPARAM wParam = {}, LPARAM lParam = {});

 protected:
  const MessageMap& GetMessageMap() const override;
  std::unique_ptr<native::Window> makeNative(const CREATESTRUCT& create) override;
  bool OnInitDialog() override;
  /// The page that is shown knows its help.
  void OnHelp(int control) override;
  void OnOK() override;
  void OnCancel() override;
  virtual void OnApply();

  /// The control by which the user chooses a page; none in a wizard.
  virtual std::unique_ptr<native::Window> makeNavigation();
  virtual bool isNavigationLeft() const { return false; }
  virtual void addToNavigation(CPropertyPage& page);
  virtual void showInNavigation(int page);

  int firstPage_ = 0;

 private:
  friend class CPropertyPage;
  void turn(int direction);
  void finish();
  bool mayLeave();

  std::string caption_;
  std::vector<CPropertyPage*> pages_;
  int active_ = -1;
  bool isWizard_ = false;
};
