// The dialog in which the user makes, names and deletes the data fields of a drawing, and says how
// their values are written.
#pragma once

#include "document/DataFields.h"
#include "module/docview/WVGDoc.h"
#include "names/dialogs/DataFields.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/dialogs/CDialog.h"

class FieldEditor : public CDialog {
 public:
  explicit FieldEditor(WVGDoc& document);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;

 private:
  class Rows;

  CRowsCtrl& list() const { return *GetDlgItem<CRowsCtrl>(dialogs::DataFields::fields); }
  /// Those that are chosen, in their order.
  std::vector<document::DataField> chosen() const;
  /// Changes all of them as one step.
  void change(const std::vector<document::DataField>& fields,
              const std::function<void(document::DataField&)>& edit);
  void refresh();

  void OnNew();
  void OnDelete();
  void OnSwitch(UINT control);
  void OnFormat();
  void OnGiveToObjects();

  WVGDoc& document_;
  std::shared_ptr<Rows> rows_;
};

/// Lets the user choose how the values of a field are written. False when he cancels.
bool chooseFieldFormat(std::string& format);
