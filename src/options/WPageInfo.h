// What the pages for paper, layout and background change together, in one step that can be undone.
#pragma once

#include "document/operations/Pages.h"
#include "document/preferences/WPrefsDoc.h"
#include "windows/dialogs/CPropertySheet.h"

struct WPageInfo {
  IDrawPageSetupData setup;
  LabelInfo labels;
  bool addsFrame = false;

  /// Whether the drawing would stay as it is.
  bool IsEqual(const WPageInfo& other) const;
  bool isForLabels() const;
  void setForLabels(bool on);
};

/// A page that changes some of it. The last one that takes its values after OK changes the drawing.
class WSPageInfoPageBase : public CPropertyPage {
 public:
  using CPropertyPage::CPropertyPage;

 protected:
  bool OnInitDialog() override;
  void OnOK() override;

  WPageInfo& GetPageInfo() const;

 private:
  struct Shared;
  std::shared_ptr<Shared> shared_;
};
