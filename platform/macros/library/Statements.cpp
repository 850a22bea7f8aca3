// Statements that are carried out by a function: those for open files, and some small ones.
#include <bit>
#include <cstring>

#include "base/Text.h"
#include "com/Automation.h"
#include "com/Record.h"
#include "com/SafeArray.h"
#include "com/WrittenValues.h"
#include "macros/Machine.h"
#include "macros/library/Library.h"

namespace macros::library {
namespace {

constexpr std::string_view lineEnd = "\r\n";
constexpr int zone = 14;

/// Cut to a number of bytes, but through no letter, and filled up with blanks.
std::string fitted(std::string text, std::size_t size) {
  std::size_t end = std::min(text.size(), size);
  while (end > 0 && end < text.size() && (text[end] & 0xC0) == 0x80) --end;
  text.resize(end);
  text.resize(size, ' ');
  return text;
}

/// Of a field that is declared "String * n": it takes as many bytes, whatever its letters need.
std::size_t fixedSize(const VARIANT& initial) {
  return initial.type() == VT_BSTR ? initial.text().size() : 0;
}

/// Numbers and texts as bytes, as Put and Get keep them.
class Bytes {
 public:
  explicit Bytes(bool hasLengths) : hasLengths_(hasLengths) {}

  void add(const VARIANT& value) {
    switch (value.type()) {
      case VT_BOOL:
        return raw(std::int16_t(value.as<bool>() ? -1 : 0));
      case VT_UI1:
        return raw(value.as<std::uint8_t>());
      case VT_I2:
        return raw(value.as<std::int16_t>());
      case VT_I4:
        return raw(value.as<std::int32_t>());
      case VT_R4:
        return raw(value.as<float>());
      case VT_R8:
        return raw(value.as<double>());
      case VT_CY:
        return raw(value.as<com::Currency>().tenThousandths);
      case VT_DATE:
        return raw(value.as<com::Date>().days);
      case VT_BSTR: {
        const std::string bytes = toUtf8(value.text());
        if (hasLengths_ && bytes.size() > UINT16_MAX) throw com::Error(com::basicError(59));
        if (hasLengths_) raw(std::uint16_t(bytes.size()));
        text_ += bytes;
        return;
      }
      case VT_RECORD: {
        const com::RecordContent& record = value.recordContent();
        const bool hadLengths = std::exchange(hasLengths_, true);
        for (std::size_t i = 0; i < record.fields.size(); ++i) {
          const VARIANT& initial = record.type->initial[i];
          if (const std::size_t size = fixedSize(initial))
            text_ += fitted(toUtf8(record.fields[i].text()), size);
          else
            initial.type() == VT_EMPTY ? addVariant(record.fields[i]) : add(record.fields[i]);
        }
        hasLengths_ = hadLengths;
        return;
      }
      default:
        if (!value.isArray()) com::fail(DISP_E_TYPEMISMATCH);
        const com::ArrayContent& array = value.arrayContent();
        for (std::size_t i = 0; i < array.size(); ++i)
          array.elementType == VT_VARIANT ? addVariant(array.at(i), true) : add(array.at(i));
    }
  }
  /// With its type before it, so that any Variant can take it again.
  void addVariant(const VARIANT& value, bool isElement = false) {
    if (value.type() == VT_RECORD || (value.isArray() && isElement)) com::fail(DISP_E_TYPEMISMATCH);
    raw(std::uint16_t(value.type()));
    if (value.isArray()) {
      const std::vector<com::ArrayBound>& bounds = value.arrayContent().bounds;
      raw(std::uint16_t(bounds.size()));
      for (const com::ArrayBound& bound : bounds) raw(bound);
    }
    if (value.type() == VT_EMPTY || value.type() == VT_NULL) return;
    if (value.type() == VT_ERROR) return raw(value.as<com::ErrorValue>().code);
    const bool hadLengths = std::exchange(hasLengths_, true);
    add(value);
    hasLengths_ = hadLengths;
  }
  const std::string& text() const { return text_; }

 private:
  void raw(auto number) {
    char bytes[sizeof number];
    std::memcpy(bytes, &number, sizeof number);
    text_.append(bytes, sizeof number);
  }

  bool hasLengths_;
  std::string text_;
};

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
    char separator = 0;
    for (std::size_t i = 0; i + 1 < items.size(); i += 2) {
      std::string value;
      if (!items[i].isMissing()) value = written(items[i]);
      separator = char(items[i + 1].toInteger());
      if (separator == 's' || separator == 't') value = blanks(items[i], separator, column);
      text += value;
      const std::size_t end = value.find_last_of('\n');
      column = int(end == value.npos ? std::size_t(column) + value.size() : value.size() - end - 1);
      if (separator == ',') {
        text.append(std::size_t(zone - column % zone), ' ');
        column += zone - column % zone;
      }
    }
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
      if (!text.empty()) text += ',';
      if (value.isMissing()) continue;
      if (value.type() == VT_BSTR)
        text += '"' + value.toText() + '"';
      else if (value.type() == VT_BOOL)
        text += value.as<bool>() ? "#TRUE#" : "#FALSE#";
      else if (value.type() == VT_DATE)
        text += '#' + value.toText() + '#';
      else if (value.type() == VT_NULL)
        text += "#NULL#";
      else
        text += value.toText();
    }
    files_.at(number).write(text.append(lineEnd));
  }

  void inputLine(std::int32_t number, VARIANT& line) {
    line = readableText(files_.at(number).readLine());
  }
  void inputValue(std::int32_t number, VARIANT& value) {
    bool isQuoted = false;
    const std::string text = readableText(files_.at(number).readValue(isQuoted));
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
      else
        value = VARIANT(inner).toDate();
    } else if (value.type() == VT_EMPTY) {
      const auto read = com::readNumber(text);
      value = read ? VARIANT(*read) : VARIANT(text);
    } else {
      value = VARIANT(com::readNumber(text).value_or(0)).to(value.type());
    }
  }

  template <bool isVariant>
  void put(std::int32_t number, std::optional<std::int32_t> record, const VARIANT& value) {
    OpenFile& file = opened(number, record);
    const bool isRandom = file.mode() == OpenFile::Mode::random;
    Bytes bytes(isRandom);
    isVariant ? bytes.addVariant(value) : bytes.add(value);
    std::string text = bytes.text();
    if (isRandom) {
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
    if (isVariant)
      value = variantFrom(file);
    else
      read(file, value, isRandom);
    if (isRandom) file.seek(begin + file.recordLength());
  }

  void seekTo(std::int32_t number, std::int32_t position) {
    OpenFile& file = files_.at(number);
    const std::int64_t unit = file.mode() == OpenFile::Mode::random ? file.recordLength() : 1;
    file.seek((position - std::int64_t(1)) * unit);
  }
  /// No other program reads a macro's files while it writes them.
  void lock(std::int32_t number, const com::Rest&) { files_.at(number); }
  void setWidth(std::int32_t number, std::int32_t) { files_.at(number); }

  void rename(const std::string& from, const std::string& to) {
    const auto source = pathOf(from), target = pathOf(to);
    std::error_code error;
    if (std::filesystem::exists(target, error)) failWith(EEXIST);
    std::filesystem::rename(source, target, error);
    if (error) failWith(error.value());
  }
  void raise(std::int32_t number) { throw com::Error(com::basicError(number)); }
  void alignLeft(BSTR& text, const BSTR& value) { align(text, value, false); }
  void alignRight(BSTR& text, const BSTR& value) { align(text, value, true); }

 private:
  /// What leads to the place that Spc or Tab tell.
  static std::string blanks(const VARIANT& place, char kind, int column) {
    const int wanted = std::clamp(place.toInteger(), 0, 32767);
    if (kind == 's') return std::string(std::size_t(wanted), ' ');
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
    if (record) seekTo(number, *record);
    return file;
  }

  template <class Number>
  static Number rawFrom(OpenFile& file) {
    std::string bytes = file.read(sizeof(Number));
    bytes.resize(sizeof(Number));
    Number number;
    std::memcpy(&number, bytes.data(), sizeof number);
    return number;
  }

  static void read(OpenFile& file, VARIANT& value, bool hasLengths) {
    switch (value.type()) {
      case VT_BOOL:
        value = rawFrom<std::int16_t>(file) != 0;
        return;
      case VT_UI1:
        value = rawFrom<std::uint8_t>(file);
        return;
      case VT_I2:
        value = rawFrom<std::int16_t>(file);
        return;
      case VT_I4:
        value = rawFrom<std::int32_t>(file);
        return;
      case VT_R4:
        value = rawFrom<float>(file);
        return;
      case VT_R8:
        value = rawFrom<double>(file);
        return;
      case VT_CY:
        value = com::Currency{rawFrom<std::int64_t>(file)};
        return;
      case VT_DATE:
        value = VARIANT(rawFrom<double>(file)).toDate();
        return;
      case VT_BSTR: {
        const std::size_t size = hasLengths ? rawFrom<std::uint16_t>(file) : value.text().size();
        value = VARIANT(readableText(file.read(size)));
        return;
      }
      case VT_RECORD: {
        com::RecordContent& record = value.ownRecord();
        for (std::size_t i = 0; i < record.fields.size(); ++i) {
          const VARIANT& initial = record.type->initial[i];
          const std::size_t size = fixedSize(initial);
          if (size == 0) {
            if (initial.type() == VT_EMPTY)
              record.fields[i] = variantFrom(file);
            else
              read(file, record.fields[i], true);
            continue;
          }
          std::u16string text = toUtf16(readableText(file.read(size)));
          text.resize(size, u' ');
          record.fields[i] = VARIANT(std::move(text));
        }
        return;
      }
      default:
        if (!value.isArray()) com::fail(DISP_E_TYPEMISMATCH);
        for (std::size_t i = 0; i < value.arrayContent().size(); ++i) {
          VARIANT element = value.arrayContent().at(i);
          if (value.arrayContent().elementType == VT_VARIANT)
            element = variantFrom(file, true);
          else
            read(file, element, hasLengths);
          value.ownArray().set(i, std::move(element));
        }
    }
  }
  static VARIANT variantFrom(OpenFile& file, bool isElement = false) {
    const auto type = VARTYPE(rawFrom<std::uint16_t>(file));
    if (type == VT_NULL) return com::Null();
    if (type == VT_ERROR) return com::ErrorValue{rawFrom<HRESULT>(file)};
    const auto plain = VARTYPE(type & ~VT_ARRAY);
    VARIANT value = plain == VT_VARIANT || plain == VT_EMPTY ? VARIANT() : VARIANT().to(plain);
    if (type & VT_ARRAY) {
      if (isElement) com::fail(DISP_E_TYPEMISMATCH);
      std::vector<com::ArrayBound> bounds(rawFrom<std::uint16_t>(file));
      // No more than the file can hold.
      const auto left = std::uint64_t(std::max<std::int64_t>(file.size() - file.position(), 0));
      std::uint64_t count = 1;
      for (com::ArrayBound& bound : bounds) {
        bound = rawFrom<com::ArrayBound>(file);
        count *= bound.count;
        if (count > left) throw com::Error(com::basicError(62));
      }
      value = SAFEARRAY(std::move(bounds), plain);
    }
    if (type != VT_EMPTY) read(file, value, true);
    return value;
  }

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
  static const com::Class type(
      "Statements", {
                        method("OpenFile", &S::open, "Path, Mode, Number, Access, Length=0"),
                        method("CloseFiles", &S::close, "Numbers"),
                        method("PrintValues", &S::print, "Number, Items"),
                        method("WriteValues", &S::write, "Number, Values"),
                        method("LineInput", &S::inputLine, "Number, Line"),
                        method("InputValue", &S::inputValue, "Number, Value"),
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
                    });
  return type;
}

}  // namespace

std::size_t storedSize(const VARIANT& value) {
  Bytes bytes(false);
  bytes.add(value);
  return bytes.text().size();
}

ComPtr<IDispatch> makeStatements(Context& context) {
  return makeCom<Statements>(context);
}

}  // namespace macros::library
