// Asks for the name of a style and which attributes it is to carry.
#pragma once

#include "module/controls/WStyleTree.h"
#include "module/docview/WVGDoc.h"
#include "names/dialogs/SaveStyle.h"
#include "windows/dialogs/WTrackingDlg.h"

class WStyleSaveDialog : public WTrackingDlg {
 public:
  struct Request {
    /// As the user knows it.
    std::string name;
    /// The style that is saved; under another name it becomes a new one.
    WStylePtr style;
    STYLEFLAGS flags;
  };

  WStyleSaveDialog(const WVGDoc& document, Request& request)
      : WTrackingDlg(dialogs::saveStyle), document_(document), request_(request) {}

 protected:
  using enum dialogs::SaveStyle::Control;

  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void updateButton();
  bool mayTake(const std::string& name);

  const WVGDoc& document_;
  Request& request_;
  std::optional<WStyleTree> tree_;
};

/// The look of the selected object or of the edited text becomes a style. The user says its name,
/// or none.
void SaveStyleFromSelection(WVGDoc& document);
