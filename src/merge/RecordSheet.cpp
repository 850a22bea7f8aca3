/*
 * Translates between the rows and columns of a sheet control and the records and fields of
 * CMergeData. When shown is set, rows are fields of that record; otherwise rows are records, with
 * ticks in column 0 and field n in column n + 1. Edits go straight into the data, and the owner
 * hears of it when one has added a record.
 */
#include "module/merge/RecordSheet.h"

#include <algorithm>
#include <numeric>

#include "base/Strings.h"
#include "names/texts/merge.h"

namespace merge {

std::vector<RowColumn> RecordSheet::columns() const {
  constexpr int widthOfLetter = 9, narrowest = 80, widest = 240, valueWidth = 360;
  // The first ones show how long values are.
  constexpr std::size_t looked = 100;
  if (shown) return {{loadString(texts::mergeValueColumn), valueWidth}};
  std::vector<RowColumn> columns{{loadString(texts::mergePrintColumn), 48}};
  for (std::size_t field = 0; field < data_.fields().size(); ++field) {
    const std::string& name = data_.fields()[field].name;
    std::size_t letters = name.size();
    for (std::size_t i = 0; i < std::min(looked, data_.records().size()); ++i)
      letters = std::max(letters, data_.GetValue(i, field).size());
    // Letters are capped before multiplying, so a very long value cannot overflow int. Nine
    // letters give 81, just above the narrowest; 40 would give 360 and are cut to 240.
    const int width = int(std::min<std::size_t>(letters, widest)) * widthOfLetter;
    columns.push_back({name, std::clamp(width, narrowest, widest)});
  }
  return columns;
}

std::vector<RowId> RecordSheet::rowsIn(RowId) const {
  std::vector<RowId> rows(shown ? data_.fields().size() : data_.records().size() + 1);
  std::iota(rows.begin(), rows.end(), RowId());
  return rows;
}

RowCell RecordSheet::cell(RowId row, int column) const {
  if (shown) return {.text = data_.GetValue(*shown, row), .isEditable = true};
  if (column > 0) return {.text = data_.GetValue(row, std::size_t(column) - 1), .isEditable = true};
  // The empty row has nothing to print, so it gets a cell without a tick state.
  if (row >= data_.records().size()) return {};
  return {.text = {}, .tick = data_.records()[row].isPrinted};
}

std::string RecordSheet::title(RowId row) const {
  if (shown) return row < data_.fields().size() ? data_.fields()[row].name : std::string();
  return row < data_.records().size() ? std::string() : "*";
}

void RecordSheet::edit(RowId row, int column, const std::string& text) {
  const std::size_t before = data_.records().size();
  const std::size_t record = shown.value_or(row);
  // Text in the row behind the last begins a record. The form gets here too when there are no
  // records: shown is 0 and so is before.
  if (record == before) {
    data_.AddRecord();
    data_.numberRecord(record);
  }
  data_.SetValue(record, shown ? row : std::size_t(column) - 1, text);
  // Called after the value is stored, so the callback sees the finished record.
  if (data_.records().size() != before) changed_();
}

void RecordSheet::tick(RowId row, int, bool on) {
  data_.setPrinted(row, on);
}

}  // namespace merge
