#include "module/docview/files/FilePreview.h"

#include <unistd.h>

#include <algorithm>
#include <cmath>

#include "application/Status.h"
#include "base/Answering.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "base/UserText.h"
#include "colour/WAppColorInfo.h"
#include "filters/ForeignPicture.h"
#include "filters/FormatNames.h"
#include "filters/NativeFile.h"
#include "filters/WFilterManager.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/docview/files/CodePages.h"
#include "module/docview/files/DocumentFile.h"
#include "module/docview/files/KeywordSearchDialog.h"
#include "module/docview/files/Opening.h"
#include "names/dialogs/FilePreview.h"
#include "names/texts/files.h"
#include "names/texts/saving.h"
#include "surface/DeviceContext.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CStatic.h"

namespace {

using enum dialogs::FilePreview::Control;
constexpr int longestSide = 256;
/// That the page sends to itself.
constexpr int saveWordsCommand = 200;
/// The clock of the system does not count much further.
constexpr auto latestDay = std::chrono::year(2200) / 1 / 1;

CBitmap bitmapOf(const raster::Image& image) {
  int halvings = 0;
  while (std::max(image.width(), image.height()) >> halvings > longestSide) ++halvings;
  const auto picture = image.picture(halvings, *colour::Conversion::plain());
  return {{picture->width, picture->height}, picture->pixels};
}

/// Small enough to be decoded while the user moves through a list.
CBitmap pictureIn(const filters::Filter& filter, const InputFile& file,
                  const filters::Header& header) {
  // Photographs are decoded at a part of their size.
  const bool isPhotograph = filter.format().id == filters::jpegId;
  const std::uint64_t largest = isPhotograph ? 64 << 20 : 8 << 20;
  if (!header.thumbnail.empty()) {
    const auto image = filters::readSmallPicture(header.thumbnail, 4 * longestSide);
    return image ? bitmapOf(**image) : CBitmap();
  }
  if (filter.format().nature != filters::Format::Nature::picture || file.size() > largest)
    return {};
  Progress progress;
  if (isPhotograph) {
    const auto image = filters::readPicture(file, progress, 0, longestSide);
    return image ? bitmapOf(**image) : CBitmap();
  }
  const auto image = filter.read(file, {}, progress);
  return image ? bitmapOf(*std::get<raster::ImagePtr>(*image)) : CBitmap();
}

/// Whatever a file says, the dialog keeps its size.
std::string shortened(const std::string& line) {
  constexpr std::size_t longest = 160;
  std::u32string letters = toUtf32(line);
  std::ranges::replace(letters, U'\n', U' ');
  return toUtf8(letters.size() > longest ? letters.substr(0, longest) + U'…' : letters);
}

std::string aboutText(const filters::Filter& filter, const InputFile& file,
                      const filters::Header& header,
                      const std::optional<filters::Storing>& storing) {
  std::string text = filters::nameOf(filter.format());
  const auto add = [&text](const std::string& line) {
    if (!line.empty()) text += '\n' + shortened(line);
  };
  add(header.summary.title);
  add(header.summary.subject);
  const filters::Summary& summary = header.summary;
  const auto addAs = [&add](TextId name, const std::string& value) {
    if (!value.empty()) add(filled(loadString(name), {value}));
  };
  addAs(texts::previewProgram, summary.program);
  if (summary.saved > com::FileTime() && summary.saved < std::chrono::sys_days(latestDay)) {
    addAs(texts::previewSaved, timeText(summary.saved));
  }
  addAs(texts::previewSize, fileSizeText(file.size()));
  if (storing) {
    addAs(texts::previewVersion, std::to_string(storing->version));
    if (storing->compression)
      addAs(texts::previewPacked, std::to_string(std::lround(*storing->compression * 100)));
  }
  if (header.size.width > 0) {
    add(filled(loadString(texts::filePixels),
               {std::to_string(header.size.width), std::to_string(header.size.height)}));
  }
  return text;
}

/// An open drawing has its own words, and writes them when it is saved.
bool mayBeDescribed(const std::string& path) {
  const auto file = InputFile::open(path);
  return file && filters::isDrawing(*file) && ::access(path.c_str(), W_OK) == 0 &&
         !FindDocumentByPathName(path);
}

Result installProfile(const colour::Profile& profile) {
  const auto folder = TemporaryFile::createFolder();
  if (!folder) return folder.result();
  std::string name = profile.name();
  std::ranges::replace(name, '/', '_');
  const std::filesystem::path file = folder->path() / (name + ".icc");
  const auto& bytes = profile.bytes();
  const Result written =
      replaceFile(file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
  if (!written) return written;
  const auto installed = g_pVGApp->GetAppColorInfo().catalogue().install(file);
  if (installed)
    StatusSetMessageText(filled(loadString(texts::previewProfileExtracted), {profile.name()}));
  return installed.result();
}

}  // namespace

FilePreview FilePreview::of(const std::string& path) {
  if (!isAnswering(path)) return {};
  const filters::Filter* filter = WFilterManager::instance().AutosenseFile(path);
  const auto file = InputFile::open(path);
  if (!filter || !file) return {};
  const auto header = filter->readHeader(*file);
  if (!header) return {{}, header.reason()};
  const auto storing = filters::storingOf(*file);
  return {pictureIn(*filter, *file, *header),
          aboutText(*filter, *file, *header, storing),
          shortened(header->summary.subject),
          header->summary.keywords,
          header->summary.notes,
          storing ? storing->profile : nullptr};
}

std::string FilePreview::everything() const {
  std::string text = about;
  for (const auto& [name, value] :
       {std::pair(texts::previewKeywords, &keywords), std::pair(texts::previewNotes, &notes)}) {
    if (!value->empty()) text += '\n' + shortened(filled(loadString(name), {*value}));
  }
  return text;
}

FilePreview FilePreview::of(const raster::Image& image) {
  return {.picture = bitmapOf(image)};
}

CBitmap FilePreview::fittedInto(PixelSize size, double scale) const {
  const PixelSize own = picture ? picture.size() : size;
  const double zoom =
      std::min({1.0, double(size.width) / own.width, double(size.height) / own.height});
  const PixelSize shown{std::max(1, int(own.width * zoom)), std::max(1, int(own.height * zoom))};
  const PixelPoint corner{(size.width - shown.width) / 2, (size.height - shown.height) / 2};
  const PixelRect box{corner.x, corner.y, corner.x + shown.width, corner.y + shown.height};

  const surface::Palette& colours = surface::Palette::current();
  const CBitmap fitted(size, scale);
  CDC dc(fitted);
  dc.FillSolidRect({0, 0, size.width, size.height}, colours.window);
  dc.FillSolidRect(box, colours.base);
  if (picture) {
    dc.DrawTransparent(box, picture);
  } else {
    const auto selected = dc.select(CPen{PS_SOLID, 1, colours.border});
    dc.MoveTo(box.left, box.top);
    dc.LineTo(box.right, box.bottom);
    dc.MoveTo(box.right, box.top);
    dc.LineTo(box.left, box.bottom);
  }
  dc.FrameRect(box, colours.border);
  return fitted;
}

PreviewingFileDialog::PreviewingFileDialog(For purpose) : CFileDialog(purpose) {
  options = &page_;
  optionsTemplate = dialogs::filePreview;
}

const MessageMap& PreviewingFileDialog::Page::GetMessageMap() const {
  static const auto map =
      MessageMapOf<Page>(CDialog::GetMessageMap())
          .command(dialogs::FilePreview::findByKeywords,
                   [](Page& page) { page.owner_.findByKeywords(); })
          .command(saveWordsCommand, [](Page& page) { page.owner_.saveWords(); });
  return map;
}

void PreviewingFileDialog::findByKeywords() {
  KeywordSearchDialog search(currentFolder(), this);
  if (search.DoModal() == IDOK) choose(search.paths());
}

PreviewingFileDialog::Words PreviewingFileDialog::typedWords() const {
  return {shown_.path, page_.GetDlgItemText(keywordsField), page_.GetDlgItemText(notesField)};
}

void PreviewingFileDialog::leaveWords() {
  const Words now = typedWords();
  if (now != shown_) unsaved_ = shown_ = now;
}

void PreviewingFileDialog::saveWords() {
  if (!unsaved_) return;
  const Words words = *std::exchange(unsaved_, std::nullopt);
  const std::string name = std::filesystem::path(words.path).filename().string();
  if (AfxMessageBox(filled(loadString(texts::previewSaveWords), {name}),
                    MB_YESNO | MB_ICONQUESTION) != IDYES) {
    return;
  }
  const Result saved = changeSummaryOf(words.path, [&words](filters::Summary& summary) {
    summary.keywords = words.keywords;
    summary.notes = words.notes;
  });
  if (!saved) ShowWarningText(saved.reason());
}

void PreviewingFileDialog::OnCancelled() {
  leaveWords();
  saveWords();
}

void PreviewingFileDialog::OnFileNameChange(const std::string& path) {
  leaveWords();
  // Not from within the list that tells of the change.
  if (unsaved_) page_.PostMessage(WM_COMMAND, saveWordsCommand);
  const FilePreview preview = path.empty() ? FilePreview() : FilePreview::of(path);
  page_.GetDlgItem<CStatic>(pictureLabel)
      ->SetBitmap(path.empty() ? CBitmap()
                               : preview.fittedInto({longestSide, longestSide}, GetScale()));
  page_.SetDlgItemText(aboutLabel, preview.about);
  page_.enableItem(extractProfile, preview.profile != nullptr);
  shown_ = {path, preview.keywords, preview.notes};
  page_.SetDlgItemText(keywordsField, shown_.keywords);
  page_.SetDlgItemText(notesField, shown_.notes);
  // A field may have no room for all of a long text.
  const bool canChange = typedWords() == shown_ && mayBeDescribed(path);
  shown_ = typedWords();
  for (const int field : {keywordsField, notesField}) {
    page_.enableItem(field, canChange);
    // Shows where the words begin.
    page_.GetDlgItem<CEdit>(field)->SetSel({0, 0});
  }
}

void PreviewingFileDialog::OnInitDone() {
  for (const int field : {keywordsField, notesField}) page_.enableItem(field, false);
  fillCodePages(*page_.GetDlgItem<CComboBox>(codePageList));
  page_.enableItem(extractProfile, false);
}

bool PreviewingFileDialog::OnFileNameOK(const std::vector<std::string>& paths) {
  leaveWords();
  saveWords();
  for (const std::string& path : paths) {
    const auto file = InputFile::open(path);
    const auto storing =
        file && page_.IsDlgButtonChecked(extractProfile) ? filters::storingOf(*file) : std::nullopt;
    if (!storing || !storing->profile) continue;
    if (const Result done = installProfile(*storing->profile); !done)
      ShowWarningText(done.reason());
  }
  codePage = codePageIn(*page_.GetDlgItem<CComboBox>(codePageList));
  return true;
}
