#include "module/albums/ExportDialog.h"

#include <algorithm>
#include <cerrno>

#include "application/Desktop.h"
#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "colour/WAppColorInfo.h"
#include "filters/FormatNames.h"
#include "filters/PictureFilter.h"
#include "filters/WFilterManager.h"
#include "filters/exchange/PictureDrawing.h"
#include "module/albums/SheetOptions.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/controls/Busy.h"
#include "module/docview/files/Exporting.h"
#include "module/docview/files/FormatTypes.h"
#include "module/filters/FormatOptionsDialog.h"
#include "names/dialogs/ExportPictures.h"
#include "names/texts/albums.h"
#include "windows/controls/CComboBox.h"
#include "windows/dialogs/CFileDialog.h"

namespace albums {

namespace fs = std::filesystem;

namespace {

using filters::Filter;
using Nature = filters::Format::Nature;
using enum dialogs::ExportPictures::Control;

constexpr const char* section = "Media Folders Export";

/// Those that all of the files can be written in. Only a drawing becomes a drawing.
std::vector<const Filter*> writersFor(const std::vector<AlbumFile>& files) {
  const bool hasPictures = std::ranges::count(files, Content::picture, &AlbumFile::content) > 0;
  std::vector<const Filter*> writers;
  for (const Nature nature : {Nature::picture, Nature::drawing, Nature::native}) {
    if (hasPictures && nature != Nature::picture) break;
    for (const auto& filter : WFilterManager::instance().filters()) {
      const filters::Format& format = filter->format();
      if (format.canWrite && format.nature == nature && !format.isText && isOffered(format))
        writers.push_back(filter.get());
    }
  }
  return writers;
}

}  // namespace

CExportDialog::CExportDialog(Album& album) : CDialog(dialogs::exportPictures), album_(album) {
  const Settings settings(g_pVGApp->settingsFile());
  target_.folder = settings.text(section, "ExportDefaultDirectory")
                       .value_or(album.first().parent_path().string());
  goesDeeper_ = settings.number(section, "ExportIncludeSubAlbums").value_or(0) != 0;
  asksForOptions_ = settings.number(section, "ExportSuppressFilterDialogs").value_or(0) == 0;
  if (const auto files = album.files(false);
      files && files->size() == 1 && files->front().path == album.first())
    target_.name = files->front().path.filename().string();
  findFormats();
  const auto last = settings.number(section, "ExportLastFilter").value_or(filters::pngId);
  const auto found =
      std::ranges::find(filters_, last, [](const Filter* filter) { return filter->format().id; });
  target_.format.filter = found == filters_.end() ? filters_.front() : *found;
}

const MessageMap& CExportDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<CExportDialog>(CDialog::GetMessageMap())
                              .command(browse, &CExportDialog::OnBrowse)
                              .command(subfolders, &CExportDialog::OnSubfolders)
                              .control(CBN_SELCHANGE, formatList, &CExportDialog::OnFormat);
  return map;
}

const Filter& CExportDialog::chosen() const {
  return *filters_[std::size_t(std::max(0, GetDlgItem<CComboBox>(formatList)->GetCurSel()))];
}

void CExportDialog::findFormats() {
  filters_ = writersFor(album_.filesOrFewer(goesDeeper_));
}

void CExportDialog::listFormats() {
  auto& list = *GetDlgItem<CComboBox>(formatList);
  list.ResetContent();
  for (const Filter* filter : filters_) {
    const int line = list.AddString(filters::nameOf(filter->format()));
    if (filter == target_.format.filter) list.SetCurSel(line);
  }
  OnFormat();
}

void CExportDialog::OnSubfolders() {
  const std::vector<const Filter*> before = filters_;
  target_.format.filter = &chosen();
  goesDeeper_ = IsDlgButtonChecked(subfolders);
  findFormats();
  CheckDlgButton(subfolders, goesDeeper_);
  if (filters_ == before) return;
  if (std::ranges::count(filters_, target_.format.filter) == 0)
    target_.format.filter = filters_.front();
  listFormats();
}

bool CExportDialog::OnInitDialog() {
  SetDlgItemText(IDOK, loadString(texts::albumExportNow));
  const std::string folder = target_.folder.string();
  SetDlgItemText(folderField, folder.size() > 1 && folder.ends_with('/')
                                  ? folder.substr(0, folder.size() - 1)
                                  : folder);
  SetDlgItemText(nameField, target_.name);
  for (const int control : {int(nameLabel), int(nameField)})
    showItem(control, !target_.name.empty());
  CheckDlgButton(subfolders, goesDeeper_);
  showItem(subfolders, album_.hasSubfolders());
  CheckDlgButton(asksAgain, asksForOptions_);
  listFormats();
  return CDialog::OnInitDialog();
}

void CExportDialog::OnFormat() {
  const Filter& filter = chosen();
  if (const std::string name = GetDlgItemText(nameField); !name.empty())
    SetDlgItemText(nameField, renamedFor(filter, name).string());
  auto& list = *GetDlgItem<CComboBox>(colourList);
  list.ResetContent();
  list.AddString(loadString(texts::albumAutomatic));
  imageTypes_ = {std::nullopt};
  if (const auto* pictures = dynamic_cast<const filters::PictureFilter*>(&filter)) {
    using enum raster::Kind;
    const std::vector<std::int32_t> possible = pictures->imageTypes();
    for (const std::int32_t type :
         {std::int32_t(blackWhite), std::int32_t(grey), filters::sixteenColours,
          std::int32_t(palette), std::int32_t(rgb), std::int32_t(cmyk)}) {
      if (std::ranges::count(possible, type) == 0) continue;
      list.AddString(loadString("export.kind-" + std::to_string(type)));
      imageTypes_.push_back(type);
    }
  }
  list.SetCurSel(0);
  for (const int control : {int(colourLabel), int(colourList)})
    enableItem(control, imageTypes_.size() > 1);
}

void CExportDialog::OnBrowse() {
  CFileDialog dialog(CFileDialog::For::choosingFolder, this);
  dialog.title = loadString(texts::albumChooseFolder);
  dialog.folder = GetDlgItemText(folderField);
  if (dialog.DoModal() == IDOK) SetDlgItemText(folderField, dialog.GetPathName());
}

void CExportDialog::OnOK() {
  const fs::path folder(trimmed(GetDlgItemText(folderField)));
  if (!folder.is_absolute()) return ShowWarningById(texts::albumNoFolder);
  const Filter& filter = chosen();
  if (!target_.name.empty()) {
    const fs::path name(trimmed(GetDlgItemText(nameField)));
    if (name.empty() || name.has_parent_path()) return ShowWarningById(texts::albumNoName);
    target_.name = name.string();
  }
  target_.folder = folder;
  target_.format.filter = &filter;
  target_.format.imageType =
      imageTypes_[std::size_t(GetDlgItem<CComboBox>(colourList)->GetCurSel())];
  goesDeeper_ = IsDlgButtonChecked(subfolders);
  asksForOptions_ = IsDlgButtonChecked(asksAgain);

  Settings settings(g_pVGApp->settingsFile());
  settings.set(section, "ExportDefaultDirectory", (folder / "").string());
  settings.set(section, "ExportIncludeSubAlbums", std::int64_t(goesDeeper_));
  settings.set(section, "ExportSuppressFilterDialogs", std::int64_t(!asksForOptions_));
  settings.set(section, "ExportLastFilter", std::int64_t(filter.format().id));
  (void)settings.save();
  CDialog::OnOK();
}

namespace {

/// What a drawing is painted on depends on its size, so the first one stands for all.
Outcome<filters::WriteRequest> exampleOf(const std::vector<AlbumFile>& files) {
  const auto drawing = std::ranges::find(files, Content::drawing, &AlbumFile::content);
  if (drawing == files.end()) return filters::WriteRequest{};
  const std::string name = drawing->path.filename().string();
  auto read = answerStoppable<Outcome<filters::Drawing>>(
      filled(loadString(texts::albumReading), {name}),
      [&](Progress& progress) { return filters::readDrawing(drawing->path, progress); });
  if (!read) return read.result();
  return filters::WriteRequest{.content = *std::move(read)};
}

/// False when the user wants no export.
bool chooseOptions(TargetFormat& format, const std::vector<AlbumFile>& files, bool asks) {
  format.options = rememberedOptions(*format.filter);
  if (!format.options) return true;
  const com::Class& type = format.options->GetTypeInfo();
  const auto put = [&](const char* name, std::int32_t value) {
    if (type.find(name)) com::put(*format.options, name, value);
  };
  if (format.imageType) put("ImageType", *format.imageType);
  // Each drawing gets its own size from the resolution, unless the user types one for all.
  put("Width", 0);
  put("Height", 0);
  if (asks) {
    auto request = exampleOf(files);
    if (!request && request.result().isCancelled()) return false;
    // One that can't be read is told of when its turn comes.
    filters::WriteRequest example = request ? *std::move(request) : filters::WriteRequest{};
    example.options = format.options;
    FormatOptionsDialog dialog(*format.filter, example, {});
    if (dialog.hasChoices()) {
      if (dialog.DoModal() != IDOK) return false;
      rememberOptions(*format.filter, *format.options);
    }
    if (!letPluginAsk(*format.filter, example)) return false;
  }
  return true;
}

}  // namespace

Outcome<std::shared_ptr<ExportBatch>> askForExport(Album album) {
  const Result cancelled = Result::cancelled(), nothing = Result::failure(texts::albumNothing);
  const auto hasAny = [](const std::vector<AlbumFile>& some) {
    return std::ranges::any_of(
        some, [](const AlbumFile& file) { return file.content != Content::other; });
  };
  auto files = album.files(false);
  if (!files) return files.result();
  if (!hasAny(*files) && !album.hasSubfolders()) return nothing;
  CExportDialog dialog(album);
  if (dialog.DoModal() != IDOK) return cancelled;
  if (album.hasSubfolders()) files = album.files(dialog.goesDeeper());
  if (!files) return files.result();
  if (!hasAny(*files)) return nothing;
  ExportTarget target = dialog.target();
  target.format.colours = g_pVGApp->GetAppColorInfo().conversion();
  target.format.sharpestMitre = sharpestMitre();
  for (const CDocument* const each : g_pVGApp->documents())
    if (each->HasPathName()) target.open.emplace_back(each->GetPathName());
  if (!chooseOptions(target.format, *files, dialog.asksForOptions())) return cancelled;
  return std::make_shared<ExportBatch>(*files, std::move(target));
}

}  // namespace albums
