// Lets the user change a sheet of labels. What is not in the list of sheets yet is saved there.
#pragma once

#include "document/LabelTemplates.h"
#include "module/options/PaperPreview.h"
#include "module/options/WPageInfo.h"
#include "windows/dialogs/CDialog.h"

class WLabelSetup : public CDialog {
 public:
  /// The list outlives the dialog.
  WLabelSetup(WLabelTemplates& all, LabelTemplate label, const WPageInfo& pages);

  /// As it is listed after OK.
  LabelTemplate label;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void showOwn();
  void show();
  void enableControls();
  void takeNumbers();
  /// Brings margins and gaps into line with the switches.
  void adapt();
  /// False when the user thinks better of it, or it can't be done; he has been told.
  bool save();

  void OnNumber();
  void OnEqual();
  void OnCentred();
  void OnEvenGaps();
  void OnOwn();
  void OnRemove();

  WLabelTemplates& all_;
  /// How the pages are measured.
  const WPageInfo& pages_;
  PaperPreview preview_;
  /// As it was before a switch took over.
  LabelSheet beforeEqual_, beforeCentred_, beforeEven_;
  /// As it was when the user took it out of the list.
  std::optional<LabelTemplate> removed_;
};
