// What a file shows and tells of itself, beside the list of a file dialog.
#pragma once

#include <string>

#include "surface/Bitmap.h"
#include "windows/dialogs/CFileDialog.h"

struct FilePreview {
  /// None for files that have nothing to show.
  CBitmap picture;
  std::string about;

  static FilePreview of(const std::string& path);
};

/// A dialog for opening files, with such a preview.
class PreviewingFileDialog : public CFileDialog {
 public:
  explicit PreviewingFileDialog(For purpose);

 protected:
  void OnFileNameChange(const std::string& path) override;

 private:
  CDialog page_;
};
