/*
 * Reads and writes merge data as files in two forms: one of its own, with a field count and then
 * names and values between backslashes, and a plain separated table. LoadFromFile() gets the text,
 * from RTF through a reader of its own, and loadFromText() chooses the form by how the text
 * begins. Both forms are read into a new table, which replaces the caller's fields and records
 * once reading has succeeded. save() goes the other way with toText() or toTable(), and can wrap
 * the own form in RTF. Writer and reader of the own form must change together, or files that were
 * saved no longer load as they were.
 */
#include "module/merge/DataFiles.h"

#include <algorithm>
#include <charconv>

#include "base/Strings.h"
#include "base/TableText.h"
#include "base/Text.h"
#include "filters/foreign/ReadApart.h"
#include "filters/foreign/RtfWriter.h"
#include "filters/foreign/TextReader.h"
#include "names/texts/merge.h"

namespace merge {

namespace {

// 256 MiB, the limit for files that are read whole as text; RTF is opened another way and doesn't
// use it.
constexpr std::uint64_t largestFile = 256 << 20;
constexpr std::string_view blanks = " \t\r\n";

// In texts of their own form backslashes enclose each name and value. What would break that stands
// behind a sign that nobody writes.
constexpr std::string_view escape = "␛";
// Each sign with the letter that stands for it behind the escape. Both directions use this table,
// so another letter here changes the meaning of files that are already written.
constexpr std::pair<char, char> escapes[] = {{'\\', 'b'}, {'\n', 'n'}, {'\r', 'r'},
                                             {'\t', 't'}, {'=', 'e'},  {' ', 's'}};

Result damaged() {
  return Result::failure(texts::mergeDamagedFile);
}

Result tooMany() {
  return Result::failure(texts::mergeTooMany);
}

/// Blanks count only at the ends, which readers leave out, and a sign of equality only in names.
std::string escaped(std::string_view text, bool isName) {
  std::string result;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char sign = text[i];
    const auto known = std::ranges::find(escapes, sign, &std::pair<char, char>::first);
    // A blank inside the text stays readable, while one at an end must survive trimming: " a b"
    // becomes "␛sa b". The sign of equality matters in names because fieldFrom() parts the name
    // from its numbering there.
    const bool isHarmless =
        (sign == ' ' && i > 0 && i + 1 < text.size()) || (sign == '=' && !isName);
    // An escape in the text itself is doubled. It is several bytes long, so i skips the rest of
    // them, and the loop adds the last step.
    if (text.substr(i).starts_with(escape)) {
      result += escape;
      result += escape;
      i += escape.size() - 1;
    } else if (known == std::end(escapes) || isHarmless) {
      result += sign;
    } else {
      result += escape;
      result += known->second;
    }
  }
  return result;
}

// Undoes escaped(), and doesn't fail for texts that were written otherwise: what it can't read as
// an escape stays as it stands.
std::string unescaped(std::string_view text) {
  std::string result;
  while (!text.empty()) {
    if (!text.starts_with(escape)) {
      result += text.front();
      text.remove_prefix(1);
      continue;
    }
    text.remove_prefix(escape.size());
    // A doubled escape gives one. A single one at the very end is kept too, and the min() guards
    // the cut there.
    if (text.empty() || text.starts_with(escape)) {
      result += escape;
      text.remove_prefix(std::min(text.size(), escape.size()));
      continue;
    }
    const auto known = std::ranges::find(escapes, text.front(), &std::pair<char, char>::second);
    // An unknown letter is not taken away here, so the next round adds it as a plain sign and
    // nothing is lost.
    if (known == std::end(escapes)) {
      result += escape;
      continue;
    }
    result += known->first;
    text.remove_prefix(1);
  }
  return result;
}

/// The next name or value between backslashes; nothing at the end, and where there is none.
std::optional<std::string_view> takeToken(std::string_view& rest) {
  // Without the min() a rest of mere blanks would give npos, and nothing could be relied on after
  // cutting that much.
  rest.remove_prefix(std::min(rest.find_first_not_of(blanks), rest.size()));
  if (!rest.starts_with('\\')) return std::nullopt;
  const std::size_t end = rest.find('\\', 1);
  if (end == std::string_view::npos) return std::nullopt;
  const std::string_view token = rest.substr(1, end - 1);
  rest.remove_prefix(end + 1);
  return trimmed(token);
}

template <class Number>
void read(std::string_view text, Number& number) {
  text = trimmed(text);
  Number read{};
  // What is no number leaves the caller's value alone, so defaults survive. Signs behind a number
  // are ignored: "12 mm" gives 12.
  if (std::from_chars(text.data(), text.data() + text.size(), read).ec == std::errc())
    number = read;
}

/// "Number=0,1.000000,11.000000,2": open, start, end, format.
CMergeField fieldFrom(std::string_view token) {
  // The first sign of equality ends the name, since one within it was written as an escape: "a=b"
  // stands as "a␛eb". That is why the name is unescaped after the cut.
  const std::size_t sign = token.find('=');
  CMergeField field{.name = unescaped(token.substr(0, sign)), .isChanged = false};
  if (sign == std::string_view::npos) return field;
  field.isNumbered = true;
  std::vector<std::string> parts = split(token.substr(sign + 1), ',');
  // Makes up for missing parts with empty ones, which read() passes over. The example above gives
  // a range that is not open, from 1 to 11 in format 2; "Number=" alone is open and keeps the
  // defaults.
  parts.resize(4);
  int isOpen = 1;
  read(parts[0], isOpen);
  field.isOpen = isOpen != 0;
  read(parts[1], field.start);
  read(parts[2], field.end);
  read(parts[3], field.format);
  return field;
}

Result loadOwn(CMergeData& data, std::size_t fieldCount, std::string_view rest) {
  for (std::size_t i = 0; i < fieldCount; ++i) {
    const auto token = takeToken(rest);
    if (!token || token->empty()) return damaged();
    data.AddField(fieldFrom(*token));
  }
  if (fieldCount == 0) return {};
  std::vector<std::string> values;
  while (const auto token = takeToken(rest)) {
    values.push_back(unescaped(*token));
    // Records are parted by counting and not by lines, as takeToken() skips line breaks like
    // blanks. With 2 fields, 6 tokens make 3 records however they are broken up.
    if (values.size() < fieldCount) continue;
    if (data.records().size() == CMergeData::mostRecords) return tooMany();
    data.AddRecord(std::exchange(values, {}));
  }
  // The loop also ends at something that is no token. So both must be empty: a record begun with
  // too few values, and the text behind the last token.
  return values.empty() && trimmed(rest).empty() ? Result() : damaged();
}

/// The others may stand in a name, such as "Size, mm", but seldom part its values alike.
char separatorOf(std::string_view text) {
  // The beginning is enough to judge by, and keeps big files from being taken apart three times
  // more.
  constexpr std::size_t enough = 10'000;
  char separator = '\t';
  std::pair<bool, std::size_t> best;
  for (const char each : {';', '\t', ','}) {
    const TextTable rows = fromSeparatedText(text.substr(0, enough), each);
    if (rows.empty() || rows.front().size() < 2) continue;
    const std::size_t count = rows.front().size();
    // Pairs compare the bool first, so a separator that gives the first two rows equal lengths
    // beats one with more columns. For "Size, mm;Colour" over "10;red" the semicolon gives 2 and
    // 2, the comma 2 and 1, and the semicolon wins. Equal fitness keeps the earlier candidate.
    const std::pair fitness{rows.size() == 1 || rows[1].size() == count, count};
    if (fitness <= best) continue;
    best = fitness;
    separator = each;
  }
  // Still a tab when no candidate parts the first row, which then is a table of one column.
  return separator;
}

/// Spreadsheets write columns at the end in which nothing stands any more.
void leaveOutUnused(std::vector<std::string>& row, std::size_t used) {
  while (row.size() > used && trimmed(row.back()).empty()) row.pop_back();
}

Result loadTable(CMergeData& data, std::string_view text) {
  TextTable table = fromSeparatedText(text, separatorOf(text));
  if (table.empty()) return damaged();
  if (table.size() > CMergeData::mostRecords) return tooMany();
  // Done before the names are counted, so empty columns at the end don't pass for nameless fields.
  // One column is kept in any case.
  leaveOutUnused(table.front(), 1);
  for (const std::string& name : table.front()) {
    if (!trimmed(name).empty())
      data.AddField({.name = std::string(trimmed(name)), .isChanged = false});
  }
  // Blank names were not added, so a difference means a gap among them: "A;;B" has 3 columns but 2
  // fields. Going on would put values under the wrong names.
  if (data.fields().size() != table.front().size())
    return Result::failure(texts::mergeNamelessField);
  for (std::size_t i = 1; i < table.size(); ++i) {
    std::vector<std::string> values = table[i];
    // Rows of mere blanks are passed over, so lines at the end of a file make no empty records.
    if (std::ranges::all_of(values, [](const auto& each) { return trimmed(each).empty(); }))
      continue;
    leaveOutUnused(values, data.fields().size());
    // Fewer are there where a spreadsheet leaves out empty cells at the end of a row.
    if (values.size() > data.fields().size()) {
      // The number in the message counts rows behind the header from 1, passed-over ones included.
      return Result::failure(filled(loadString(texts::mergeRaggedRecord),
                                    {std::to_string(i), std::to_string(values.size()),
                                     std::to_string(data.fields().size())}));
    }
    for (std::string& value : values) value = std::string(trimmed(value));
    data.AddRecord(std::move(values));
  }
  return {};
}

/// A text of our own begins with the number of its fields, and then their names in backslashes.
std::optional<std::size_t> fieldCountOf(std::string_view text, std::string_view& rest) {
  const std::size_t start = std::min(text.find_first_not_of(blanks), text.size());
  const std::size_t end = std::min(text.find_first_not_of("0123456789", start), text.size());
  std::size_t count = 0;
  // Without digits the range is empty and from_chars reports an error, as it does for a number too
  // big; both make the text a table.
  const auto [stop, error] = std::from_chars(text.data() + start, text.data() + end, count);
  rest = text.substr(end);
  const std::string_view next = trimmed(rest);
  // Digits alone don't decide, as a column may be called "2024": in "2024;2025" a semicolon
  // follows and it is read as a table. "0" with nothing behind it is the own form without fields.
  const bool isOwn =
      error == std::errc() && (next.starts_with('\\') || (next.empty() && count == 0));
  return isOwn ? std::optional(count) : std::nullopt;
}

Outcome<std::string> textOfRtf(const InputFile& file, Progress& progress) {
  struct Text : foreign::Port {
    void shape(const foreign::Shape&) override {}
    void picture(const foreign::Picture&) override {}
    void text(const foreign::Text&) override {}
    // Of what the reader reports, just flowing text is gathered. Each paragraph becomes a line, so
    // the result can go through loadFromText() like any text.
    void flow(const foreign::Flow& flow) override {
      for (const auto& paragraph : flow.paragraphs) {
        for (const auto& run : paragraph.runs) all += run.characters;
        all += '\n';
      }
    }
    std::string all;
  } port;
  const Result result = foreign::readApart(foreign::Format::rtf, file, port, progress);
  if (!result) return result;
  return std::move(port.all);
}

std::string toRtf(const std::string& text) {
  foreign::Flow flow;
  for (const std::string& line : split(text, '\n')) {
    // The split leaves the "\r" of each line break, which trimming takes away. Blanks at the ends
    // of names and values are escaped by then and stay. The size is 10 points in the units of the
    // drawing.
    flow.paragraphs.push_back({.runs = {{.characters = std::string(trimmed(line)),
                                         .family = "sans-serif",
                                         .size = 10 * unitsPerInch / 72.0,
                                         .colour = colour::Colour::black()}}});
  }
  return foreign::rtfOf(flow, *colour::Conversion::plain());
}

// The first row holds the names. How a field is numbered has no place in this form, so its numbers
// are written out as they stand.
std::string toTable(const CMergeData& data) {
  TextTable table(1);
  for (const CMergeField& field : data.fields()) table.front().push_back(field.name);
  for (const CMergeData::Record& record : data.records()) table.push_back(record.values);
  return toSeparatedText(table, ',');
}

}  // namespace

Result loadFromText(CMergeData& data, std::string_view text) {
  // Texts have none of the signs that control old machines.
  const auto isStrange = [](char sign) {
    // The bytes of characters beyond ASCII are negative where char is signed, and must not count
    // as control signs.
    return sign >= 0 && sign < ' ' && blanks.find(sign) == std::string_view::npos && sign != '\f';
  };
  if (std::ranges::any_of(text, isStrange)) return Result::failure(texts::mergeUnknownEncoding);
  CMergeData read;
  std::string_view rest;
  const auto fieldCount = fieldCountOf(text, rest);
  // The own form goes on behind the count, while a table needs the text from its beginning, digits
  // included.
  const Result result = fieldCount ? loadOwn(read, *fieldCount, rest) : loadTable(read, text);
  if (result) data.take(std::move(read));
  return result;
}

Result LoadFromFile(CMergeData& data, const std::filesystem::path& path, Progress& progress) {
  const std::string ending = toLower(path.extension().string());
  // The ending decides how the bytes become text, but not the form: a .csv may hold the own form
  // and a .txt a table.
  if (ending != ".txt" && ending != ".csv" && ending != ".rtf")
    return Result::failure(filled(loadString(texts::mergeOtherFile), {path.filename().string()}));
  if (ending != ".rtf") {
    const Outcome<std::string> bytes = readFile(path, largestFile);
    return bytes ? loadFromText(data, foreign::textOf(*bytes)) : bytes.result();
  }
  const Outcome<InputFile> file = InputFile::open(path);
  if (!file) return file.result();
  const Outcome<std::string> text = textOfRtf(*file, progress);
  return text ? loadFromText(data, *text) : text.result();
}

std::string toText(const CMergeData& data) {
  std::string text = std::to_string(data.fields().size()) + "\r\n";
  // Asked for the names and for the values alike, so a number is left out just when its rule
  // stands in the same file.
  const auto countsByRule = [&data](const CMergeField& field) {
    return field.isNumbered && data.storesNumbering;
  };
  for (const CMergeField& field : data.fields()) {
    text += '\\' + escaped(field.name, true);
    if (countsByRule(field)) {
      constexpr int sixDecimals = 11;
      text += '=' + std::to_string(int(field.isOpen)) + ',' +
              FormatNumber(sixDecimals, field.start) + ',' + FormatNumber(sixDecimals, field.end) +
              ',' + std::to_string(field.format);
    }
    text += '\\';
  }
  text += "\r\n";
  for (std::size_t place = 0; place < data.records().size(); ++place) {
    const CMergeData::Record& record = data.records()[place];
    // Where rules are stored, a record stays even if it is empty, because numbers depend on the
    // place: without it the later records would move up and get other numbers.
    if (!data.storesNumbering && record.isEmpty()) continue;
    for (std::size_t i = 0; i < record.values.size(); ++i) {
      // Another number than the rule gives was typed, or stayed when records before it were
      // deleted.
      const CMergeField& field = data.fields()[i];
      // A value that its rule gives at this place is written as an empty token, "\\". With a rule
      // that gives 1, 2, 3 and the values 1, 7, 3, just the 7 is written out.
      const bool isEmpty = countsByRule(field) && record.values[i] == field.numberOf(place);
      text += '\\' + (isEmpty ? std::string() : escaped(record.values[i], false)) + '\\';
    }
    text += "\r\n";
  }
  return text;
}

Result save(const CMergeData& data) {
  // By this mark other programs know the characters.
  constexpr std::string_view mark = "\xEF\xBB\xBF";
  // The whole content is made first and handed over in one call, so the old file isn't touched
  // while the text is still being built.
  std::string content;
  switch (data.saveFormat) {
    case CMergeData::SaveFormat::text:
      content = std::string(mark) + toText(data);
      break;
    case CMergeData::SaveFormat::commas:
      content = std::string(mark) + toTable(data);
      break;
    case CMergeData::SaveFormat::rtf:
      // Wraps the own form and not the table, so numbering is kept as in a text file. The mark is
      // left out, as RTF has its own way to name characters.
      content = toRtf(toText(data));
      break;
  }
  return replaceFile(data.outputPath, content);
}

}  // namespace merge
