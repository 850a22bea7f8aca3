// Where pictures go, and in which format.
#pragma once

#include "module/albums/Album.h"
#include "module/albums/ExportBatch.h"
#include "windows/dialogs/CDialog.h"

namespace albums {

class CExportDialog : public CDialog {
 public:
  /// It begins as the last export ended, and offers the formats that suit all files.
  explicit CExportDialog(Album& album);

  const ExportTarget& target() const { return target_; }
  bool goesDeeper() const { return goesDeeper_; }
  bool asksForOptions() const { return asksForOptions_; }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  const filters::Filter& chosen() const;
  void findFormats();
  void listFormats();
  void OnSubfolders();
  void OnFormat();
  void OnBrowse();

  Album& album_;
  std::vector<const filters::Filter*> filters_;
  /// Of the lines in the list of colours; the first has none.
  std::vector<std::optional<std::int32_t>> imageTypes_;
  ExportTarget target_;
  bool goesDeeper_ = false;
  bool asksForOptions_ = true;
};

/// Asks for the format's own options too. Cancelled when the user wants no export.
Outcome<std::shared_ptr<ExportBatch>> askForExport(Album album);

}  // namespace albums
