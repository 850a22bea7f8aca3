/*
 * Keeps palettes open under ids, so that several users of one file share one content in memory.
 * The id functions lead to openFile, which counts another use of an open file or takes its content
 * in; ReleasePaletteID takes a use back, and the last one drops the content with whatever was not
 * written. Queries go through find, colour and name edits through findOwn, which holds delivered
 * palettes back. Edits stay in memory until WritePalette or SavePalette, which first merge in what
 * others added to the file since `there`. WritePaletteAs replaces a file without that merge.
 */
#include "colour/WClrPaletteMgr.h"

#include <algorithm>
#include <tuple>

#include "base/Answering.h"
#include "base/Files.h"
#include "base/Folders.h"
#include "base/Text.h"
#include "colour/FixedPalettes.h"
#include "names/texts/tasks.h"

namespace fs = std::filesystem;

using colour::Colour;
using colour::Model;
using colour::PaletteEntry;

namespace {

constexpr const char* defaultFile = "nubixplx.npl";
constexpr const char* userFile = "colours.npl";
constexpr const char* ending = ".npl";
// 8 * 1,048,576 = 8,388,608 bytes, the limit that read() hands to readFile.
constexpr std::uint64_t largestFile = 8u << 20;

Outcome<colour::Palette> read(const fs::path& file) {
  const auto bytes = readFile(file, largestFile);
  return bytes ? colour::paletteFrom(*bytes) : Outcome<colour::Palette>(bytes.result());
}

bool isThere(const fs::path& file) {
  std::error_code none;
  return fs::is_regular_file(file, none);
}

// Paths are compared as they are spelled, so a caller with a path from outside has to bring it to
// normal form first.
const colour::FixedPalette* fixedIn(const fs::path& folder, const fs::path& file) {
  for (const auto& palette : colour::fixedPalettes()) {
    if (file == folder / palette.file) return &palette;
  }
  return nullptr;
}

/// The colours that the file has got since it was as `before`.
void addNewOf(const fs::path& file, const colour::Palette& before, colour::Palette& palette) {
  // With A and B in `before`, A alone in `palette` and A, B, C in the file, only C is added: B was
  // known before, so its removal here holds. What others removed is not removed here. A file that
  // cannot be read adds nothing.
  const auto theirs = read(file);
  if (!theirs || *theirs == before) return;
  const auto isKnown = [&](const PaletteEntry& entry) {
    return std::ranges::count(before.entries, entry) > 0 ||
           std::ranges::any_of(palette.entries, [&](const PaletteEntry& own) {
             return own.name == entry.name && isSame(own.colour, entry.colour);
           });
  };
  // Added entries count as known from then on, so one that stands twice in the file comes along
  // once. When the palette is full, the remaining new ones are left out.
  for (const PaletteEntry& entry : theirs->entries)
    if (!isKnown(entry) && palette.entries.size() < colour::largestPalette)
      palette.entries.push_back(entry);
}

}  // namespace

WClrPaletteMgr& WClrPaletteMgr::Instance() {
  static WClrPaletteMgr manager(folders::userData() / "palettes", folders::program() / "palettes");
  return manager;
}

// Ids given earlier lead to nothing afterwards. The counter `last_` goes on, so that an old id
// cannot come to mean another palette.
void WClrPaletteMgr::start() {
  Instance().own_ = folders::userData() / "palettes";
  Instance().open_.clear();
}

WClrPaletteMgr::WClrPaletteMgr(fs::path own, fs::path delivered)
    : own_(std::move(own)), delivered_(std::move(delivered)) {}

const WClrPaletteMgr::Open* WClrPaletteMgr::find(PaletteID palette) const {
  const auto found = open_.find(palette);
  return found == open_.end() ? nullptr : &found->second;
}

WClrPaletteMgr::Open* WClrPaletteMgr::findOwn(PaletteID palette) {
  const auto found = open_.find(palette);
  return found == open_.end() || IsFixedPalette(found->second.number) ? nullptr : &found->second;
}

// Matches the spelled path, so SavePalette and WritePaletteAs pass it in normal form.
WClrPaletteMgr::Open* WClrPaletteMgr::findOpen(const fs::path& file) {
  const auto found =
      std::ranges::find_if(open_, [&](const auto& each) { return each.second.file == file; });
  return found == open_.end() ? nullptr : &found->second;
}

// Counts up before use: the first id is 1, and 0 stays free for "none".
PaletteID WClrPaletteMgr::add(Open open) {
  open_.emplace(++last_, std::move(open));
  return last_;
}

// An open file keeps its id and its number, whatever `number` says now. A missing file takes its
// content from the delivered one of the same file name but is kept under its own path, so that the
// first save creates it there.
PaletteID WClrPaletteMgr::openFile(const fs::path& file, int number) {
  for (auto& [id, open] : open_) {
    if (open.file != file) continue;
    ++open.uses;
    return id;
  }
  const fs::path source = isThere(file) ? file : delivered_ / file.filename();
  // Fixed palettes take their content from the program's table, not from the disk. If a missing
  // file led here, the call is repeated with the delivered path; there source and file are equal,
  // so it goes no deeper.
  if (const auto* fixed = fixedIn(delivered_, source)) {
    // The program may have stood elsewhere when the user opened it.
    return source == file ? add({fixed->content, file, fixed->number, 1}) : openFile(source, 0);
  }
  auto content = read(source);
  return content ? add({std::move(*content), file, number, 1}) : 0;
}

PaletteID WClrPaletteMgr::GetPaletteID(int number) {
  if (const auto* fixed = colour::fixedPalette(number)) {
    return openFile(delivered_ / fixed->file, number);
  }
  if (number != colour::userPalette) return 0;
  const fs::path file = own_ / userFile;
  // This adds a use as well, so each call by number needs its own release if the palette is ever
  // to close.
  if (const PaletteID known = openFile(file, number)) return known;
  // A file that is there but could not be read gives 0, so that an empty palette cannot be saved
  // over it. Only a missing one begins empty, and in memory alone.
  return isThere(file) ? 0 : add({{"My colours", {}}, file, number, 1});
}

fs::path WClrPaletteMgr::fileNamed(std::string_view name) const {
  // Open palettes come first, since their names may have been changed without being written yet.
  for (const auto& [id, open] : open_) {
    if (equalsIgnoringCase(open.content.name, name)) return open.file;
  }
  for (const auto& fixed : colour::fixedPalettes()) {
    if (equalsIgnoringCase(fixed.content.name, name)) return delivered_ / fixed.file;
  }
  std::error_code none;
  // The user's folder is searched before the delivered one, and the first match wins. A folder
  // that cannot be opened counts as empty through the error code.
  for (const fs::path& folder : {own_, delivered_}) {
    for (const auto& entry : fs::directory_iterator(folder, none)) {
      if (!endsWithIgnoringCase(entry.path().native(), ending)) continue;
      const auto palette = read(entry.path());
      if (palette && equalsIgnoringCase(palette->name, name)) return entry.path();
    }
  }
  return {};
}

PaletteID WClrPaletteMgr::GetPaletteID(std::string_view fileOrName) {
  if (fileOrName.empty()) return 0;
  const fs::path file(fileOrName);
  // Normal form lets "/a/../b.npl" find an open "/b.npl". A relative path is not looked up as a
  // file but compared with palette names.
  if (file.is_absolute()) return openFile(file.lexically_normal(), 0);
  const fs::path named = fileNamed(fileOrName);
  return named.empty() ? 0 : openFile(named, 0);
}

void WClrPaletteMgr::ReleasePaletteID(PaletteID palette) {
  const auto found = open_.find(palette);
  if (found != open_.end() && --found->second.uses == 0) open_.erase(found);
}

PaletteID WClrPaletteMgr::GetDefaultPalette() {
  const fs::path file = own_ / defaultFile;
  if (const PaletteID known = openFile(file, 0)) return known;
  // It is damaged. What is left of it stays beside the one that comes with the program.
  std::error_code none;
  // Once the file is out of the way, openFile falls back to the delivered one. An earlier
  // ".damaged" file is replaced. If the renaming fails, the next attempt fails too and the two
  // colours below serve, so the result is never 0.
  fs::rename(file, file.string() + ".damaged", none);
  if (const PaletteID delivered = openFile(file, 0)) return delivered;
  const std::vector<PaletteEntry> needed{{Colour::black(), "Black"}, {Colour::white(), "White"}};
  return add({{"Default colours", needed}, file, 0, 1});
}

std::vector<WClrPaletteMgr::Known> WClrPaletteMgr::knownPalettes() {
  const PaletteID standard = GetDefaultPalette();
  std::vector<Known> known{{GetPaletteName(standard), GetPaletteFileName(standard)}};
  // Opens a file just long enough to learn its name. One that cannot be read gives 0 and is not
  // listed, and releasing 0 does nothing.
  const auto note = [&](const fs::path& file) {
    if (std::ranges::count(known, file, &Known::file) > 0) return;
    const PaletteID palette = openFile(file, 0);
    if (palette) known.push_back({GetPaletteName(palette), file});
    ReleasePaletteID(palette);
  };
  // The map may be walked here because these files are open already: note only raises and lowers
  // their uses, and adds or erases nothing.
  for (const auto& [id, open] : open_) note(open.file);
  for (const auto& fixed : colour::fixedPalettes()) note(delivered_ / fixed.file);
  std::error_code none;
  for (const fs::path& folder : {own_, delivered_}) {
    for (const auto& entry : fs::directory_iterator(folder, none)) {
      if (endsWithIgnoringCase(entry.path().native(), ending)) note(own_ / entry.path().filename());
    }
  }
  ReleasePaletteID(standard);
  // The default palette stays at the front, outside the sorted range; it was put there
  // unconditionally, so begin() + 1 is valid.
  std::sort(known.begin() + 1, known.end(),
            [](const Known& a, const Known& b) { return compareForUser(a.name, b.name) < 0; });
  return known;
}

bool WClrPaletteMgr::IsFixedPalette(int number) const {
  return colour::fixedPalette(number) != nullptr;
}

bool WClrPaletteMgr::IsFixedPalette(const fs::path& file) const {
  return fixedIn(delivered_, file.lexically_normal()) != nullptr;
}

int WClrPaletteMgr::GetPaletteType(PaletteID palette) const {
  const Open* open = find(palette);
  return open ? open->number : 0;
}

std::string WClrPaletteMgr::GetPaletteName(PaletteID palette) const {
  const Open* open = find(palette);
  return open ? open->content.name : std::string();
}

bool WClrPaletteMgr::SetPaletteName(PaletteID palette, std::string_view name) {
  Open* open = findOwn(palette);
  if (open) open->content.name = name;
  return open;
}

std::string WClrPaletteMgr::GetFixedPaletteName(int number) const {
  const auto* fixed = colour::fixedPalette(number);
  return fixed ? fixed->content.name : std::string();
}

fs::path WClrPaletteMgr::GetPaletteFileName(PaletteID palette) const {
  const Open* open = find(palette);
  return open ? open->file : fs::path();
}

fs::path WClrPaletteMgr::GetFixedPaletteFileName(int number) const {
  const auto* fixed = colour::fixedPalette(number);
  return fixed ? delivered_ / fixed->file : fs::path();
}

int WClrPaletteMgr::GetPaletteSize(PaletteID palette) const {
  const Open* open = find(palette);
  return open ? static_cast<int>(open->content.entries.size()) : 0;
}

Colour WClrPaletteMgr::GetPaletteColor(PaletteID palette, int index) const {
  if (index < 0 || index >= GetPaletteSize(palette)) return {};
  // find cannot give null here: an unknown id has size 0, so the line above has already returned.
  const Open& open = *find(palette);
  const Colour& colour = open.content.entries[static_cast<std::size_t>(index)].colour;
  // Delivered inks are known by their own palette.
  const bool isOwn = open.number == colour::userPalette && !colour.isSpot();
  return isOwn ? colour.inPalette(colour::userPalette) : colour;
}

std::string WClrPaletteMgr::GetColorName(PaletteID palette, int index) const {
  if (index < 0 || index >= GetPaletteSize(palette)) return {};
  return find(palette)->content.entries[static_cast<std::size_t>(index)].name;
}

std::string WClrPaletteMgr::GetColorName(const Colour& colour) const {
  if (const colour::Ink* ink = colour.ink()) return ink->name;
  // Goes by ascending id. In each palette only the first equal entry is asked, and if that has no
  // name the search moves on to the next palette.
  for (const auto& [id, open] : open_) {
    const int index = GetColorIndex(id, colour);
    if (index == kInvalidColorIndex) continue;
    if (std::string name = GetColorName(id, index); !name.empty()) return name;
  }
  return {};
}

// Gives the first equal entry. Failure is 65535 and not a negative number, so compare with
// kInvalidColorIndex.
int WClrPaletteMgr::GetColorIndex(PaletteID palette, const Colour& colour) const {
  const Open* open = find(palette);
  if (!open || colour.isNone()) return kInvalidColorIndex;
  const auto& entries = open->content.entries;
  // The palette that a colour was taken from says nothing about the colour.
  const auto found = std::ranges::find_if(
      entries, [&](const PaletteEntry& entry) { return isSame(entry.colour, colour); });
  return found == entries.end() ? kInvalidColorIndex : static_cast<int>(found - entries.begin());
}

int WClrPaletteMgr::GetColorIndex(PaletteID palette, std::string_view name) const {
  const Open* open = find(palette);
  if (!open) return kInvalidColorIndex;
  const auto& entries = open->content.entries;
  const auto found = std::ranges::find_if(
      entries, [&](const PaletteEntry& entry) { return equalsIgnoringCase(entry.name, name); });
  return found == entries.end() ? kInvalidColorIndex : static_cast<int>(found - entries.begin());
}

int WClrPaletteMgr::FindClosestColor(PaletteID palette, const Colour& colour,
                                     const colour::Conversion& conversion) const {
  const Open* open = find(palette);
  // An empty palette must stop here, as min_element would give the end, which is no entry. Of
  // equally close colours the first wins.
  if (!open || open->content.entries.empty()) return kInvalidColorIndex;
  const auto& entries = open->content.entries;
  const auto closest = std::ranges::min_element(entries, {}, [&](const PaletteEntry& entry) {
    return conversion.distance(entry.colour, colour);
  });
  return static_cast<int>(closest - entries.begin());
}

bool WClrPaletteMgr::AddColor(PaletteID palette, const PaletteEntry& entry) {
  return InsertColor(palette, GetPaletteSize(palette), entry);
}

bool WClrPaletteMgr::InsertColor(PaletteID palette, int index, const PaletteEntry& entry) {
  Open* open = findOwn(palette);
  // An index equal to the size is allowed and appends: with 3 entries, 0 to 3 are accepted here,
  // but only 0 to 2 in ChangeColor and RemoveColor.
  if (!open || entry.colour.isNone() || index < 0 || index > GetPaletteSize(palette) ||
      open->content.entries.size() >= colour::largestPalette) {
    return false;
  }
  open->content.entries.insert(open->content.entries.begin() + index, entry);
  return true;
}

bool WClrPaletteMgr::ChangeColor(PaletteID palette, int index, const PaletteEntry& entry) {
  Open* open = findOwn(palette);
  if (!open || entry.colour.isNone() || index < 0 || index >= GetPaletteSize(palette)) return false;
  open->content.entries[static_cast<std::size_t>(index)] = entry;
  return true;
}

bool WClrPaletteMgr::RemoveColor(PaletteID palette, int index) {
  Open* open = findOwn(palette);
  if (!open || index < 0 || index >= GetPaletteSize(palette)) return false;
  open->content.entries.erase(open->content.entries.begin() + index);
  return true;
}

Result WClrPaletteMgr::WritePalette(PaletteID palette) {
  const Open* open = findOwn(palette);
  if (!open) return Result::failure("This colour palette cannot be changed.");
  // The content is passed as a copy, so a failed save leaves the open palette as it was.
  return SavePalette(open->file, open->content);
}

Result WClrPaletteMgr::SavePalette(const fs::path& file, colour::Palette palette) {
  const fs::path place = file.lexically_normal();
  if (!isAnswering(place)) return Result::failure(texts::tasksNoAnswer);
  Open* const open = findOpen(place);
  // Has to come before the writing, which replaces the file and with it what others added.
  if (open) addNewOf(place, open->there, palette);
  std::error_code none;
  fs::create_directories(place.parent_path(), none);
  const std::string bytes = colour::toBytes(palette);
  const Result written = replaceFile(place, bytes);
  // After a failure `there` keeps its old state, so the next attempt still recognises the
  // additions of others.
  if (!written || !open) return written;
  // Takes what the bytes read back as, not the palette itself, because the next save compares it
  // with a fresh reading of the file.
  if (auto there = colour::paletteFrom(bytes)) open->there = *std::move(there);
  open->content = std::move(palette);
  return written;
}

Result WClrPaletteMgr::WritePaletteAs(PaletteID palette, const fs::path& file,
                                      std::string_view name, bool withInks) {
  // Uses find and not findOwn, so that delivered palettes can be copied too. The new name goes
  // only into the copy.
  const Open* open = find(palette);
  if (!open) return Result::failure("The colour palette is no longer open.");
  colour::Palette copy = open->content;
  if (!name.empty()) copy.name = name;
  if (Result written = replaceFile(file, colour::toBytes(copy, withInks)); !written) return written;
  if (Open* const other = findOpen(file.lexically_normal())) {
    // Read back from the file, since without inks it differs from the copy. Id, number and uses of
    // the other palette stay. If the source itself is open from this file, it is the one that
    // changes.
    if (const auto content = read(file)) other->content = other->there = *content;
  }
  return {};
}
