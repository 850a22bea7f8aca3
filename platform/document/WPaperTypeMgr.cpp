/*
 * Keeps the list of paper types: the built-in ones, followed by the user's own, each of which is a
 * small file in one folder. The files are what counts: adding, removing and renaming change them
 * first and then read the whole list anew, so list and folder agree after a success. Positions in
 * the list hold only until the next such change.
 */
#include "document/WPaperTypeMgr.h"

#include <algorithm>

#include "base/FileNamed.h"
#include "base/Files.h"
#include "base/Geometry.h"
#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "base/Units.h"
#include "names/texts/operations.h"

namespace fs = std::filesystem;

namespace {

constexpr auto ending = ".ptp";
// The places follow from what `bytesOf` writes: 2 bytes, then 33 name units of 2 bytes, put the
// width at 68; the height follows at 72, two short numbers at 76, the unit at 80 and two
// resolutions from 84 to 92. Writer and reader must change together.
constexpr std::size_t sizeOfFile = 92, placeOfWidth = 68, placeOfHeight = 72, placeOfUnit = 80,
                      placeOfResolution = 84;
constexpr std::size_t longestStoredName = 32;
constexpr std::size_t longestName = 63;
constexpr std::int32_t largestSide = 457'200'000;
/// A dot for each inch, told in dots for each kilometre.
constexpr std::int32_t lowestResolution = 39'370;

std::string bytesOf(const document::PaperType& type) {
  std::string bytes;
  appendNumber<std::int16_t>(bytes, 0);
  // The name is cut to 32 units and filled up with zeros to 33, so a zero always ends it. Longer
  // names survive all the same, since `read` takes the name from that of the file.
  std::u16string name = toUtf16(type.name).substr(0, longestStoredName);
  name.resize(longestStoredName + 1);
  for (const char16_t unit : name) appendNumber<std::uint16_t>(bytes, unit);
  appendNumber(bytes, type.width);
  appendNumber(bytes, type.height);
  constexpr std::int16_t mayLieAcross = 1, unused = 0;
  appendNumber(bytes, mayLieAcross);
  appendNumber(bytes, unused);
  appendNumber(bytes, std::int32_t(type.unit));
  // Across and down.
  for (int axis = 0; axis < 2; ++axis) {
    appendNumber(bytes, std::int32_t(std::lround(type.resolution.perKilometre())));
  }
  return bytes;
}

/// Nothing for a damaged file. One that ends early lacks only unit and resolution.
std::optional<document::PaperType> read(const fs::path& file) {
  const auto bytes = readFile(file, sizeOfFile);
  // Both sides must be there, which takes 76 bytes.
  if (!bytes || bytes->size() < placeOfHeight + sizeof(std::int32_t)) return {};
  const auto width = numberAt<std::int32_t>(*bytes, placeOfWidth);
  const auto height = numberAt<std::int32_t>(*bytes, placeOfHeight);
  if (std::min(width, height) <= 0 || std::max(width, height) > largestSide) return {};
  document::PaperType type{0, file.stem().string(), width, height};
  if (bytes->size() < sizeOfFile) return type;
  const Unit unit = Unit(numberAt<std::int32_t>(*bytes, placeOfUnit));
  // An unknown unit or too low a resolution doesn't spoil the file; the type keeps its defaults
  // for them.
  if (units::isLength(unit)) type.unit = unit;
  const auto dots = numberAt<std::int32_t>(*bytes, placeOfResolution);
  if (dots >= lowestResolution) type.resolution = Resolution::perKilometre(dots);
  return type;
}

}  // namespace

WPaperTypeMgr::WPaperTypeMgr(fs::path folder) : folder_(std::move(folder)) {
  Load();
}

WPaperTypeMgr& WPaperTypeMgr::instance() {
  static WPaperTypeMgr all;
  return all;
}

void WPaperTypeMgr::Load() {
  const auto builtIn = document::builtInPaperTypes();
  types_.assign(builtIn.begin(), builtIn.end());
  damaged_.clear();
  std::error_code none;
  // With the error code a folder that doesn't exist yet is just an empty one, and the built-in
  // types remain.
  for (const fs::directory_entry& entry : fs::directory_iterator(folder_, none)) {
    if (!endsWithIgnoringCase(entry.path().native(), ending)) continue;
    if (auto type = read(entry.path())) {
      types_.push_back(*std::move(type));
    } else {
      damaged_.push_back(entry.path().string());
    }
  }
  // Only the part behind the built-in types is sorted; those keep their order and places.
  std::sort(types_.begin() + std::ptrdiff_t(builtIn.size()), types_.end(),
            [](const PaperType& a, const PaperType& b) { return a.name < b.name; });
}

std::optional<std::size_t> WPaperTypeMgr::find(const std::string& name) const {
  // The first match counts, so a built-in type goes before a file of the same name.
  const auto found = std::ranges::find(types_, name, &PaperType::name);
  if (found == types_.end()) return {};
  return found - types_.begin();
}

Result WPaperTypeMgr::checkName(const std::string& name) {
  const bool isTooLong = toUtf32(name).size() > longestName;
  // Compared as unsigned, or the bytes of letters beyond ASCII could be negative and pass for
  // control characters.
  const bool isControl = std::ranges::any_of(name, [](unsigned char c) { return c < ' '; });
  if (name.empty() || name.front() == '.' || isTooLong || isControl ||
      name.find_first_of("*?\\/|:<>\"") != std::string::npos) {
    return Result::failure(texts::paperNameIsNoFileName);
  }
  return {};
}

fs::path WPaperTypeMgr::fileOf(const std::string& name) const {
  return fileNamed(folder_, name, ending);
}

Result WPaperTypeMgr::AddUserType(const PaperType& type) {
  if (Result checked = checkName(type.name); !checked) return checked;
  const auto there = find(type.name);
  // An own type of that name is replaced, a built-in one isn't.
  if (there && !isOwn(types_[*there])) {
    return Result::failure(texts::paperNameIsTaken);
  }
  std::error_code error;
  create_directories(folder_, error);
  const Result stored = replaceFile(fileOf(type.name), bytesOf(type));
  if (stored) Load();
  return stored;
}

Result WPaperTypeMgr::RemoveUserType(const std::string& name) {
  const auto there = find(name);
  // Nothing to remove counts as success, and so does a file that has already gone.
  if (!there || !isOwn(types_[*there])) return {};
  std::error_code error;
  remove(fileOf(name), error);
  if (error) return Result::failure(error.message(), error.value());
  Load();
  return {};
}

Result WPaperTypeMgr::RenameUserType(const std::string& name, const std::string& to) {
  const auto there = find(name);
  if (!there || name == to) return {};
  // Checked here because `AddUserType` would overwrite another own type.
  if (find(to)) return Result::failure(texts::paperNameIsTaken);
  // A copy, since `AddUserType` rebuilds the list. The new file is written before the old one
  // goes, so a failure in between leaves both and loses nothing.
  PaperType renamed = types_[*there];
  renamed.name = to;
  const Result stored = AddUserType(renamed);
  return stored ? RemoveUserType(name) : stored;
}
