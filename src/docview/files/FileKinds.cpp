#include "module/docview/files/FileKinds.h"

#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <map>

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/docview/files/FilePreview.h"
#include "module/docview/files/Templates.h"
#include "module/docview/files/WFltSaveDlg.h"
#include "names/dialogs/FileOfKind.h"
#include "names/texts/files.h"
#include "names/texts/saving.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CStatic.h"
#include "windows/dialogs/CFileDialog.h"

namespace fs = std::filesystem;

namespace {

using enum dialogs::FileOfKind::Control;

struct Kind {
  TextId title;
  TextId format;
  /// Empty for drawings, whose ending the product says.
  const char* pattern;
  bool showsPreview = false;
  bool asksForContents = false;
  bool asksForThumbnail = false;
  /// For kinds that are saved under another one.
  TextId titleForSaving = {};

  bool hasOptions() const { return showsPreview || asksForContents || asksForThumbnail; }
};

// In the order of their numbers.
const Kind kinds[] = {
    {texts::openDrawingOfKind, texts::drawingFormat, "", true},
    {texts::saveDrawingAs, texts::drawingFormat, "", false, false, true},
    {texts::openText, texts::textFiles, "*.txt"},
    {texts::readTextBack, texts::textFiles, "*.txt"},
    {texts::writeText, texts::textFiles, "*.txt"},
    {texts::chooseText, texts::textFiles, "*.txt"},
    {texts::choosePrintFile, texts::printFiles, "*.prn"},
    {texts::openPattern, texts::patternFiles, "*.pat"},
    {texts::chooseBitmap, texts::bitmapFiles, "*.bmp;*.BMP"},
    {texts::savePattern, texts::patternFiles, "*.pat", false, false, true},
    {texts::loadStyles, texts::fileStyleSheets, "*.kvd", true},
    {texts::saveStyleSheetAs, texts::fileStyleSheets, "*.kvd", false, true, true},
    {texts::fileLoadTemplate, texts::templateFormat, "*.kvd", true, true},
    {texts::choosePresets, texts::presetFiles, "*.pst"},
    {texts::chooseSymbols, texts::symbolFiles, "*.nsl", false, false, false,
     texts::fileSaveSymbolLibrary},
};

struct Remembered {
  bool savesContents = false;
  bool loadsContents = false;
  std::map<FileKind, int> thumbnails;
};

Remembered& remembered() {
  static Remembered state;
  return state;
}

/// Kinds that don't have a size of their own share that of drawings.
FileKind sizedLike(FileKind kind) {
  return kind == FileKind::savedPattern || kind == FileKind::savedTemplate ? kind
                                                                           : FileKind::savedDrawing;
}

class KindDialog : public CFileDialog {
 public:
  KindDialog(FileKind kind, CWnd* owner, const fs::path& path, bool isOpen)
      : CFileDialog(isOpen ? For::opening : For::saving, owner),
        number_(kind),
        kind_(kinds[int(kind)]),
        isOpen_(isOpen) {
    title = loadString(isOpen || !*kind_.titleForSaving.id ? kind_.title : kind_.titleForSaving);
    const std::string pattern = *kind_.pattern ? kind_.pattern : g_pVGApp->GetDocFilter(true);
    types = {{loadString(kind_.format), pattern}};
    if (kind == FileKind::drawing) {
      types.push_back({loadString(texts::patternFiles), "*.pat"});
      types.push_back({loadString(texts::templateFormat), "*.kvd"});
      types.push_back({loadString(texts::fileAll), "*"});
    }
    // Any drawing has styles.
    if (kind == FileKind::styles)
      types.push_back({loadString(texts::drawingFormat), g_pVGApp->GetDocFilter(true)});
    folder = path.parent_path().string();
    fileName = path.filename().string();
    if (!kind_.hasOptions()) return;
    options = &page_;
    optionsTemplate = dialogs::fileOfKind;
  }

 protected:
  void OnInitDone() override {
    if (!options) return;
    for (const int control : {pictureLabel, aboutLabel})
      page_.showItem(control, kind_.showsPreview);
    page_.showItem(withContents, kind_.asksForContents);
    page_.CheckDlgButton(withContents, GetSaveDialogCheckState(isOpen_));
    for (const int control : {thumbnailLabel, thumbnail})
      page_.showItem(control, kind_.asksForThumbnail);
    fillThumbnailSizes(*page_.GetDlgItem<CComboBox>(thumbnail), GetRememberedHeaderSize(number_));
  }

  void OnFileNameChange(const std::string& path) override {
    if (!kind_.showsPreview) return;
    const FilePreview preview = path.empty() ? FilePreview() : FilePreview::of(path);
    page_.GetDlgItem<CStatic>(pictureLabel)->SetBitmap(preview.picture);
    page_.SetDlgItemText(aboutLabel, preview.everything());
  }

  bool OnFileNameOK(const std::vector<std::string>& paths) override {
    const std::string& path = paths.front();
    if (!isOpen_ && fs::exists(path) && ::access(path.c_str(), W_OK) != 0) {
      ShowWarningText(
          filled(loadString(texts::writeProtected), {fs::path(path).filename().string()}));
      return false;
    }
    if (kind_.asksForContents)
      SetSaveDialogCheckState(isOpen_, page_.IsDlgButtonChecked(withContents));
    if (kind_.asksForThumbnail) {
      const int size = thumbnailSizeIn(*page_.GetDlgItem<CComboBox>(thumbnail));
      remembered().thumbnails[sizedLike(number_)] = size;
      if (number_ == FileKind::savedDrawing)
        g_pVGApp->GetAppPrefs().SetLastSavedKVTImageHeaderSize(size);
    }
    return true;
  }

 private:
  FileKind number_;
  const Kind& kind_;
  bool isOpen_;
  CDialog page_;
};

}  // namespace

FileChoice RunFileDialogByKind(FileKind kind, CWnd* owner, std::string& path, bool isOpen) {
  KindDialog dialog(kind, owner, path, isOpen);
  if (dialog.DoModal() != IDOK) return FileChoice::cancelled;
  path = dialog.GetPathName();
  std::error_code none;
  return fs::exists(path, none) ? FileChoice::existingFile : FileChoice::newFile;
}

void SetSaveDialogCheckState(bool isForLoading, bool state) {
  (isForLoading ? remembered().loadsContents : remembered().savesContents) = state;
}

bool GetSaveDialogCheckState(bool isForLoading) {
  return isForLoading ? remembered().loadsContents : remembered().savesContents;
}

int GetRememberedHeaderSize(FileKind kind) {
  const auto own = remembered().thumbnails.find(sizedLike(kind));
  return own != remembered().thumbnails.end()
             ? own->second
             : g_pVGApp->GetAppPrefs().GetLastSavedKVTImageHeaderSize();
}
