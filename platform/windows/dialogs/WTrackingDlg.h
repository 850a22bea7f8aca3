// Dialogs and sheets that come back where the user left them.
#pragma once

#include "windows/dialogs/CPropertySheet.h"

/// Remembers the place of one dialog, by its template or by a name. Written once, at its end.
class WWindowPosRecord {
 public:
  /// Without an owner nothing is remembered.
  WWindowPosRecord() = default;
  WWindowPosRecord(CWnd& owner, std::string name) : owner_(&owner), name_(std::move(name)) {}

  bool Restore();
  /// `page` is that of a sheet.
  void Save(int page = -1);
  int lastPage() const;

 private:
  CWnd* owner_ = nullptr;
  std::string name_;
  bool saved_ = false;
};

class WTrackingDlg : public CDialog {
 public:
  WTrackingDlg() = default;
  explicit WTrackingDlg(int templateId, CWnd* parent = nullptr)
      : CDialog(templateId, parent), place_(*this, std::to_string(templateId)) {}

  bool DestroyWindow() override;

 protected:
  bool OnInitDialog() override;
  /// For the first time, when no place is known yet.
  void CenterIfNotRestored(CWnd* over);

 private:
  WWindowPosRecord place_;
};

/// Opens on the page that was used last, unless it is told another one.
class WTrackingPropSheet : public CPropertySheet {
 public:
  explicit WTrackingPropSheet(TextId caption, CWnd* parent = nullptr, int firstPage = -1)
      : CPropertySheet(caption, parent, firstPage), place_(*this, caption.id) {}
  explicit WTrackingPropSheet(std::string caption, CWnd* parent = nullptr, int firstPage = -1)
      : CPropertySheet(caption, parent, firstPage), place_(*this, caption) {}

  bool DestroyWindow() override;

 protected:
  bool OnInitDialog() override;

 private:
  WWindowPosRecord place_;
};
