// The data of a print merge: a table with a value for each field in each record. Some fields are
// numbers that the program counts on by itself.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"

namespace merge {

struct CMergeField {
  /// Also marks the field in the texts of the drawing.
  std::string name;
  bool isNumbered = false;
  /// Counts on without an end; else the numbers begin again at the start.
  bool isOpen = true;
  double start = 0;
  /// The range stops before it.
  double end = 0;
  int format = 0;
  /// The numbers are still to be written.
  bool isChanged = true;
  /// By which the drawing still knows it; empty for the same.
  std::string formerName = {};

  /// Of a record, counted from 0.
  std::string numberOf(std::size_t record) const;
  /// How many numbers there are before they begin again; 0 for a range of nothing.
  std::size_t rangeLength() const;

  friend bool operator==(const CMergeField&, const CMergeField&) = default;
};

/// "X", "0X" and so on to "X.000000": how a numbered field writes its numbers.
const std::vector<std::string>& numberFormats();
std::string FormatNumber(int format, double value);

class CMergeData {
 public:
  struct Record {
    bool isPrinted = true;
    /// One for each field.
    std::vector<std::string> values;

    bool isEmpty() const;
    friend bool operator==(const Record&, const Record&) = default;
  };

  enum class Source { typed, file, addressBook, database };
  enum class SaveFormat { text = 1, commas, rtf };
  static constexpr std::size_t mostRecords = 1'000'000;

  // Where the data comes from, and where it is kept beside the drawing.
  Source sourceKind = Source::typed;
  /// A file, an entry of an address book, or a table.
  std::string source;
  bool savesToFile = false;
  std::string outputPath;
  SaveFormat saveFormat = SaveFormat::text;
  /// Files hold how a field is numbered, and not its numbers.
  bool storesNumbering = true;

  const std::vector<CMergeField>& fields() const { return fields_; }
  const std::vector<Record>& records() const { return records_; }
  std::size_t printedCount() const;

  /// Whether something was typed or corrected that stands in no file.
  bool hasUnsaved() const { return hasUnsaved_ && !records_.empty(); }
  /// All is where it was read from, or where it was written.
  void markSaved() { hasUnsaved_ = false; }

  /// Answers its place. Every record gets an empty value.
  std::size_t AddField(CMergeField field);
  /// The numbers are written anew when how they are counted has changed.
  bool SetField(std::size_t place, CMergeField field);
  bool RenameField(std::size_t place, const std::string& name);
  /// The fields that have got another name since then, by their former ones.
  std::map<std::string, std::string> renamed() const;
  void forgetRenaming();
  /// Its values go with it.
  bool MoveField(std::size_t from, std::size_t to);
  bool DeleteField(std::size_t place);

  /// Missing values are empty.
  std::size_t AddRecord(std::vector<std::string> values = {});
  /// Behind the last record a new one begins.
  bool SetValue(std::size_t record, std::size_t field, const std::string& value);
  /// Empty where there is none.
  const std::string& GetValue(std::size_t record, std::size_t field) const;
  void setPrinted(std::size_t record, bool on);
  bool DeleteRecord(std::size_t record);
  void deleteEmptyRecords();
  void Clear();

  /// Takes over fields and records, and nothing else.
  void take(CMergeData&& other);

  /// Writes the numbers of all fields that have changed, with as many records as the longest range
  /// needs, and fills the gaps in the others. Fails for a range that ends where it starts.
  Result GenerateNumberedValues();
  /// The numbers of a record that has just been added.
  void numberRecord(std::size_t record);

 private:
  std::vector<CMergeField> fields_;
  std::vector<Record> records_;
  bool hasUnsaved_ = false;
};

}  // namespace merge
