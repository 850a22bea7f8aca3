// Where pictures go, and in which format.
#pragma once

#include "module/albums/Album.h"
#include "module/albums/ExportBatch.h"
#include "windows/dialogs/CDialog.h"

namespace albums {

class CExportDialog : public CDialog {
 public:
  /// It begins as the last export ended.
  CExportDialog(const Album& album, const std::vector<AlbumFile>& files);

  const ExportTarget& target() const { return target_; }
  bool goesDeeper() const { return goesDeeper_; }
  bool asksForOptions() const { return asksForOptions_; }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  const filters::Filter& chosen() const;
  void OnFormat();
  void OnBrowse();

  std::vector<const filters::Filter*> filters_;
  /// Of the lines in the list of colours; the first has none.
  std::vector<std::optional<raster::Kind>> kinds_;
  ExportTarget target_;
  bool hasFolders_;
  bool goesDeeper_ = false;
  bool asksForOptions_ = true;
};

/// Asks for the format's own options too. ECANCELED when the user wants no export.
Outcome<std::shared_ptr<ExportBatch>> askForExport(Album album);

}  // namespace albums
