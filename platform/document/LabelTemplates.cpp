/*
 * Builds the list of label templates from two fixed tables and from the files of a folder, and
 * writes those of the user back to a file of their own. Reading goes from the index of a file to
 * its records, and check decides which labels are kept. Saving and removing change a copy of the
 * user's labels, write the whole file and load everything anew. Pointers and references into the
 * list therefore hold only until the next Load. One function fixes the order of the numbers in a
 * record for both directions.
 */
#include "document/LabelTemplates.h"

#include <algorithm>
#include <limits>
#include <span>

#include "base/Files.h"
#include "base/Geometry.h"
#include "base/LittleEndian.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/labels.h"

namespace fs = std::filesystem;

namespace {

constexpr auto ending = ".tpl";
constexpr auto userFile = "user.tpl";
constexpr std::string_view signature = "Labeler V2.0 TPL";
constexpr std::size_t sizeOfSignature = 30, sizeOfMaker = 15, sizeOfName = 19;
constexpr std::size_t words = 16;
constexpr std::size_t placeOfCount = sizeOfSignature + sizeOfMaker;
// The index begins at byte 30 + 15 + 2 = 47. Each of its entries has 23 bytes, a name and the
// place of a record; a record has 16 * 2 + 19 = 51.
constexpr std::size_t placeOfIndex = placeOfCount + sizeof(std::int16_t);
constexpr std::size_t sizeOfEntry = sizeOfName + sizeof(std::int32_t);
constexpr std::size_t sizeOfRecord = words * sizeof(std::int16_t) + sizeOfName;
constexpr std::size_t largestFile = std::size_t(1) << 22;

constexpr std::int32_t thousandth = unitsPerInch / 1000;
/// Behind the records, where other readers don't look, stand the lengths as they were typed.
constexpr std::string_view exactSignature = "Exact lengths";
// Must match what forEachLength visits: six lengths of the sheet, two gaps and the two sides of a
// label.
constexpr std::size_t lengthsInRecord = 10;
constexpr std::size_t sizeOfExact = lengthsInRecord * sizeof(std::int32_t);
/// Files have rounded lengths: together many labels may need a little more than there is.
constexpr std::int32_t tolerance = unitsPerMillimetre / 2;
constexpr std::int16_t roundedCorners = 7011, squareCorners = 7012;

// What shops have. All stand in the middle of their sheet.

constexpr std::int32_t tenth = unitsPerMillimetre / 10;

struct Common {
  const char* name;
  std::int32_t width, height;
  int columns, rows;
  std::int32_t gapAcross = 0, gapDown = 0;
  bool isRounded = false;
};
constexpr Common onA4[] = {
    {"210 × 148.5 mm", 2100 * tenth, 1485 * tenth, 1, 2},
    {"105 × 148.5 mm", 1050 * tenth, 1485 * tenth, 2, 2},
    {"99.1 × 139 mm", 991 * tenth, 1390 * tenth, 2, 2, 25 * tenth, 0, true},
    {"99.1 × 67.7 mm", 991 * tenth, 677 * tenth, 2, 4, 25 * tenth, 0, true},
    {"99.1 × 57 mm", 991 * tenth, 570 * tenth, 2, 5, 25 * tenth, 0, true},
    {"99.1 × 38.1 mm", 991 * tenth, 381 * tenth, 2, 7, 25 * tenth, 0, true},
    {"99.1 × 33.9 mm", 991 * tenth, 339 * tenth, 2, 8, 25 * tenth, 0, true},
    {"85 × 54 mm", 850 * tenth, 540 * tenth, 2, 5, 100 * tenth},
    {"70 × 37 mm", 700 * tenth, 370 * tenth, 3, 8},
    {"63.5 × 38.1 mm", 635 * tenth, 381 * tenth, 3, 7, 25 * tenth, 0, true},
    {"63.5 × 33.9 mm", 635 * tenth, 339 * tenth, 3, 8, 25 * tenth, 0, true},
    {"45.7 × 21.2 mm", 457 * tenth, 212 * tenth, 4, 12, 25 * tenth, 0, true},
    {"38.1 × 21.2 mm", 381 * tenth, 212 * tenth, 5, 13, 25 * tenth, 0, true},
};
constexpr Common onLetter[] = {
    {"8.5 × 5.5 in", 8500 * thousandth, 5500 * thousandth, 1, 2},
    {"4 × 3.333 in", 4000 * thousandth, 3333 * thousandth, 2, 3, 188 * thousandth, 0, true},
    {"4 × 2 in", 4000 * thousandth, 2000 * thousandth, 2, 5, 188 * thousandth, 0, true},
    {"4 × 1 in", 4000 * thousandth, 1000 * thousandth, 2, 10, 188 * thousandth, 0, true},
    {"3.5 × 2 in", 3500 * thousandth, 2000 * thousandth, 2, 5},
    {"2.625 × 1 in", 2625 * thousandth, 1000 * thousandth, 3, 10, 125 * thousandth, 0, true},
    {"1.75 × 0.5 in", 1750 * thousandth, 500 * thousandth, 4, 20, 300 * thousandth, 0, true},
};

WLabelTemplates::Maker commonOnes(const char* paper, std::int32_t width, std::int32_t height,
                                  std::span<const Common> all) {
  WLabelTemplates::Maker maker{paper, {}};
  for (const Common& each : all) {
    // Half of what the labels and the gaps between them leave over. Two columns of 99.1 mm with a
    // gap of 2.5 mm on 210 mm leave 9.3 mm, so 4.65 mm on each side.
    const auto free = [](std::int32_t sheet, int count, std::int32_t size, std::int32_t gap) {
      return (sheet - count * size - (count - 1) * gap) / 2;
    };
    LabelSheet sheet{each.columns, each.rows, each.gapAcross, each.gapDown, width, height};
    sheet.left = sheet.right = free(width, each.columns, each.width, each.gapAcross);
    sheet.top = sheet.bottom = free(height, each.rows, each.height, each.gapDown);
    sheet.isRounded = each.isRounded;
    sheet.maker = maker.name;
    sheet.name = each.name;
    maker.labels.push_back({each.width, each.height, std::move(sheet)});
  }
  return maker;
}

// Files.

/// Up to the first zero. Files of other systems have their own signs for letters beyond ASCII.
std::string textAt(std::string_view bytes, std::size_t at, std::size_t size) {
  const std::string_view field = bytes.substr(at, size);
  const std::string text(field.substr(0, field.find('\0')));
  // Text that is not UTF-8 is read byte by byte, each byte being the number of a Unicode letter.
  if (isUtf8(text)) return text;
  std::u32string letters;
  // The byte must be unsigned: 0xE9 is to become U+00E9, while a negative char would turn into a
  // huge number.
  for (const unsigned char each : text) letters += each;
  return toUtf8(letters);
}

// Adds exactly size bytes, filling a short text up with zeros. A text that fills the field has no
// zero behind it, so names are given one byte less and get their zero from the caller.
void appendText(std::string& bytes, std::string text, std::size_t size) {
  // Never half a letter.
  while (text.size() > size || !isUtf8(text)) text.pop_back();
  text.resize(size);
  bytes += text;
}

/// The sixteen numbers of a record, in their order. Those without a length are taken as they are.
template <class Label, class Take>
void forEachNumber(Label& label, const Take& take) {
  // The order here is that of the file, so a change would make existing files unreadable. Fifteen
  // numbers pass through; the callers handle the sixteenth, the corners, as it stands for a flag.
  auto& sheet = label.sheet;
  take(label.unknown[0], 1);
  take(label.unknown[1], 1);
  for (auto* length :
       {&sheet.width, &sheet.height, &sheet.left, &sheet.top, &sheet.right, &sheet.bottom}) {
    take(*length, thousandth);
  }
  take(sheet.columns, 1);
  take(sheet.rows, 1);
  take(label.unknown[2], 1);
  for (auto* length : {&sheet.gapAcross, &sheet.gapDown, &label.width, &label.height}) {
    take(*length, thousandth);
  }
}

template <class Label, class Take>
void forEachLength(Label& label, const Take& take) {
  forEachNumber(label, [&take](auto& number, std::int32_t unit) {
    // Tested at compile time, so that take need not accept other types of numbers. Columns and
    // rows are as wide as a length and get through; the unit sorts them out.
    if constexpr (sizeof(number) == sizeof(std::int32_t)) {
      if (unit == thousandth) take(number);
    }
  });
}

std::int16_t inThousandths(std::int32_t length) {
  // Rounds to the nearest thousandth of an inch: 2.5 mm are 98.4 and become 98. The sum is made in
  // 64 bits so that it cannot overflow, but the result must fit into 16, which save makes sure of
  // for the sheet.
  return std::int16_t((std::int64_t(length) + thousandth / 2) / thousandth);
}

std::string recordOf(const LabelTemplate& label) {
  std::string bytes;
  forEachNumber(label, [&bytes](const auto& number, std::int32_t unit) {
    appendNumber(bytes, unit == thousandth ? inThousandths(number) : std::int16_t(number));
  });
  appendNumber(bytes, label.sheet.isRounded ? roundedCorners : squareCorners);
  appendText(bytes, label.sheet.name, sizeOfName - 1);
  return bytes += '\0';
}

std::string fileOf(const std::string& maker, const std::vector<LabelTemplate>& labels) {
  std::string bytes(signature);
  // Fills the rest of the signature field with zeros.
  bytes.resize(sizeOfSignature);
  appendText(bytes, maker, sizeOfMaker);
  appendNumber(bytes, std::int16_t(labels.size()));
  // The records follow the index without a gap. With two labels the index ends at 47 + 2 * 23 =
  // 93, so the records stand at 93 and 144, and the exact lengths may begin at 195.
  std::size_t place = placeOfIndex + labels.size() * sizeOfEntry;
  for (const LabelTemplate& label : labels) {
    appendText(bytes, label.sheet.name, sizeOfName - 1);
    bytes += '\0';
    appendNumber(bytes, std::int32_t(std::exchange(place, place + sizeOfRecord)));
  }
  for (const LabelTemplate& label : labels) bytes += recordOf(label);
  std::string exact(exactSignature);
  bool isRounded = false;
  for (const LabelTemplate& label : labels) {
    forEachLength(label, [&](std::int32_t length) {
      appendNumber(exact, length);
      // This is about lengths, not corners: it notes whether any of them loses something in
      // thousandths. If none does, the records say it all and the exact lengths are left out.
      isRounded = isRounded || length % thousandth != 0;
    });
  }
  return isRounded ? bytes + exact : bytes;
}

/// Another program may have changed the records since.
void takeExactLengths(std::string_view bytes, std::size_t place, LabelTemplate& label) {
  forEachLength(label, [&](std::int32_t& length) {
    const auto exact = numberAt<std::int32_t>(bytes, std::exchange(place, place + sizeof length));
    // Each length is judged by itself. The exact one counts only if it rounds to the number in the
    // record; otherwise the record wins. The division leaves no remainder, as the length has just
    // been made from whole thousandths.
    if (exact >= 0 && inThousandths(exact) == length / thousandth) length = exact;
  });
}

/// Without what is damaged in it.
WLabelTemplates::Maker read(const fs::path& file) {
  const auto bytes = readFile(file, largestFile);
  if (!bytes || bytes->size() < placeOfIndex || !bytes->starts_with(signature)) {
    return {.isDamaged = true};
  }
  WLabelTemplates::Maker maker{textAt(*bytes, sizeOfSignature, sizeOfMaker), {}};
  if (maker.name.empty()) maker.name = file.stem().string();
  const int count = numberAt<std::int16_t>(*bytes, placeOfCount);
  // The records follow the index, whatever the count says.
  std::size_t endOfIndex = bytes->size();
  // Where fileOf puts the exact lengths. A negative count is taken as 0 here; it runs no loop
  // below and leaves the file marked as damaged.
  const std::size_t endOfRecords =
      placeOfIndex + std::size_t(std::max(count, 0)) * (sizeOfEntry + sizeOfRecord);
  const bool hasExact = endOfRecords < bytes->size() &&
                        std::string_view(*bytes).substr(endOfRecords).starts_with(exactSignature);
  for (int i = 0; i < count; ++i) {
    const std::size_t entry = placeOfIndex + std::size_t(i) * sizeOfEntry;
    // An entry that reaches into a record is none. With records from byte 93 on, a count of 3
    // would put the third entry at 93 to 116, and reading stops there.
    if (entry + sizeOfEntry > endOfIndex) break;
    // Read without a sign, so that a negative place becomes a huge one and fails the next test.
    // Only this entry is skipped then, not the rest.
    const std::size_t place = numberAt<std::uint32_t>(*bytes, entry + sizeOfName);
    if (place > bytes->size() || bytes->size() - place < sizeOfRecord) continue;
    endOfIndex = std::min(endOfIndex, place);
    LabelTemplate label;
    std::size_t at = place;
    const auto next = [&] {
      return numberAt<std::int16_t>(*bytes, std::exchange(at, at + sizeof(std::int16_t)));
    };
    // Has to come before the corners are read, as next moves on through the record with each call.
    forEachNumber(label, [&next]<class Number>(Number& number, std::int32_t unit) {
      number = Number(next() * unit);
    });
    label.sheet.isRounded = next() == roundedCorners;
    // Found by the position in the index, not by the number of labels kept, so a skipped entry
    // does not shift the lengths of later ones.
    const std::size_t exact = endOfRecords + exactSignature.size() + std::size_t(i) * sizeOfExact;
    if (hasExact && exact + sizeOfExact <= bytes->size()) takeExactLengths(*bytes, exact, label);
    label.sheet.maker = maker.name;
    label.sheet.name = textAt(*bytes, entry, sizeOfName);
    if (WLabelTemplates::check(label)) maker.labels.push_back(std::move(label));
  }
  // Also true when check has refused a label. What is sound stays usable all the same.
  maker.isDamaged = int(maker.labels.size()) != count;
  return maker;
}

}  // namespace

WLabelTemplates::WLabelTemplates(fs::path folder) : folder_(std::move(folder)) {
  Load();
}

std::string WLabelTemplates::user() {
  return loadString(texts::labelsOfUser);
}

void WLabelTemplates::Load() {
  constexpr std::int32_t mm = unitsPerMillimetre;
  makers_ = {commonOnes("A4", 210 * mm, 297 * mm, onA4),
             commonOnes("Letter", 8500 * thousandth, 11000 * thousandth, onLetter)};
  damaged_.clear();
  const auto readNoting = [this](const fs::path& file) {
    Maker maker = read(file);
    if (maker.isDamaged) damaged_.push_back(file.string());
    return maker;
  };
  std::error_code none;
  // If the folder cannot be opened, the error goes into none and the loop has nothing to run over,
  // which leaves the fixed tables.
  for (const fs::directory_entry& entry : fs::directory_iterator(folder_, none)) {
    const fs::path& file = entry.path();
    if (!endsWithIgnoringCase(file.native(), ending) || file.filename() == userFile) continue;
    Maker maker = readNoting(file);
    if (!maker.labels.empty()) makers_.push_back(std::move(maker));
  }
  // Has to happen before the user's labels are added: ofUser looks for them at the end of the list
  // only.
  std::ranges::sort(makers_, {}, &Maker::name);
  if (!fs::exists(folder_ / userFile, none)) return;
  Maker own = readNoting(folder_ / userFile);
  if (own.labels.empty()) return;
  // In the language of today.
  own.name = user();
  for (LabelTemplate& label : own.labels) label.sheet.maker = own.name;
  makers_.push_back(std::move(own));
}

const LabelTemplate* WLabelTemplates::find(const std::string& maker,
                                           const std::string& name) const {
  for (const Maker& each : makers_) {
    // Several files may name the same maker, so the search goes on after one that lacks the label.
    if (each.name != maker) continue;
    for (const LabelTemplate& label : each.labels) {
      if (label.sheet.name == name) return &label;
    }
  }
  return nullptr;
}

const LabelTemplate* WLabelTemplates::findLike(const LabelTemplate& label) const {
  for (const Maker& maker : makers_) {
    for (const LabelTemplate& each : maker.labels) {
      // The copy takes over the names and the unknown numbers of the candidate, so that the
      // comparison depends on the rest alone. The first match is the answer.
      LabelTemplate called = label;
      called.sheet.maker = each.sheet.maker;
      called.sheet.name = each.sheet.name;
      called.unknown = each.unknown;
      if (called == each) return &each;
    }
  }
  return nullptr;
}

const std::vector<LabelTemplate>& WLabelTemplates::ofUser() const {
  static const std::vector<LabelTemplate> none;
  // The list has an end to look at even without any files, as Load puts the two fixed makers in.
  // The static empty list lets a reference be returned when the user has no labels.
  return makers_.back().name == user() ? makers_.back().labels : none;
}

Result WLabelTemplates::check(const LabelTemplate& label) {
  const LabelSheet& sheet = label.sheet;
  const std::int32_t lengths[] = {sheet.left,   sheet.top,       sheet.right,
                                  sheet.bottom, sheet.gapAcross, sheet.gapDown};
  if (std::min({label.width, label.height, sheet.width, sheet.height}) <= 0 ||
      std::min(sheet.columns, sheet.rows) < 1 || std::ranges::min(lengths) < 0) {
    return Result::failure(texts::labelsHaveNoSize);
  }
  // What stays free on the right and at the bottom is not counted. Two columns of 99.1 mm, a gap
  // of 2.5 mm and 4.65 mm on the left need 205.35 mm, less the tolerance. The sizes come in as 64
  // bits, so that large counts do not overflow the product.
  const auto used = [](int count, std::int64_t size, std::int64_t gap, std::int64_t before) {
    return count * size + (count - 1) * gap + before - tolerance;
  };
  const bool isTooWide =
      used(sheet.columns, label.width, sheet.gapAcross, sheet.left) > sheet.width;
  const bool isTooHigh = used(sheet.rows, label.height, sheet.gapDown, sheet.top) > sheet.height;
  if (!isTooWide && !isTooHigh) return {};
  return Result::failure(loadString(isTooWide && isTooHigh ? texts::labelsAreTooLarge
                                    : isTooWide            ? texts::labelsAreTooWide
                                                           : texts::labelsAreTooHigh));
}

Result WLabelTemplates::write(const std::vector<LabelTemplate>& labels) {
  std::error_code error;
  const fs::path file = folder_ / userFile;
  // What cannot be read may still be of use to somebody.
  if (std::ranges::count(damaged_, file.string()) > 0) {
    // The copy has to exist before the file is replaced or removed; if it cannot be made, the file
    // stays untouched.
    fs::copy_file(file, file.string() + ".damaged", fs::copy_options::overwrite_existing, error);
    if (error) return Result::failure(error.message(), error.value());
  }
  if (labels.empty()) {
    fs::remove(file, error);
    if (error) return Result::failure(error.message(), error.value());
  } else {
    create_directories(folder_, error);
    if (Result stored = replaceFile(file, fileOf(user(), labels)); !stored) return stored;
  }
  // The list then shows what the file really gives back, and the note about damage is renewed.
  Load();
  return {};
}

Result WLabelTemplates::checkName(const std::string& name) {
  // Counts bytes, not letters: 18 at most, as the field also holds a zero. A longer name would be
  // cut and not be found again under its full text.
  const bool isUsable = !name.empty() && name.size() < sizeOfName;
  return isUsable ? Result() : Result::failure(texts::labelNameIsTooLong);
}

Outcome<LabelTemplate> WLabelTemplates::save(LabelTemplate label) {
  if (Result usable = check(label); !usable) return usable;
  const std::string name = label.sheet.name;
  if (Result usable = checkName(name); !usable) return usable;
  // The largest number that a record can hold, 32767 thousandths or 32.767 inches. Beyond it the
  // length would be stored wrong.
  const std::int32_t largest = std::numeric_limits<std::int16_t>::max() * thousandth;
  if (std::max(label.sheet.width, label.sheet.height) > largest) {
    return Result::failure(texts::labelSheetIsTooLarge);
  }
  // A copy, because write loads the list anew and what ofUser refers to is gone then. A label with
  // the same name is replaced where it stands; a new one goes to the end.
  std::vector<LabelTemplate> labels = ofUser();
  const auto same =
      std::ranges::find(labels, name, [](const LabelTemplate& each) { return each.sheet.name; });
  if (same == labels.end()) {
    labels.push_back(std::move(label));
  } else {
    *same = std::move(label);
  }
  if (Result stored = write(labels); !stored) return stored;
  // Looked up anew, since reading drops labels that fail check; one that does not come back is
  // reported as a failure.
  const LabelTemplate* const listed = find(user(), name);
  return listed ? Outcome<LabelTemplate>(*listed)
                : Outcome<LabelTemplate>(Result::failure(texts::labelsAreTooLarge));
}

Result WLabelTemplates::remove(const std::string& name) {
  std::vector<LabelTemplate> labels = ofUser();
  std::erase_if(labels, [&name](const LabelTemplate& each) { return each.sheet.name == name; });
  // An unknown name counts as success and leaves the file alone.
  return labels.size() == ofUser().size() ? Result() : write(labels);
}
