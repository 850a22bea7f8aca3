// What a file shows and tells of itself, beside the list of a file dialog.
#pragma once

#include <string>

#include "colour/Profile.h"
#include "raster/Image.h"
#include "surface/Bitmap.h"
#include "windows/dialogs/CFileDialog.h"

struct FilePreview {
  /// None for files that have nothing to show.
  CBitmap picture;
  /// All that it tells, line by line.
  std::string about = {};
  std::string subject = {};
  /// That is embedded in the file; null for none.
  colour::ProfilePtr profile = {};

  static FilePreview of(const std::string& path);
  static FilePreview of(const raster::Image& image);

  /// The picture with a frame, in the middle of one of that size; a crossed box when there is none.
  CBitmap fittedInto(PixelSize size, double scale) const;
};

/// A dialog for opening files, with such a preview. The profiles that are embedded in them can be
/// made ones of this machine.
class PreviewingFileDialog : public CFileDialog {
 public:
  explicit PreviewingFileDialog(For purpose);

  /// Chosen for those files that don't say it; 0 to find out.
  int codePage = 0;

 protected:
  void OnInitDone() override;
  bool OnFileNameOK(const std::vector<std::string>& paths) override;
  void OnFileNameChange(const std::string& path) override;

 private:
  void findByKeywords();

  /// Tells of its button.
  class Page : public CDialog {
   public:
    explicit Page(PreviewingFileDialog& owner) : owner_(owner) {}

   protected:
    const MessageMap& GetMessageMap() const override;

   private:
    PreviewingFileDialog& owner_;
  };
  Page page_{*this};
};
