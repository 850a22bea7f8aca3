/*
 * Keeps the table of a merge: fields, and records with one text for each field. A field's place is
 * also the index of its text in every record, so adding, moving or deleting a field changes the
 * records in step. GenerateNumberedValues() fills whole numbered columns and numberRecord() a
 * single record; both get their texts from numberOf(), which calls FormatNumber(). Editing fields
 * or texts sets hasUnsaved_, while isChanged marks a field whose numbers are due to be written
 * anew.
 */
#include "module/merge/CMergeData.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/merge.h"

namespace merge {

namespace {

/// As many formats fill up with zeros in front, then as many have decimals.
constexpr int formatsOfEachKind = 6;

}  // namespace

// Twelve names, from "X" to "00000X" and from "X.0" to "X.000000". The index of a name is the
// format that FormatNumber() takes, so the order must stay.
const std::vector<std::string>& numberFormats() {
  static const auto formats = [] {
    std::vector<std::string> names;
    for (int i = 0; i < formatsOfEachKind; ++i) names.push_back(std::string(i, '0') + 'X');
    for (int i = 1; i <= formatsOfEachKind; ++i) names.push_back("X." + std::string(i, '0'));
    return names;
  }();
  return formats;
}

// Format 2 writes 7 as "007" and -7 as "-07", since the sign counts towards the width; format 6
// writes "7.0". Format 0 and numbers outside the list give a plain whole number.
std::string FormatNumber(int format, double value) {
  const bool hasDecimals = format >= formatsOfEachKind && format < 2 * formatsOfEachKind;
  // Enough for every finite value: the largest double has 309 digits, and a sign, a point and six
  // decimals make it 317.
  char digits[400];
  const auto [end, error] =
      std::to_chars(digits, digits + sizeof digits, value, std::chars_format::fixed,
                    hasDecimals ? format - formatsOfEachKind + 1 : 0);
  std::string text(digits, end);
  if (!hasDecimals && format > 0 && format < formatsOfEachKind) {
    // 1 for a negative number, so that the zeros go in behind the minus.
    const std::size_t sign = text.starts_with('-');
    const std::size_t width = std::size_t(format) + 1;
    if (text.size() < width) text.insert(sign, width - text.size(), '0');
  }
  return text;
}

// The end itself isn't counted: 1 to 10 has length 9, and equal ends have length 0. Fractions are
// cut off.
std::size_t CMergeField::rangeLength() const {
  // No data has more records than that.
  constexpr double most = 1e15;
  const double length = std::abs(end - start);
  // Compared before the conversion, as turning a double too large for size_t into one is
  // undefined.
  return length < most ? std::size_t(length) : std::size_t(most);
}

// An open field counts up from start without end. Otherwise the numbers stay in the range and
// repeat: 10 to 7 gives 10, 9, 8 and then 10 again.
std::string CMergeField::numberOf(std::size_t record) const {
  if (isOpen) return FormatNumber(format, start + double(record));
  const std::size_t length = rangeLength();
  // Also keeps the remainder below from dividing by zero.
  if (length == 0) return {};
  const double step = end < start ? -1 : 1;
  return FormatNumber(format, start + step * double(record % length));
}

bool CMergeData::Record::isEmpty() const {
  return std::ranges::all_of(values, &std::string::empty);
}

std::size_t CMergeData::printedCount() const {
  return std::size_t(std::ranges::count(records_, true, &Record::isPrinted));
}

std::size_t CMergeData::AddField(CMergeField field) {
  hasUnsaved_ = true;
  fields_.push_back(std::move(field));
  // Each record must have as many values as there are fields, because other methods index them
  // without a further check.
  for (Record& record : records_) record.values.emplace_back();
  return fields_.size() - 1;
}

bool CMergeData::SetField(std::size_t place, CMergeField field) {
  if (place >= fields_.size()) return false;
  hasUnsaved_ = true;
  CMergeField& old = fields_[place];
  // Only writing the numbers ends that they are due.
  field.isChanged = old.isChanged;
  // isChanged was made equal just before, so the comparison finds differences in the other members
  // alone.
  field.isChanged = old.isChanged || field != old;
  old = std::move(field);
  return true;
}

bool CMergeData::RenameField(std::size_t place, const std::string& name) {
  if (place >= fields_.size() || name.empty()) return false;
  hasUnsaved_ = true;
  CMergeField& field = fields_[place];
  // Keeps the first name through several renamings: A to B to C is reported by renamed() as A to
  // C, until forgetRenaming() is called.
  if (field.formerName.empty()) field.formerName = field.name;
  field.name = name;
  return true;
}

std::map<std::string, std::string> CMergeData::renamed() const {
  std::map<std::string, std::string> names;
  for (const CMergeField& field : fields_) {
    // A field that has got its old name back is left out.
    if (!field.formerName.empty() && field.formerName != field.name)
      names.emplace(field.formerName, field.name);
  }
  return names;
}

void CMergeData::forgetRenaming() {
  for (CMergeField& field : fields_) field.formerName.clear();
}

bool CMergeData::MoveField(std::size_t from, std::size_t to) {
  if (from >= fields_.size() || to >= fields_.size() || from == to) return false;
  hasUnsaved_ = true;
  // Used for the fields and for the values of each record, which keeps the columns under their
  // fields. In a, b, c, d, moving 0 to 2 gives b, c, a, d; moving 2 to 0 gives c, a, b, d.
  const auto move = [=](auto& row) {
    const auto at = [&row](std::size_t place) { return row.begin() + std::ptrdiff_t(place); };
    if (from < to) {
      std::rotate(at(from), at(from + 1), at(to + 1));
    } else {
      std::rotate(at(to), at(from), at(from + 1));
    }
  };
  move(fields_);
  for (Record& record : records_) move(record.values);
  return true;
}

bool CMergeData::DeleteField(std::size_t place) {
  if (place >= fields_.size()) return false;
  hasUnsaved_ = true;
  fields_.erase(fields_.begin() + std::ptrdiff_t(place));
  for (Record& record : records_)
    record.values.erase(record.values.begin() + std::ptrdiff_t(place));
  return true;
}

std::size_t CMergeData::AddRecord(std::vector<std::string> values) {
  // Cuts surplus values and fills missing ones with empty texts, so a caller may pass fewer or
  // none.
  values.resize(fields_.size());
  records_.push_back({true, std::move(values)});
  return records_.size() - 1;
}

bool CMergeData::SetValue(std::size_t record, std::size_t field, const std::string& value) {
  // A record equal to the count is allowed and appends a new one; anything beyond would leave a
  // gap and is refused.
  if (field >= fields_.size() || record > records_.size()) return false;
  if (record == records_.size()) AddRecord();
  std::string& now = records_[record].values[field];
  // Writing the same text again doesn't count as a change, and a mark that is already set stays.
  hasUnsaved_ = hasUnsaved_ || now != value;
  now = value;
  return true;
}

const std::string& CMergeData::GetValue(std::size_t record, std::size_t field) const {
  // Lives as long as the program, so that a reference can be returned for a place outside the
  // table too.
  static const std::string none;
  return record < records_.size() && field < fields_.size() ? records_[record].values[field] : none;
}

void CMergeData::setPrinted(std::size_t record, bool on) {
  if (record < records_.size()) records_[record].isPrinted = on;
}

bool CMergeData::DeleteRecord(std::size_t record) {
  if (record >= records_.size()) return false;
  // Losing an empty record isn't a change worth saving.
  hasUnsaved_ = hasUnsaved_ || !records_[record].isEmpty();
  records_.erase(records_.begin() + std::ptrdiff_t(record));
  return true;
}

void CMergeData::deleteEmptyRecords() {
  std::erase_if(records_, [](const Record& record) { return record.isEmpty(); });
}

void CMergeData::Clear() {
  fields_.clear();
  records_.clear();
}

// Replaces fields and records together, as they must match; hasUnsaved_ keeps its own value.
void CMergeData::take(CMergeData&& other) {
  fields_ = std::move(other.fields_);
  records_ = std::move(other.records_);
}

// Checks all ranges before it touches a record, so a failure leaves the table as it was.
Result CMergeData::GenerateNumberedValues() {
  std::size_t count = std::max<std::size_t>(records_.size(), 1);
  for (const CMergeField& field : fields_) {
    if (!field.isNumbered || field.isOpen) continue;
    const std::size_t length = field.rangeLength();
    if (length == 0)
      return Result::failure(filled(loadString(texts::mergeEmptyRange), {field.name}));
    if (length > mostRecords)
      return Result::failure(filled(loadString(texts::mergeLongRange), {field.name}));
    // Only a changed range can add records; otherwise records that the user deleted would return
    // with each call. With 3 records, a changed range from 1 to 101 asks for 100.
    if (field.isChanged) count = std::max(count, length);
  }
  while (records_.size() < count) AddRecord();
  for (std::size_t place = 0; place < fields_.size(); ++place) {
    CMergeField& field = fields_[place];
    if (!field.isNumbered) continue;
    for (std::size_t i = 0; i < records_.size(); ++i) {
      std::string& value = records_[i].values[place];
      // Numbers already there, or texts typed over them, stay unless the field was changed; gaps
      // are filled.
      if (field.isChanged || value.empty()) value = field.numberOf(i);
    }
    field.isChanged = false;
  }
  return {};
}

void CMergeData::numberRecord(std::size_t record) {
  for (std::size_t place = 0; place < fields_.size(); ++place) {
    const CMergeField& field = fields_[place];
    if (!field.isNumbered) continue;
    std::string number = field.numberOf(record);
    // Where records were deleted, the others have kept their numbers.
    const auto has = [&](const Record& other) { return other.values[place] == number; };
    // Open fields go on until no record has the number, at most as many steps as there are other
    // records. If 1 and 3 are left of 1, 2, 3, a new record at index 2 would get 3 and so gets 4.
    // Ranges may repeat and skip this.
    for (std::size_t i = 1;
         field.isOpen && i < records_.size() && std::ranges::any_of(records_, has); ++i)
      number = field.numberOf(record + i);
    // If the record is just behind the last one, the first numbered field appends it here.
    SetValue(record, place, number);
  }
}

}  // namespace merge
