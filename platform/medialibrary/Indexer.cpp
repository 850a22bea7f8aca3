/*
 * Turns a folder into a registered library. mediaIn() lists the files, has them described in
 * parallel and collects their words; makeLibrary() hands the result to the writer, stores index
 * and list under an id derived from the folder's path, and registers them last. removeLibrary()
 * goes the other way, from the registration to the files. Both find the files by the id alone.
 */
#include "medialibrary/Indexer.h"

#include <algorithm>

#include "base/Digest.h"
#include "base/Log.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "folders/LocalFolder.h"
#include "folders/Walk.h"
#include "medialibrary/Formats.h"
#include "names/texts/media-library.h"

namespace fs = std::filesystem;

namespace medialibrary {

namespace {

/// Folder by folder. What cannot be read is left out, which the log tells.
std::vector<fs::path> filesBelow(const fs::path& folder, Progress& progress) {
  std::vector<fs::path> files;
  const Result walked = folders::walk(
      std::make_shared<folders::LocalFolder>(folder),
      [&](const folders::FolderPtr&, const folders::Item& item) {
        files.emplace_back(item.address);
        return true;
      },
      progress);
  // The files found before a failure are still returned. Cancelling is no failure to log;
  // makeLibrary() asks for it itself.
  if (!walked && !progress.isCancelled()) logWarning(walked.reason());
  return files;
}

void add(std::vector<std::string>& to, std::vector<std::string> words) {
  std::ranges::move(words, std::back_inserter(to));
}

/// One spelling for each folder, without asking the disc.
fs::path plain(const fs::path& folder) {
  const fs::path path = folder.lexically_normal();
  // "/art/" and "/art/pets/.." both become "/art", while "/" stays. The id is made from this
  // spelling, so another one would register the same folder twice.
  return path.has_filename() || !path.has_relative_path() ? path : path.parent_path();
}

fs::path indexOf(const fs::path& home, const std::string& id) {
  // Appended as text, because an id may itself have a dot, behind which replace_extension() would
  // cut.
  return home / (id + ".idx");
}

}  // namespace

std::vector<std::string> wordsOf(std::string_view text) {
  std::vector<std::string> words;
  std::string word;
  const auto finish = [&] {
    if (!word.empty()) words.push_back(std::exchange(word, {}));
  };
  for (const char c : text) {
    // Bytes from 0x80 on count as letters, which keeps the characters of UTF-8 whole.
    const bool isLetter = (c & 0x80) != 0 || (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') ||
                          (c >= 'A' && c <= 'Z');
    if (isLetter) {
      word += c;
    } else {
      finish();
    }
  }
  finish();
  // "red-car_2" gives "red", "car", "2" and "red-car_2"; "red car" gives its two words alone.
  if (words.size() > 1 && text.find(' ') == std::string_view::npos) words.emplace_back(text);
  return words;
}

std::vector<MediaFile> mediaIn(const fs::path& folder, const Describe& describe,
                               Progress& progress) {
  const std::vector<fs::path> files = filesBelow(folder, progress);
  progress.setTotal(files.size());
  // One slot for each file: the threads need no lock, and the media keep the order of the walk.
  std::vector<std::optional<MediaFile>> found(files.size());
  parallelFor(files.size(), [&](std::size_t i) {
    if (progress.isCancelled()) return;
    progress.advance();
    auto described = describe(files[i]);
    if (!described) return;
    MediaFile file{files[i],
                   groupOfFolder(files[i].parent_path().native()).value_or(described->group),
                   std::move(described->words.title)};
    file.words = wordsOf(files[i].stem().string());
    add(file.words, wordsOf(file.title));
    for (const std::string& keyword : described->words.keywords) add(file.words, wordsOf(keyword));
    // For /art/pets/rex.bmp in /art this adds "pets". A file directly in the folder has "." as its
    // relative path, which is no word.
    for (const fs::path& part : files[i].parent_path().lexically_relative(folder)) {
      if (part != ".") add(file.words, wordsOf(part.string()));
    }
    found[i] = std::move(file);
  });
  std::vector<MediaFile> media;
  for (std::optional<MediaFile>& each : found) {
    if (each) media.push_back(*std::move(each));
  }
  return media;
}

std::string libraryIdOf(const fs::path& named) {
  const fs::path folder = plain(named);
  // Made from the whole path, so /a/pets and /b/pets differ although both ids begin with the same
  // name.
  const std::string number = sha256(folder.native()).substr(0, 8);
  // It stands in lists and in headings.
  std::string id(fittingName(folder.filename().native(), number.size() + 1));
  // A comma parts the ids of the stored selection, and '/' parts the id from the registry's name
  // in the settings.
  std::ranges::replace_if(
      id, [](char c) { return std::string_view(",/\\[]=").find(c) != std::string_view::npos; },
      ' ');
  return id + '-' + number;
}

Outcome<MadeLibrary> makeLibrary(const fs::path& named, const std::string& title,
                                 const Describe& describe, const fs::path& home,
                                 const fs::path& settings, Progress& progress) {
  const fs::path folder = plain(named);
  const std::vector<MediaFile> media = mediaIn(folder, describe, progress);
  // What was found until then is incomplete and must not replace an earlier library.
  if (progress.isCancelled()) return Result::cancelled();
  const std::string id = libraryIdOf(folder);
  const LibraryFiles files = libraryOf(id, media);
  if (files.count == 0) {
    return Result::failure(filled(loadString(texts::libraryNothing), {folder.string()}));
  }
  if (std::max(files.index.size(), files.list.size()) > largestFile) {
    return Result::failure(filled(loadString(texts::libraryTooLarge), {folder.string()}));
  }
  std::error_code none;
  fs::create_directories(home, none);
  const LibraryPath library{id, indexOf(home, id), title};
  // Written before it is registered, so a failure here leaves the settings untouched.
  if (const Result written = writeLibrary(library.path, files); !written) return written;
  if (const Result registered = registerLibrary(settings, library); !registered) return registered;
  // With ten media of which the writer took eight, two are left out.
  return MadeLibrary{library, media.size() - files.count};
}

Result removeLibrary(const std::string& id, const fs::path& home, const fs::path& settings) {
  // First the settings: when they cannot be saved, the library keeps its files and still works.
  if (const Result done = unregisterLibrary(settings, id); !done) return done;
  for (fs::path file : {indexOf(home, id), indexOf(home, id).replace_extension(".lst")}) {
    // Errors are dropped, so a file that is already gone does not make the removal fail.
    std::error_code none;
    fs::remove(file, none);
  }
  return {};
}

}  // namespace medialibrary
