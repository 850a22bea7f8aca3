/*
 * Keeps an in-memory copy of a shared ini file together with a list of the changes not yet saved.
 * Each change is applied to the copy at once and recorded; saving and reloading read the file
 * afresh and replay the list over it, so entries of other programs survive. Saving does this under
 * a file lock and clears the list only after success.
 */
#include "base/IniFile.h"

#include <cerrno>
#include <charconv>

#include "base/FileLock.h"
#include "base/Files.h"
#include "base/Log.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/files.h"

namespace fs = std::filesystem;

namespace {

constexpr std::uint64_t largest = 16 << 20;

/// Nothing when the file is damaged; one that is missing or can't be read is empty.
std::optional<IniText> load(const fs::path& path, bool& wasThere) {
  std::error_code none;
  wasThere = fs::exists(path, none);
  if (!wasThere) return IniText();
  const auto text = readFile(path, largest);
  if (text) return IniText::parse(*text);
  logError(text.reason());
  // Too large counts as damaged, like text that doesn't parse. Other read failures give an empty
  // text and leave the file in its place.
  if (text.result().systemError() == EFBIG) return std::nullopt;
  return IniText();
}

}  // namespace

IniFile::IniFile(fs::path path) : path_(std::move(path)) {
  text_ = read();
}

IniText IniFile::read() {
  if (auto text = load(path_, wasThere_)) return *std::move(text);
  // Another program may have replaced or moved the damaged file since the first look, so it is
  // read again under the lock before anything is renamed.
  const FileLock lock(path_);
  return readLocked();
}

// The caller holds the lock, as this may rename the file.
IniText IniFile::readLocked() {
  if (auto text = load(path_, wasThere_)) return *std::move(text);
  const fs::path aside = path_.string() + ".damaged";
  std::error_code none;
  fs::rename(path_, aside, none);
  logWarning(filled("%1 is damaged and was set aside as %2", {path_.string(), aside.string()}));
  wasThere_ = false;
  setAsideAs_ = aside;
  return {};
}

void IniFile::apply(const Change& change, IniText& text) {
  // A value needs a key with it, which is read here without a check.
  if (change.value) {
    text.set(change.section, *change.key, *change.value);
  } else if (change.key) {
    text.remove(change.section, *change.key);
  } else {
    text.removeSection(change.section);
  }
}

void IniFile::change(Change change) {
  apply(change, text_);
  changes_.push_back(std::move(change));
}

void IniFile::reload() {
  text_ = read();
  for (const Change& change : changes_) apply(change, text_);
}

Result IniFile::save() {
  if (changes_.empty()) return {};
  const FileLock lock(path_);
  if (lock.isBusy()) {
    return Result::failure(filled(loadString(texts::fileBusy), {path_.string()}), EWOULDBLOCK);
  }
  // Starts from the disk, not from text_: if another program has added y since, and x was set
  // here, both end up in the file.
  IniText text = readLocked();
  const std::string before = text.toText();
  for (const Change& change : changes_) apply(change, text);
  // What says the same need not wait for the disk.
  if (const std::string now = text.toText(); now != before || !wasThere_) {
    // Returning here leaves text_ and changes_ untouched, so the next save tries again.
    if (const Result written = replaceFile(path_, now); !written) return written;
  }
  text_ = std::move(text);
  changes_.clear();
  wasThere_ = true;
  return {};
}

std::optional<std::string> IniFile::value(std::string_view section, std::string_view key) const {
  return text_.value(section, key);
}

std::string IniFile::value(std::string_view section, std::string_view key,
                           std::string_view fallback) const {
  return value(section, key).value_or(std::string(fallback));
}

int IniFile::number(std::string_view section, std::string_view key, int fallback) const {
  const std::string text = value(section, key, "");
  int number = 0;
  const char* const end = text.data() + text.size();
  const auto [stop, error] = std::from_chars(text.data(), end, number);
  // The whole value must be a number that fits: "12px", "+5" and an empty value all give the
  // fallback.
  return error == std::errc() && stop == end ? number : fallback;
}

void IniFile::set(std::string_view section, std::string_view key, std::string_view value) {
  // Compares with the copy in memory, so setting what it already holds records nothing and won't
  // overwrite a newer value on the disk.
  if (this->value(section, key) == value) return;
  change({std::string(section), std::string(key), std::string(value)});
}

void IniFile::setNumber(std::string_view section, std::string_view key, int value) {
  set(section, key, std::to_string(value));
}

void IniFile::remove(std::string_view section, std::string_view key) {
  if (value(section, key)) change({std::string(section), std::string(key), {}});
}

void IniFile::removeSection(std::string_view section) {
  // Recorded even if the copy lacks the section, since another program may have added it to the
  // file.
  change({std::string(section), {}, {}});
}

std::vector<std::string> IniFile::sections() const {
  return text_.sections();
}

std::vector<std::string> IniFile::keys(std::string_view section) const {
  return text_.keys(section);
}
