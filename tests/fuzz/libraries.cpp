// Indexes and lists of media libraries, what pictures tell about themselves, and folders of web
// catalogues.
#include "base/LittleEndian.h"
#include "fuzz/Fuzz.h"
#include "medialibrary/FileWords.h"
#include "medialibrary/LibraryWriter.h"
#include "medialibrary/RunSearch.h"
#include "webcatalogue/FolderFile.h"

namespace {

std::string joined(const std::string& index, const std::string& list) {
  std::string both;
  appendNumber(both, std::uint32_t(index.size()));
  return both + index + list;
}

}  // namespace

std::vector<std::string> fuzz::examples() {
  using medialibrary::MediaGroup;
  const medialibrary::LibraryFiles now = medialibrary::libraryOf(
      "PARTS", {{"/parts/bolt.svg", MediaGroup::clipArt, "Bolt", {"bolt", "screw"}},
                {"/parts/Photos/nut.png", MediaGroup::photos, "", {"nut", "screws"}}});
  std::string old = "Nubix Image Index Version 1.0";
  old.resize(34, '\0');
  appendNumber(old, std::uint32_t(42));
  appendNumber(old, std::uint32_t(1));
  appendNumber(old, std::uint16_t(4));
  old.append("CAT", 4);
  appendNumber(old, std::uint32_t(52));
  appendNumber(old, std::uint16_t(1));
  appendNumber(old, std::uint32_t(3));
  appendNumber(old, std::uint32_t(1));
  appendNumber(old, std::uint32_t(37));
  std::string lines = "Nubix Image List Version 1.0";
  lines.resize(36, '\0');
  return {
      joined(now.index, now.list), joined(old, lines + "\n\\art\\cat.svg|Pets\\Cat\r\n"),
      "<svg xmlns:dc='http://purl.org/dc/elements/1.1/'><title>Bolt</title>"
      "<dc:subject><li>M8</li></dc:subject></svg>",
      "[Folder]\nCONTENTS=Samples\nSAMPLE=other\n[Files]\nROSE.JPG=Red rose,42\nTREES=Trees,1\n"};
}

void fuzz::read(std::string_view input) {
  (void)medialibrary::wordsIn(input);
  const auto folder = webcatalogue::readFolderFile(input);
  for (const auto& entry : folder ? folder->entries : std::vector<webcatalogue::Entry>()) {
    if (!webcatalogue::isPlainName(entry.key)) __builtin_trap();
  }
  if (input.size() < 4) return;
  const std::string_view rest = input.substr(4);
  const std::size_t size = std::min<std::size_t>(numberAt<std::uint32_t>(input, 0), rest.size());
  auto index = medialibrary::ImageIndex::from(std::string(rest.substr(0, size)));
  if (!index) return;
  auto library = medialibrary::SearchLibrary::from(
      *std::move(index), medialibrary::ImageList(std::string(rest.substr(size))));
  if (!library) return;
  medialibrary::MediaLibrary registered{{"fuzz", "/none/fuzz.idx", "Fuzz", {}}, nullptr, {}};
  registered.content = std::make_shared<const medialibrary::SearchLibrary>(*std::move(library));
  const Progress progress;
  for (const char* keywords : {"bolt screw", "c", "nut"}) {
    const auto found = medialibrary::RunSearch({registered}, {.keywords = keywords});
    if (found.GetResults(0, 3, progress).size() > 3) __builtin_trap();
  }
}
