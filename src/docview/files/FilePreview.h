// What a file shows and tells of itself, beside the list of a file dialog.
#pragma once

#include <optional>
#include <string>

#include "colour/Profile.h"
#include "raster/Image.h"
#include "surface/Bitmap.h"
#include "windows/dialogs/CFileDialog.h"

struct FilePreview {
  /// None for files that have nothing to show.
  CBitmap picture;
  /// What it tells, line by line; without its keywords and notes.
  std::string about = {};
  std::string subject = {};
  std::string keywords = {};
  std::string notes = {};
  /// That is embedded in the file; null for none.
  colour::ProfilePtr profile = {};

  static FilePreview of(const std::string& path);
  static FilePreview of(const raster::Image& image);

  /// With keywords and notes.
  std::string everything() const;

  /// The picture with a frame, in the middle of one of that size; a crossed box when there is none.
  CBitmap fittedInto(PixelSize size, double scale) const;
};

/// A dialog for opening files, with such a preview. The profiles that are embedded in them can be
/// made ones of this machine, and drawings get other keywords and notes without being opened.
class PreviewingFileDialog : public CFileDialog {
 public:
  explicit PreviewingFileDialog(For purpose);

  /// Chosen for those files that don't say it; 0 to find out.
  int codePage = 0;

 protected:
  void OnInitDone() override;
  bool OnFileNameOK(const std::vector<std::string>& paths) override;
  void OnFileNameChange(const std::string& path) override;
  void OnCancelled() override;

 private:
  /// What the user can change of a drawing.
  struct Words {
    std::string path = {};
    std::string keywords = {};
    std::string notes = {};
    bool operator==(const Words&) const = default;
  };

  void findByKeywords();
  Words typedWords() const;
  /// Remembers what was typed for the file that is shown.
  void leaveWords();
  /// Asks first.
  void saveWords();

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
  /// As the fields had them first.
  Words shown_;
  std::optional<Words> unsaved_;
};
