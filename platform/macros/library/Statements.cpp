// Statements that are carried out by a function: those for open files, and some small ones.
#include "base/Strings.h"
#include "base/Text.h"
#include "com/Automation.h"
#include "com/SafeArray.h"
#include "com/WrittenValues.h"
#include "macros/Machine.h"
#include "macros/library/Bytes.h"
#include "macros/library/Library.h"
#include "names/texts/macros.h"

namespace macros::library {
namespace {

constexpr std::string_view lineEnd = "\r\n";
constexpr int zone = 14;

// Macros reach these methods by the names in type(). The open files belong to the context and are
// only referred to here, while the column of the debug pane is kept in this object. Most methods
// find their file by its number and leave the bytes to OpenFile, adding only the form that a
// statement gives its values.
class Statements : public com::Object {
 public:
  explicit Statements(Context& context)
      : Object(type()), context_(context), files_(context.files) {}
  static const com::Class& type();

  void open(const std::string& path, const std::string& mode, std::int32_t number,
            const std::string& access, std::int32_t recordLength) {
    constexpr std::pair<std::string_view, OpenFile::Mode> modes[] = {
        {"Input", OpenFile::Mode::input},   {"Output", OpenFile::Mode::output},
        {"Append", OpenFile::Mode::append}, {"Binary", OpenFile::Mode::binary},
        {"Random", OpenFile::Mode::random},
    };
    for (const auto& [name, kind] : modes) {
      // The return ends the search, so only an unknown mode gets to the error below.
      if (com::sameName(name, mode))
        return files_.open(number, pathOf(path), kind, access, recordLength);
    }
    throw com::Error(com::basicError(54));
  }
  void close(const com::Rest& numbers) {
    if (numbers.empty()) files_.closeAll();
    for (const VARIANT& number : numbers) files_.close(number.toInteger());
  }

  /// Values, each followed by the code of its separator. File 0 is the pane for Debug.Print.
  void print(std::int32_t number, const com::Rest& items) {
    std::string text;
    int column = number ? files_.at(number).column : debugColumn_;
    const int width = number ? files_.at(number).width : 0;
    char separator = 0;
    for (std::size_t i = 0; i + 1 < items.size(); i += 2) {
      std::string value;
      if (!items[i].isMissing()) value = written(items[i]);
      separator = char(items[i + 1].toInteger());
      // With 's' or 't' the item is no text but the number for Spc or Tab, so the value is
      // replaced by blanks.
      if (separator == 's' || separator == 't') value = blanks(items[i], separator, column);
      // The line breaks before a value that would cross the width. At column 0 nothing breaks, so
      // a value longer than the width still gets written, in one piece.
      if (width > 0 && column > 0 && column + lettersOf(value) > width) {
        text += lineEnd;
        column = 0;
      }
      text += value;
      // After a value with line breaks of its own, only the letters behind the last one count for
      // the column.
      const std::size_t end = value.find_last_of('\n');
      column = end == value.npos ? column + lettersOf(value) : lettersOf(value.substr(end + 1));
      if (separator == ',') {
        // Fills up to the next multiple of 14: from column 2 by 12 blanks, from column 14 by a
        // whole zone.
        text.append(std::size_t(zone - column % zone), ' ');
        column += zone - column % zone;
      }
    }
    // Without items, or without a separator behind the last one, the line ends. After any
    // separator it stays open for the next call.
    if (!separator) {
      text += number ? lineEnd : "\n";
      column = 0;
    }
    if (number) {
      files_.at(number).write(text);
      files_.at(number).column = column;
    } else {
      debugColumn_ = column;
      if (context_.host.print) context_.host.print(text);
    }
  }

  /// In a form that Input # reads back.
  void write(std::int32_t number, const com::Rest& values) {
    std::string text;
    for (const VARIANT& value : values) {
      // The first value is told by its address, as an equal value may come again later.
      if (&value != &values.front()) text += ',';
      // A missing value keeps its comma, so 1, nothing and 5 are written as "1,,5".
      if (value.isMissing()) continue;
      if (value.type() == VT_BSTR)
        text += quoted(value.toText());
      else if (value.type() == VT_BOOL)
        text += value.as<bool>() ? "#TRUE#" : "#FALSE#";
      else if (value.type() == VT_DATE)
        text += '#' + value.toText() + '#';
      else if (value.type() == VT_NULL)
        text += "#NULL#";
      else if (value.type() == VT_ERROR)
        text += "#ERROR " + std::to_string(numberOf(value.as<com::ErrorValue>().code)) + '#';
      else
        text += value.toText();
    }
    files_.at(number).write(text.append(lineEnd));
  }

  /// Quotation marks in the text stand twice, as in tables of other programs.
  static std::string quoted(const std::string& text) {
    std::string all = "\"";
    for (const char c : text) all.append(c == '"' ? 2 : 1, c);
    return all + '"';
  }

  void inputLine(std::int32_t number, VARIANT& line) {
    line = readableText(files_.at(number).readLine());
  }
  /// What a Variant held before does not matter.
  void inputVariant(std::int32_t number, VARIANT& value) {
    // Made empty so that inputValue() chooses the type by the text and not by what was held
    // before.
    value = VARIANT();
    inputValue(number, value);
  }
  // The type that the variable already has decides: text is taken as it is, an empty one becomes a
  // number if the text reads as one, and other types get a converted number.
  void inputValue(std::int32_t number, VARIANT& value) {
    bool isQuoted = false;
    const std::string text = readableText(files_.at(number).readValue(isQuoted));
    // Quotation marks are asked about before the number signs, so a quoted "#NULL#" stays text.
    if (value.type() == VT_BSTR || isQuoted) {
      value = VARIANT(text);
    } else if (text.size() > 1 && text.starts_with('#') && text.ends_with('#')) {
      const std::string inner = text.substr(1, text.size() - 2);
      if (com::sameName(inner, "NULL"))
        value = com::Null();
      else if (com::sameName(inner, "TRUE"))
        value = true;
      else if (com::sameName(inner, "FALSE"))
        value = false;
      else if (startsWithIgnoringCase(inner, "ERROR "))
        value = com::ErrorValue{com::basicError(VARIANT(inner.substr(6)).toInteger())};
      else
        value = VARIANT(inner).toDate();
    } else if (value.type() == VT_EMPTY) {
      const auto read = com::readNumber(text);
      value = read ? VARIANT(*read) : VARIANT(text);
    } else {
      // Text that is no number counts as 0.
      value = VARIANT(com::readNumber(text).value_or(0)).to(value.type());
    }
  }

  template <bool isVariant>
  void put(std::int32_t number, std::optional<std::int32_t> record, const VARIANT& value) {
    OpenFile& file = opened(number, record);
    const bool isRandom = file.mode() == OpenFile::Mode::random;
    std::string text = isVariant ? bytesOfVariant(value, isRandom) : bytesOf(value, isRandom);
    if (isRandom) {
      // A record has a fixed length. A longer value is refused because it would run into the next
      // record; a shorter one is filled with zero bytes, so 5 bytes in a record of 128 are
      // followed by 123 zeros.
      if (text.size() > std::size_t(file.recordLength())) throw com::Error(com::basicError(59));
      text.resize(std::size_t(file.recordLength()));
    }
    file.write(text);
  }
  template <bool isVariant>
  void get(std::int32_t number, std::optional<std::int32_t> record, VARIANT& value) {
    OpenFile& file = opened(number, record);
    const bool isRandom = file.mode() == OpenFile::Mode::random;
    const std::int64_t begin = file.position();
    // Set only after opened(), since seekTo() clears it. From here on a short read makes it true,
    // and isAtEnd() then answers from it.
    file.lacks = false;
    if (isVariant)
      value = readVariant(file);
    else
      readInto(value, file, isRandom);
    // Goes on by a whole record, however many bytes the value took.
    if (isRandom) file.seek(begin + file.recordLength());
  }

  void seekTo(std::int32_t number, std::int32_t position) {
    OpenFile& file = files_.at(number);
    const std::int64_t unit = file.mode() == OpenFile::Mode::random ? file.recordLength() : 1;
    // Positions count from 1, in records for Random and in bytes otherwise: record 3 of length 128
    // begins at byte 256. The 64-bit 1 makes the whole calculation 64 bits wide, so large record
    // numbers do not overflow.
    file.seek((position - std::int64_t(1)) * unit);
    // A result of an earlier Get says nothing about the new place.
    file.lacks.reset();
  }
  /// No other program reads a macro's files while it writes them.
  void lock(std::int32_t number, const com::Rest&) { files_.at(number); }
  void setWidth(std::int32_t number, std::int32_t width) {
    if (width < 0 || width > 255) com::fail(E_INVALIDARG);
    files_.at(number).width = width;
  }

  void rename(const std::string& from, const std::string& to) {
    const auto source = pathOf(from), target = pathOf(to);
    std::error_code error;
    // The rename of POSIX systems replaces an existing file without a word, so the target is
    // looked for first.
    if (std::filesystem::exists(target, error)) failWith(EEXIST);
    std::filesystem::rename(source, target, error);
    if (error) failWith(error.value());
  }
  void raise(std::int32_t number) { throw com::Error(com::basicError(number)); }
  void alignLeft(BSTR& text, const BSTR& value) { align(text, value, false); }
  void alignRight(BSTR& text, const BSTR& value) { align(text, value, true); }
  /// LSet for records, whatever their types are.
  void copyBytes(VARIANT& record, const VARIANT& other) {
    std::string bytes = bytesOf(other, false);
    const std::string before = bytesOf(record, false);
    // The tail of the record stays as it was: with 4 new bytes for a record of 8, bytes 4 to 7 are
    // its own.
    if (bytes.size() < before.size()) bytes += before.substr(bytes.size());
    BytesInMemory source(std::move(bytes));
    readInto(record, source, false);
  }

  VARIANT arrayFromOne(const com::Rest& values) {
    std::vector<VARIANT> all(values);
    // The lower bound is 1, so three values stand at 1 to 3.
    SAFEARRAY array(std::vector<com::ArrayBound>{{1, std::uint32_t(all.size())}}, VT_VARIANT);
    for (std::size_t i = 0; i < all.size(); ++i) array.set({std::int32_t(i) + 1}, all[i]);
    return array;
  }
  /// Stop: the user sees where, and decides.
  bool goesOnBehind(std::int32_t line) {
    constexpr std::int32_t yesOrNo = 4 + 32, yes = 6;
    const Host& host = context_.host;
    // A host without message boxes gives false, as if the user had not agreed.
    return host.messageBox &&
           host.messageBox(filled(loadString(texts::basicStopped), {std::to_string(line)}), yesOrNo,
                           host.title) == yes;
  }

 private:
  // Columns count UTF-16 units and not bytes, so "é" is one letter although it takes two bytes in
  // UTF-8.
  static int lettersOf(const std::string& text) { return int(toUtf16(text).size()); }
  /// What leads to the place that Spc or Tab tell.
  static std::string blanks(const VARIANT& place, char kind, int column) {
    const int wanted = std::clamp(place.toInteger(), 0, 32767);
    if (kind == 's') return std::string(std::size_t(wanted), ' ');
    // Tab counts columns from 1. Tab(10) at column 3 gives 6 blanks; at column 12 the place is
    // already passed, so a new line with 9 blanks follows. Tab(0) counts as Tab(1).
    const int before = std::max(wanted, 1) - 1;
    return before < column ? std::string(lineEnd) + std::string(std::size_t(before), ' ')
                           : std::string(std::size_t(before - column), ' ');
  }
  /// Numbers have a blank on both sides, or a minus before them.
  static std::string written(const VARIANT& given) {
    const VARIANT value = letValue(given);
    if (value.type() == VT_NULL) return "Null";
    if (value.type() == VT_ERROR)
      return "Error " + std::to_string(numberOf(value.as<com::ErrorValue>().code));
    if (!value.isNumber()) return value.toText();
    const std::string text = value.toText();
    return (text.starts_with('-') ? text : " " + text) + " ";
  }

  OpenFile& opened(std::int32_t number, std::optional<std::int32_t> record) {
    OpenFile& file = files_.at(number);
    if (file.mode() != OpenFile::Mode::binary && file.mode() != OpenFile::Mode::random)
      throw com::Error(com::basicError(54));
    // Without a record, work goes on at the present position, and `lacks` keeps its value.
    if (record) seekTo(number, *record);
    return file;
  }

  // The text keeps its length. With 5 letters, "ab" becomes "ab   " or "   ab"; a longer value
  // loses its end on both sides of the choice, so "abcdefg" gives "abcde" even at the right.
  static void align(BSTR& text, const BSTR& value, bool atRight) {
    std::u16string letters(value.view().substr(0, text.size()));
    letters.insert(atRight ? 0 : letters.size(), text.size() - letters.size(), u' ');
    text = std::move(letters);
  }

  Context& context_;
  OpenFiles& files_;
  int debugColumn_ = 0;
};

const com::Class& Statements::type() {
  using S = Statements;
  using com::method;
  constexpr auto place = "Number, Record, Value";
  // Built once, at the first call. put and get are entered twice, so the name that is called
  // decides whether the value is stored as a Variant or by its plain bytes.
  static const com::Class type(
      "Statements", {
                        method("OpenFile", &S::open, "Path, Mode, Number, Access, Length=0"),
                        method("CloseFiles", &S::close, "Numbers"),
                        method("PrintValues", &S::print, "Number, Items"),
                        method("WriteValues", &S::write, "Number, Values"),
                        method("LineInput", &S::inputLine, "Number, Line"),
                        method("InputValue", &S::inputValue, "Number, Value"),
                        method("InputVariant", &S::inputVariant, "Number, Value"),
                        method("PutValue", &S::put<false>, place),
                        method("PutVariant", &S::put<true>, place),
                        method("GetValue", &S::get<false>, place),
                        method("GetVariant", &S::get<true>, place),
                        method("SeekTo", &S::seekTo, "Number, Position"),
                        method("LockFile", &S::lock, "Number, Records"),
                        method("UnlockFile", &S::lock, "Number, Records"),
                        method("SetWidth", &S::setWidth, "Number, Width"),
                        method("RenameFile", &S::rename, "From, To"),
                        method("RaiseError", &S::raise, "Number"),
                        method("AlignLeft", &S::alignLeft, "Text, Value"),
                        method("AlignRight", &S::alignRight, "Text, Value"),
                        method("CopyBytes", &S::copyBytes, "Record, Value"),
                        method("ArrayFromOne", &S::arrayFromOne, "ArgList"),
                        method("GoesOnBehind", &S::goesOnBehind, "Line"),
                    });
  return type;
}

}  // namespace

// The object refers to the context and its files, so the context has to outlive it.
ComPtr<IDispatch> makeStatements(Context& context) {
  return makeCom<Statements>(context);
}

}  // namespace macros::library
