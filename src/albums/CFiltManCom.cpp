#include "module/albums/CFiltManCom.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "filters/FormatNames.h"
#include "filters/WFilterManager.h"
#include "module/albums/AlbumCommands.h"
#include "module/docview/files/DocumentFile.h"
#include "names/texts/albums.h"

namespace albums {

namespace fs = std::filesystem;

namespace {

void failUnless(const Result& result) {
  if (!result) throw com::Error(E_FAIL, result.reason());
}

fs::path existing(const std::string& path) {
  std::error_code none;
  if (!fs::path(path).is_absolute() || !fs::exists(path, none))
    throw com::Error(E_INVALIDARG, filled(loadString(texts::albumNoFiles), {path}));
  return path;
}

const filters::Filter& filterOf(const fs::path& file) {
  const filters::Filter* const filter = WFilterManager::instance().AutosenseFile(file);
  if (!filter) throw com::Error(E_FAIL, loadString(texts::albumNoPicture));
  return *filter;
}

}  // namespace

const com::Class& CFiltManCom::type() {
  using com::method;
  static const com::Class type(
      "FiltManCom",
      {
          method("ExportFileList", &CFiltManCom::ExportFileList, "Files"),
          method("PrintFileList", &CFiltManCom::PrintFileList, "Folder"),
          method("GetFileInfo", &CFiltManCom::GetFileInfo, "File, FormatName, Notes, Keywords"),
          method("SetFileInfo", &CFiltManCom::SetFileInfo, "File, Notes, Keywords"),
      });
  return type;
}

void CFiltManCom::ExportFileList(const std::string& files) const {
  std::vector<fs::path> chosen;
  for (const std::string& line : split(files, '\n')) {
    const std::string_view path = trimmed(line);
    if (!path.empty()) chosen.push_back(existing(std::string(path)));
  }
  failUnless(exportFiles(chosen, Caller::waits));
}

void CFiltManCom::PrintFileList(const std::string& folder) const {
  failUnless(printFiles({existing(folder)}, Caller::waits));
}

void CFiltManCom::GetFileInfo(const std::string& file, std::string& format, std::string& notes,
                              std::string& keywords) const {
  const fs::path path = existing(file);
  const filters::Filter& filter = filterOf(path);
  const auto input = InputFile::open(path);
  failUnless(input.result());
  const auto header = filter.readHeader(*input);
  failUnless(header.result());
  format = filters::nameOf(filter.format());
  notes = header->summary.notes;
  keywords = header->summary.keywords;
}

void CFiltManCom::SetFileInfo(const std::string& file, const std::string& notes,
                              const std::string& keywords) const {
  const fs::path path = existing(file);
  if (!filterOf(path).format().holdsKeywords)
    throw com::Error(E_FAIL, loadString(texts::albumNoWords));
  failUnless(changeSummaryOf(path, [&](filters::Summary& summary) {
    summary.notes = notes;
    summary.keywords = keywords;
  }));
}

}  // namespace albums
