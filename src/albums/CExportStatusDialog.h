// How far an export of many files is. The user works on meanwhile, and can stop it here.
#pragma once

#include <functional>

#include "module/albums/ExportBatch.h"
#include "windows/dialogs/CDialog.h"

namespace albums {

class CExportStatusDialog : public CDialog {
 public:
  CExportStatusDialog(std::shared_ptr<const ExportBatch> batch, std::function<void()> stop)
      : batch_(std::move(batch)), stop_(std::move(stop)) {}

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnCancel() override;

 private:
  void refresh();

  std::shared_ptr<const ExportBatch> batch_;
  std::function<void()> stop_;
};

}  // namespace albums
