// Functions for texts.
#include <algorithm>
#include <charconv>
#include <cmath>

#include "base/Text.h"
#include "com/Automation.h"
#include "com/WrittenValues.h"
#include "macros/Operators.h"
#include "macros/library/Functions.h"
#include "macros/library/Library.h"
#include "macros/library/Widths.h"

namespace macros::library {
namespace {

using std::u16string;
using std::u16string_view;
using Limit = std::optional<std::int32_t>;

// A negative count raises an error before the cast, which would turn -1 into an enormous size.
std::size_t sizeFrom(std::int32_t count) {
  if (count < 0) com::fail(E_INVALIDARG);
  return std::size_t(count);
}

/// Whether letters match one by one, which "ß" and "SS" for example do not.
std::size_t find(u16string_view text, u16string_view part, std::size_t from, bool asText) {
  // The plain search goes letter by letter and gives npos when from lies beyond the end.
  if (!asText) return text.find(part, from);
  // The sizes are added, not subtracted, since text.size() - part.size() would wrap around for a
  // part longer than the text.
  for (std::size_t i = from; i + part.size() <= text.size(); ++i) {
    if (compareTexts(text.substr(i, part.size()), part, true) == 0) return i;
  }
  return u16string_view::npos;
}

// Has no fields, so calls leave nothing behind for one another. Macros reach the methods by the
// names, parameter lists and defaults in type().
class Strings : public Functions<Strings> {
 public:
  Strings() : Functions(type()) {}
  static const com::Class& type();

  std::int32_t len(const VARIANT& value) {
    // A record counts by its stored size. Other values count by the letters of their text, so a
    // number is as long as it is written.
    if (value.type() == VT_RECORD) return std::int32_t(storedSize(value));
    return std::int32_t(value.type() == VT_BSTR ? value.text().size() : value.toBstr().size());
  }
  BSTR left(const BSTR& text, std::int32_t length) {
    // substr stops at the end of the text, so Left of "abc" and 5 gives "abc"; a negative length
    // fails in sizeFrom.
    return text.view().substr(0, sizeFrom(length));
  }
  BSTR right(const BSTR& text, std::int32_t length) {
    // The length is cut to that of the text first, because the unsigned subtraction below would
    // wrap around for a greater one.
    const std::size_t size = std::min(text.size(), sizeFrom(length));
    return text.view().substr(text.size() - size);
  }
  BSTR mid(const BSTR& text, std::int32_t start, Limit length) {
    if (start < 1) com::fail(E_INVALIDARG);
    // substr throws for a place beyond the end. With this limit Mid of "abc" from 9 starts at 3
    // and gives an empty text.
    const std::size_t from = std::min<std::size_t>(std::size_t(start) - 1, text.size());
    // Without a length the size of the whole text is passed, which is at least what remains, and
    // substr cuts it.
    return text.view().substr(from, length ? sizeFrom(*length) : text.size());
  }
  BSTR trim(const BSTR& text) { return trimmed(text, true, true); }
  BSTR leftTrim(const BSTR& text) { return trimmed(text, true, false); }
  BSTR rightTrim(const BSTR& text) { return trimmed(text, false, true); }
  BSTR lower(const BSTR& text) { return toUtf16(toLower(toUtf8(text.view()))); }
  BSTR upper(const BSTR& text) { return toUtf16(toUpper(toUtf8(text.view()))); }

  /// InStr([Start, ]String1, String2[, Compare])
  VARIANT inText(com::Rest given) {
    std::int32_t start = 1;
    // With three or more arguments the first is the start. It is taken out so that the two texts
    // stand at 0 and 1 and the kind of comparison at 2 in either case. That kind can therefore be
    // given only together with a start.
    if (given.size() > 2) {
      start = given[0].toInteger();
      given.erase(given.begin());
    }
    if (given.size() < 2) com::fail(DISP_E_PARAMNOTFOUND);
    // Stands before the check of the start, so a Null text gives Null even where the start is 0.
    if (given[0].type() == VT_NULL || given[1].type() == VT_NULL) return com::Null();
    if (start < 1) com::fail(E_INVALIDARG);
    const bool asText = given.size() > 2 && given[2].toInteger() == 1;
    const BSTR text = given[0].toBstr(), part = given[1].toBstr();
    // A start beyond the end finds nothing, not even an empty part; an empty text gives 0 for the
    // same reason.
    if (std::size_t(start) > text.size()) return std::int32_t(0);
    const std::size_t found = find(text, part, std::size_t(start) - 1, asText);
    // Places count from 1 for macros, which leaves 0 for "not found".
    return std::int32_t(found == u16string_view::npos ? 0 : found + 1);
  }
  std::int32_t inTextFromEnd(const BSTR& text, const BSTR& part, std::int32_t start,
                             std::int32_t compare) {
    // -1 asks for a search from the very end; 0 and lower numbers are errors.
    if (start == 0 || start < -1) com::fail(E_INVALIDARG);
    // The match has to lie wholly within the first "end" letters, not merely begin there.
    std::size_t end = start == -1 ? text.size() : std::size_t(start);
    // A part longer than the searched letters must leave here, or the subtraction in the loop
    // below would wrap around.
    if (end > text.size() || part.size() > end) return 0;
    if (part.empty()) return std::int32_t(end);
    // The index is unsigned, so it is tested before it is lowered and the loop still reaches 0.
    // For "bc" in "abcabc" end is 6, i begins as 5, the first place tried is 4, and the result is
    // 5.
    for (std::size_t i = end - part.size() + 1; i-- > 0;) {
      if (compareTexts(text.view().substr(i, part.size()), part, compare == 1) == 0)
        return std::int32_t(i) + 1;
    }
    return 0;
  }
  BSTR replace(const BSTR& text, const BSTR& part, const BSTR& other, std::int32_t start,
               std::int32_t count, std::int32_t compare) {
    if (start < 1) com::fail(E_INVALIDARG);
    // What stands before the start is missing from the result too: replacing "b" by "x" in
    // "abcabc" from 3 works on "cabc" and gives "caxc".
    const u16string_view all = text.view().substr(std::min(text.size(), std::size_t(start) - 1));
    // An empty part would be found at the same place again and again, and the loop would not move
    // on.
    if (part.empty()) return all;
    u16string result;
    std::size_t at = 0;
    // Only a positive count is lowered, so a negative one such as the default -1 does not reach 0
    // and replaces every match.
    while (count != 0) {
      const std::size_t found = find(all, part, at, compare == 1);
      if (found == all.npos) break;
      result.append(all.substr(at, found - at)).append(other.view());
      // Checked after each match, so a long replacement for a frequent part is stopped while the
      // text grows.
      checkSize(result.size());
      // The search goes on behind the match in the source, so inserted text is not searched again.
      at = found + part.size();
      if (count > 0) --count;
    }
    result += all.substr(at);
    return result;
  }
  VARIANT split(const BSTR& text, const std::optional<BSTR>& delimiter, std::int32_t limit,
                std::int32_t compare) {
    // A missing delimiter means a blank, whereas an empty one that was given leaves the text in
    // one piece.
    const u16string_view between = delimiter ? delimiter->view() : u16string_view(u" ");
    std::vector<VARIANT> parts;
    std::size_t at = 0;
    // An empty text or a limit of 0 gives an array without elements; a negative limit sets no
    // bound.
    while (!text.empty() && limit != 0) {
      // The last part that the limit allows takes the whole rest. "a,b,c" with limit 2 gives "a",
      // then at is 2 and "b,c" follows undivided.
      const bool isLast = limit > 0 && parts.size() + 1 == std::size_t(limit);
      const std::size_t found =
          isLast || between.empty() ? u16string_view::npos : find(text, between, at, compare == 1);
      // When nothing was found, npos - at is still more than what remains, so the rest is taken. A
      // delimiter at the end of the text gives one more, empty part.
      parts.push_back(BSTR(text.view().substr(at, found - at)));
      if (found == u16string_view::npos) break;
      at = found + between.size();
    }
    return SAFEARRAY(std::move(parts), VT_BSTR);
  }
  BSTR join(const std::vector<BSTR>& parts, const std::optional<BSTR>& delimiter) {
    const u16string_view between = delimiter ? delimiter->view() : u16string_view(u" ");
    u16string text;
    for (std::size_t i = 0; i < parts.size(); ++i) {
      if (i > 0) text += between;
      text += parts[i].view();
      // Checked within the loop, so that many long parts fail before they are all put together.
      checkSize(text.size());
    }
    return text;
  }
  VARIANT filter(const std::vector<BSTR>& parts, const BSTR& match, bool include,
                 std::int32_t compare) {
    std::vector<VARIANT> kept;
    for (const BSTR& part : parts) {
      // Comparing the finding with include serves both wishes: true keeps the parts that have the
      // match, false those that lack it.
      if ((find(part, match, 0, compare == 1) != u16string_view::npos) == include)
        kept.push_back(part);
    }
    return SAFEARRAY(std::move(kept), VT_BSTR);
  }
  VARIANT compare(const VARIANT& left, const VARIANT& right, std::int32_t compare) {
    if (left.type() == VT_NULL || right.type() == VT_NULL) return com::Null();
    const int order = compareTexts(left.toBstr(), right.toBstr(), compare == 1);
    // compareTexts is read by its sign alone, and macros get exactly -1, 0 or 1.
    return std::int32_t(order < 0 ? -1 : order > 0);
  }
  // Takes the bits for width and syllables off one by one, calling itself with the changed text
  // and what remains of the conversion. With 9 the bit 8 goes first through narrowed, then the
  // remaining 1 gives capitals. What is left at the end must be 0 or a single known conversion,
  // otherwise the call fails.
  VARIANT convert(const VARIANT& value, std::int32_t conversion,
                  const std::optional<VARIANT>& country) {
    constexpr int toUpperCase = 1, toLowerCase = 2, toProperCase = 3, toText = 64, toBytes = 128;
    using Change = u16string (*)(u16string_view);
    constexpr std::pair<int, Change> changes[] = {
        {4, widened}, {8, narrowed}, {16, asKatakana}, {32, asHiragana}};
    if (value.type() == VT_NULL) return com::Null();
    for (const auto& [bit, change] : changes) {
      // From 64 on these bits are not taken off, so a mixture such as 68 ends in the error below.
      if (conversion < toText && conversion & bit)
        return convert(BSTR(change(value.toBstr())), conversion & ~bit, country);
    }
    // Reached for a conversion of 0, and after the last bit has been taken off.
    if (conversion == 0) return value.toBstr();
    if (conversion == toText) {
      // Must live until readableText returns, as the view passed there points into its bytes.
      const VARIANT bytes = value.to(com::bytesType);
      const auto& packed = bytes.arrayContent().packed;
      return readableText({reinterpret_cast<const char*>(packed.data()), packed.size()});
    }
    const BSTR text = value.toBstr();
    if (conversion == toUpperCase) return upper(text);
    if (conversion == toLowerCase) return lower(text);
    if (conversion == toBytes) {
      return bytesFrom(singleBytes(text));
    }
    if (conversion != toProperCase) com::fail(E_INVALIDARG);
    // The whole text becomes small first, so capitals inside a word disappear: "hELLO wORLD" gives
    // "Hello World".
    u16string proper(lower(text).view());
    bool isInWord = false;
    for (char16_t& c : proper) {
      // Only these five letters part words. A hyphen or an apostrophe does not, so "jean-paul"
      // becomes "Jean-paul".
      const bool isLetter = c != ' ' && c != '\t' && c != '\r' && c != '\n' && c != 0;
      // Only the first letter of the result is taken, so the length stays even if a capital form
      // has several.
      if (isLetter && !isInWord) c = upper(u16string(1, c)).view()[0];
      isInWord = isLetter;
    }
    return proper;
  }
  BSTR reverse(const BSTR& text) { return u16string(text.view().rbegin(), text.view().rend()); }
  BSTR space(std::int32_t count) { return u16string(within(count), u' '); }
  BSTR repeat(std::int32_t count, const VARIANT& letter) {
    const bool isText = letter.type() == VT_BSTR;
    // Must come before the text is read at 0 below. A number instead counts by its low byte, so
    // 321 gives the same letter as 65.
    if (isText && letter.text().empty()) com::fail(E_INVALIDARG);
    return u16string(within(count), isText
                                        ? letter.text()[0]
                                        : letterOf(static_cast<unsigned char>(letter.toInteger())));
  }
  /// Asc and Chr have the 256 letters of older programs.
  VARIANT oldCode(const BSTR& text) {
    if (text.empty()) com::fail(E_INVALIDARG);
    // Goes through unsigned char, so that codes from 128 to 255 come out positive.
    return std::int16_t(static_cast<unsigned char>(singleBytes(text.view().substr(0, 1))[0]));
  }
  BSTR oldLetter(std::int32_t code) {
    // The other codes go on to letter, which also refuses those out of its range.
    return code >= 0 && code < 256 ? u16string(1, letterOf(static_cast<unsigned char>(code)))
                                   : letter(code);
  }
  VARIANT code(const BSTR& text) {
    if (text.empty()) com::fail(E_INVALIDARG);
    // Letters from U+8000 on come out negative, as the result has 16 bits with a sign: U+FF21
    // gives -223. The method letter takes such numbers back.
    return std::int16_t(text.view()[0]);
  }
  BSTR letter(std::int32_t code) {
    // Negative codes are let in for the results of code; the cast below turns -223 into U+FF21
    // again.
    if (code < -32768 || code > 65535) com::fail(E_INVALIDARG);
    return u16string(1, char16_t(code));
  }
  /// A number with a blank where a minus could stand.
  BSTR str(const VARIANT& number) {
    // A text becomes a number first, so that its own way of writing does not show in the result.
    const VARIANT value = number.type() == VT_BSTR ? VARIANT(number.toDouble()) : number;
    std::string text = value.toText();
    // The zero before a point is dropped: 0.5 gives " .5" and -0.5 gives "-.5", while a plain 0
    // keeps its digit.
    if (text.starts_with("0.")) text.erase(0, 1);
    if (text.starts_with("-0.")) text.erase(1, 1);
    return toUtf16(text.starts_with('-') ? text : " " + text);
  }
  /// The number that a text begins with; blanks do not matter.
  double val(const BSTR& text) {
    std::string letters;
    for (const char16_t c : text.view()) {
      // Blanks vanish even between digits, so "1 2 3" is read as 123. Letters beyond ASCII become
      // a question mark, at which reading stops.
      if (c != ' ' && c != '\t' && c != '\n' && c != '\r') letters += c < 128 ? char(c) : '?';
    }
    if (letters.starts_with('&')) {
      // "&HFFFF" are the bits of an Integer, "&HFFFF&" those of a Long.
      const bool isHex = letters.size() > 1 && (letters[1] == 'H' || letters[1] == 'h');
      const char* const last = letters.data() + letters.size();
      // A lone "&" has no second letter, and the limit keeps first from passing last.
      const char* const first = letters.data() + std::min<std::size_t>(letters.size(), 2);
      std::uint32_t bits = 0;
      const auto read = std::from_chars(first, last, bits, isHex ? 16 : 8);
      // Without a closing "&", up to 16 bits are read with a sign: "&HFFFF" gives -1, but
      // "&HFFFF&" gives 65535. Where no digit follows, bits stays 0.
      const bool isShort = bits <= UINT16_MAX && (read.ptr == last || *read.ptr != '&');
      return isShort ? std::int16_t(bits) : std::int32_t(bits);
    }
    for (char& c : letters) {
      // Basic also writes exponents with D, which from_chars does not know: "1D3" becomes "1e3"
      // and gives 1000.
      if (c == 'd' || c == 'D') c = 'e';
    }
    // from_chars refuses a leading plus, so reading begins behind it.
    const std::size_t begin = letters.starts_with('+');
    const std::size_t first = letters.find_first_not_of('-', begin);
    // from_chars would also accept words such as "inf" and "nan", so a digit or a point must
    // follow the signs. For an empty text both searches give npos and are equal, hence the second
    // condition.
    if (letters.find_first_of(".0123456789", first) != first || first == letters.npos) return 0;
    double number = 0;
    const auto read =
        std::from_chars(letters.data() + begin, letters.data() + letters.size(), number);
    if (read.ec == std::errc::result_out_of_range) com::fail(DISP_E_OVERFLOW);
    // Letters behind the number are ignored, and where from_chars finds no number, as in a lone
    // ".", the 0 from above remains.
    return number;
  }
  BSTR hex(const VARIANT& number) { return based(number, "%llX"); }
  BSTR oct(const VARIANT& number) { return based(number, "%llo"); }
  BSTR formatted(const VARIANT& value, const std::optional<BSTR>& pattern, std::int32_t firstDay,
                 std::int32_t firstWeek) {
    return toUtf16(
        format(value, pattern ? toUtf8(pattern->view()) : std::string(), firstDay, firstWeek));
  }
  /// FormatNumber, FormatCurrency and FormatPercent, by the sign that each adds.
  template <char sign>
  BSTR formatAmount(const VARIANT& value, std::int32_t digits, std::int32_t hasZero,
                    std::int32_t hasParentheses, std::int32_t hasGroups) {
    // The value that the parameter list in type() gives to settings left out. For the leading zero
    // it needs no case of its own, since it is not 0 and so counts as yes.
    constexpr std::int32_t usual = -2;
    if (hasGroups == usual) hasGroups = sign != '%';
    std::string pattern = std::string(hasGroups ? "#,##" : "") + (hasZero ? "0" : "#");
    pattern += decimals(digits);
    if (sign == '$') pattern.insert(0, "$");
    if (sign == '%') pattern += '%';
    // Comes last, so that the second section repeats the sign and the decimals. An amount in
    // dollars with the usual digits gets "$#,##0.00;($#,##0.00)".
    if (hasParentheses != usual && hasParentheses) pattern += ";(" + pattern + ")";
    return toUtf16(format(value, pattern));
  }
  BSTR formatDateTime(const com::Date& value, std::int32_t kind) {
    constexpr std::string_view names[] = {"General Date", "Long Date", "Short Date", "Long Time",
                                          "Short Time"};
    // The kind is the index into names, so the order there must stay as it is.
    if (kind < 0 || kind > 4) com::fail(E_INVALIDARG);
    return toUtf16(format(value, names[kind]));
  }

 private:
  static void checkSize(std::size_t size) {
    // 268435456 letters. The bound keeps a macro from asking for gigabytes with one large count.
    constexpr std::size_t most = 1 << 28;
    if (size > most) throw com::Error(com::basicError(14));
  }
  static std::size_t within(std::int32_t count) {
    // Both checks run before the caller makes its text: first for a negative count, then for one
    // too large.
    checkSize(sizeFrom(count));
    return std::size_t(count);
  }
  static std::string decimals(std::int32_t digits) {
    // A negative number of digits means two, 0 leaves out the point as well, and more than 20 are
    // cut to 20.
    return digits == 0 ? ""
                       : "." + std::string(digits < 0 ? 2 : std::size_t(std::min(digits, 20)), '0');
  }
  static BSTR trimmed(const BSTR& text, bool atStart, bool atEnd) {
    // A view that shrinks without copying. Only plain blanks are cut off; tabs and line ends stay.
    u16string_view rest = text;
    while (atStart && rest.starts_with(u' ')) rest.remove_prefix(1);
    while (atEnd && rest.ends_with(u' ')) rest.remove_suffix(1);
    return rest.size() == text.size() ? text : BSTR(rest);
  }
  static BSTR based(const VARIANT& number, const char* pattern) {
    // Enough for 64 bits in octal, which take 22 digits and the closing zero.
    char text[32];
    const bool isShort = number.type() == VT_I2 || number.type() == VT_UI1;
    const std::int64_t value =
        number.type() == VT_I8 ? number.toLongLong() : std::int64_t(number.toInteger());
    // The cast to the width of the type removes the copies of the sign bit: -1 gives "FFFF" as an
    // Integer and "FFFFFFFF" as a Long.
    const std::uint64_t bits = isShort                  ? std::uint16_t(value)
                               : number.type() == VT_I8 ? std::uint64_t(value)
                                                        : std::uint32_t(value);
    std::snprintf(text, sizeof text, pattern, static_cast<unsigned long long>(bits));
    return toUtf16(text);
  }
};

// Built at the first call and shared afterwards. The names in each list stand in the order of the
// method's parameters, so a change to one needs the same change in the other.
const com::Class& Strings::type() {
  using S = Strings;
  using com::method;
  // The -2 here must equal "usual" in formatAmount, and the -1 makes decimals choose two digits.
  constexpr auto amount =
      "Expression, NumDigitsAfterDecimal=-1, IncludeLeadingDigit=-2, "
      "UseParensForNegativeNumbers=-2, "
      "GroupDigits=-2";
  static const com::Class type(
      "Strings",
      {
          method("Len", orNull<&S::len>(), "Expression"),
          method("Left", orNull<&S::left>(), "String, Length"),
          method("Right", orNull<&S::right>(), "String, Length"),
          method("Mid", orNull<&S::mid>(), "String, Start, Length"),
          method("Trim", orNull<&S::trim>(), "String"),
          method("LTrim", orNull<&S::leftTrim>(), "String"),
          method("RTrim", orNull<&S::rightTrim>(), "String"),
          method("LCase", orNull<&S::lower>(), "String"),
          method("UCase", orNull<&S::upper>(), "String"),
          method("InStr", &S::inText, "Arguments"),
          method("InStrRev", &S::inTextFromEnd, "StringCheck, StringMatch, Start=-1, Compare=0"),
          method("Replace", &S::replace, "Expression, Find, Replace, Start=1, Count=-1, Compare=0"),
          method("Split", &S::split, "Expression, Delimiter, Limit=-1, Compare=0"),
          method("Join", &S::join, "SourceArray, Delimiter"),
          method("Filter", &S::filter, "SourceArray, Match, Include=True, Compare=0"),
          method("StrComp", &S::compare, "String1, String2, Compare=0"),
          method("StrConv", &S::convert, "String, Conversion, LCID"),
          method("StrReverse", &S::reverse, "Expression"),
          method("Space", &S::space, "Number"),
          method("String", &S::repeat, "Number, Character"),
          method("Asc", &S::oldCode, "String"),
          method("AscW", &S::code, "String"),
          method("Chr", &S::oldLetter, "CharCode"),
          method("ChrW", &S::letter, "CharCode"),
          method("Str", &S::str, "Number"),
          method("Val", &S::val, "String"),
          method("Hex", orNull<&S::hex>(), "Number"),
          method("Oct", orNull<&S::oct>(), "Number"),
          method("Format", &S::formatted,
                 "Expression, Format, FirstDayOfWeek=1, FirstWeekOfYear=1"),
          method("FormatNumber", &S::formatAmount<' '>, amount),
          method("FormatPercent", &S::formatAmount<'%'>, amount),
          method("FormatCurrency", &S::formatAmount<'$'>, amount),
          method("FormatDateTime", &S::formatDateTime, "Date, NamedFormat=0"),
      });
  return type;
}

}  // namespace

ComPtr<IDispatch> makeStrings() {
  return makeCom<Strings>();
}

}  // namespace macros::library
