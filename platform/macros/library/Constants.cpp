// The constants of the library, and its installation.
#include <algorithm>

#include "com/Dispatch.h"
#include "macros/library/Library.h"

namespace macros::library {
namespace {

using Constant = com::Enumeration::Constant;

// The groups take separate bits, so one of each can be added up: buttons run from 0 to 5, icons go
// in steps of 16, default buttons in steps of 256, and the rest are single higher bits. vbYesNo +
// vbQuestion + vbDefaultButton2 is 4 + 32 + 256 = 292. A new value must not reach into the bits of
// another group.
constexpr Constant messageBox[] = {
    {"vbOKOnly", 0},
    {"vbOKCancel", 1},
    {"vbAbortRetryIgnore", 2},
    {"vbYesNoCancel", 3},
    {"vbYesNo", 4},
    {"vbRetryCancel", 5},
    {"vbCritical", 16},
    {"vbQuestion", 32},
    {"vbExclamation", 48},
    {"vbInformation", 64},
    {"vbDefaultButton1", 0},
    {"vbDefaultButton2", 256},
    {"vbDefaultButton3", 512},
    {"vbDefaultButton4", 768},
    {"vbApplicationModal", 0},
    {"vbSystemModal", 4096},
    {"vbMsgBoxHelpButton", 16384},
    {"vbMsgBoxSetForeground", 65536},
    {"vbMsgBoxRight", 524288},
    {"vbMsgBoxRtlReading", 1048576},
};
constexpr Constant answers[] = {{"vbOK", 1},     {"vbCancel", 2}, {"vbAbort", 3}, {"vbRetry", 4},
                                {"vbIgnore", 5}, {"vbYes", 6},    {"vbNo", 7}};
// These are the type numbers that a VARIANT carries itself, so they can't be renumbered. vbArray
// is a flag added to the type of the elements: an array of strings is 8192 + 8 = 8200.
constexpr Constant types[] = {
    {"vbEmpty", 0},    {"vbNull", 1},        {"vbInteger", 2},
    {"vbLong", 3},     {"vbSingle", 4},      {"vbDouble", 5},
    {"vbCurrency", 6}, {"vbDate", 7},        {"vbString", 8},
    {"vbObject", 9},   {"vbError", 10},      {"vbBoolean", 11},
    {"vbVariant", 12}, {"vbDataObject", 13}, {"vbDecimal", 14},
    {"vbByte", 17},    {"vbLongLong", 20},   {"vbUserDefinedType", 36},
    {"vbArray", 8192},
};
constexpr Constant comparisons[] = {{"vbBinaryCompare", 0}, {"vbTextCompare", 1}};
// vbProperCase is 3, the bits of vbUpperCase and vbLowerCase together, so the case has to be
// compared as a two-bit value and not tested bit by bit. From vbWide on each value is a bit of its
// own.
constexpr Constant conversions[] = {{"vbUpperCase", 1}, {"vbLowerCase", 2}, {"vbProperCase", 3},
                                    {"vbWide", 4},      {"vbNarrow", 8},    {"vbKatakana", 16},
                                    {"vbHiragana", 32}, {"vbUnicode", 64},  {"vbFromUnicode", 128}};
// The same numbering as `firstDay` in `weekdayOf`, which takes 0 for Sunday; there
// vbUseSystemDayOfWeek and vbSunday give the same result.
constexpr Constant days[] = {
    {"vbUseSystemDayOfWeek", 0}, {"vbSunday", 1},   {"vbMonday", 2}, {"vbTuesday", 3},
    {"vbWednesday", 4},          {"vbThursday", 5}, {"vbFriday", 6}, {"vbSaturday", 7}};
// The numbers that `weekOfYear` takes as `firstWeek`. It has no case for 0, so vbUseSystem counts
// there like vbFirstJan1.
constexpr Constant weeks[] = {
    {"vbUseSystem", 0}, {"vbFirstJan1", 1}, {"vbFirstFourDays", 2}, {"vbFirstFullWeek", 3}};
constexpr Constant dateFormats[] = {{"vbGeneralDate", 0},
                                    {"vbLongDate", 1},
                                    {"vbShortDate", 2},
                                    {"vbLongTime", 3},
                                    {"vbShortTime", 4}};
// Red is in the lowest byte and blue in the third, the reverse of the order usual on the web.
// Yellow is red and green together: 0x0000FF | 0x00FF00 = 0x00FFFF.
constexpr Constant colours[] = {
    {"vbBlack", 0x000000}, {"vbRed", 0x0000FF},     {"vbGreen", 0x00FF00}, {"vbYellow", 0x00FFFF},
    {"vbBlue", 0xFF0000},  {"vbMagenta", 0xFF00FF}, {"vbCyan", 0xFFFF00},  {"vbWhite", 0xFFFFFF}};
// Single bits that can be combined: a hidden file that is read-only has 1 + 2 = 3. vbNormal is the
// absence of them all, so it can be compared with but not tested as a bit.
constexpr Constant attributes[] = {{"vbNormal", 0},   {"vbReadOnly", 1}, {"vbHidden", 2},
                                   {"vbSystem", 4},   {"vbVolume", 8},   {"vbDirectory", 16},
                                   {"vbArchive", 32}, {"vbAlias", 64}};
constexpr Constant calls[] = {{"VbMethod", 1}, {"VbGet", 2}, {"VbLet", 4}, {"VbSet", 8}};
constexpr Constant windows[] = {{"vbHide", 0},           {"vbNormalFocus", 1},
                                {"vbMinimizedFocus", 2}, {"vbMaximizedFocus", 3},
                                {"vbNormalNoFocus", 4},  {"vbMinimizedNoFocus", 6}};
// Only the keys whose names follow no pattern. Letters, digits, the number pad's digits and the
// function keys are added in runs by `install`.
constexpr Constant keys[] = {
    {"vbKeyLButton", 1},    {"vbKeyRButton", 2},  {"vbKeyCancel", 3},      {"vbKeyMButton", 4},
    {"vbKeyBack", 8},       {"vbKeyTab", 9},      {"vbKeyClear", 12},      {"vbKeyReturn", 13},
    {"vbKeyShift", 16},     {"vbKeyControl", 17}, {"vbKeyMenu", 18},       {"vbKeyPause", 19},
    {"vbKeyCapital", 20},   {"vbKeyEscape", 27},  {"vbKeySpace", 32},      {"vbKeyPageUp", 33},
    {"vbKeyPageDown", 34},  {"vbKeyEnd", 35},     {"vbKeyHome", 36},       {"vbKeyLeft", 37},
    {"vbKeyUp", 38},        {"vbKeyRight", 39},   {"vbKeyDown", 40},       {"vbKeySelect", 41},
    {"vbKeyPrint", 42},     {"vbKeyExecute", 43}, {"vbKeySnapshot", 44},   {"vbKeyInsert", 45},
    {"vbKeyDelete", 46},    {"vbKeyHelp", 47},    {"vbKeyNumlock", 144},   {"vbKeyScrollLock", 145},
    {"vbKeyMultiply", 106}, {"vbKeyAdd", 107},    {"vbKeySeparator", 108}, {"vbKeySubtract", 109},
    {"vbKeyDecimal", 110},  {"vbKeyDivide", 111},
};
constexpr Constant calendars[] = {{"vbCalGreg", 0}, {"vbCalHijri", 1}};
// Most numbers have two names here, so a name can be turned into its number, but a number doesn't
// lead back to a single name.
constexpr Constant inputMethods[] = {{"vbIMENoOp", 0},
                                     {"vbIMEModeNoControl", 0},
                                     {"vbIMEOn", 1},
                                     {"vbIMEModeOn", 1},
                                     {"vbIMEOff", 2},
                                     {"vbIMEModeOff", 2},
                                     {"vbIMEDisable", 3},
                                     {"vbIMEModeDisable", 3},
                                     {"vbIMEHiragana", 4},
                                     {"vbIMEModeHiragana", 4},
                                     {"vbIMEKatakanaDbl", 5},
                                     {"vbIMEModeKatakana", 5},
                                     {"vbIMEKatakanaSng", 6},
                                     {"vbIMEModeKatakanaHalf", 6},
                                     {"vbIMEAlphaDbl", 7},
                                     {"vbIMEModeAlphaFull", 7},
                                     {"vbIMEAlphaSng", 8},
                                     {"vbIMEModeAlpha", 8},
                                     {"vbIMEModeHangulFull", 9},
                                     {"vbIMEModeHangul", 10}};
// The top bit marks an index into the system's colours, as opposed to a colour made of red, green
// and blue. The bit is set in unsigned arithmetic and then converted, as macros see a signed Long:
// 15 becomes 0x8000000F, which is -2147483633.
constexpr std::int32_t systemColour(int number) {
  return std::int32_t(0x80000000u | unsigned(number));
}
constexpr Constant systemColours[] = {{"vbScrollBars", systemColour(0)},
                                      {"vbDesktop", systemColour(1)},
                                      {"vbActiveTitleBar", systemColour(2)},
                                      {"vbInactiveTitleBar", systemColour(3)},
                                      {"vbMenuBar", systemColour(4)},
                                      {"vbWindowBackground", systemColour(5)},
                                      {"vbWindowFrame", systemColour(6)},
                                      {"vbMenuText", systemColour(7)},
                                      {"vbWindowText", systemColour(8)},
                                      {"vbTitleBarText", systemColour(9)},
                                      {"vbActiveBorder", systemColour(10)},
                                      {"vbInactiveBorder", systemColour(11)},
                                      {"vbApplicationWorkspace", systemColour(12)},
                                      {"vbHighlight", systemColour(13)},
                                      {"vbHighlightText", systemColour(14)},
                                      {"vbButtonFace", systemColour(15)},
                                      {"vb3DFace", systemColour(15)},
                                      {"vbButtonShadow", systemColour(16)},
                                      {"vb3DShadow", systemColour(16)},
                                      {"vbGrayText", systemColour(17)},
                                      {"vbButtonText", systemColour(18)},
                                      {"vbInactiveCaptionText", systemColour(19)},
                                      {"vb3DHighlight", systemColour(20)},
                                      {"vb3DDKShadow", systemColour(21)},
                                      {"vb3DLight", systemColour(22)},
                                      {"vbInfoText", systemColour(23)},
                                      {"vbInfoBackground", systemColour(24)}};
// This is 0x80040000 as a signed number. Macros add their own error numbers to it: vbObjectError +
// 513 is -2147220991.
constexpr Constant others[] = {{"vbObjectError", -2147221504}};
// vbTrue is -1, all bits set, so that inverting its bits gives vbFalse. vbUseDefault needs a third
// value that is neither.
constexpr Constant choices[] = {{"vbUseDefault", -2}, {"vbTrue", -1}, {"vbFalse", 0}};

// `install` goes through this list, so a table above reaches macros only once it has an entry
// here. The texts, such as vbCrLf, aren't in it; `install` adds them one by one.
constexpr com::Enumeration enumerations[] = {
    {"VbMsgBoxStyle", messageBox}, {"VbMsgBoxResult", answers},
    {"VbVarType", types},          {"VbCompareMethod", comparisons},
    {"VbStrConv", conversions},    {"VbDayOfWeek", days},
    {"VbFirstWeekOfYear", weeks},  {"VbDateTimeFormat", dateFormats},
    {"ColorConstants", colours},   {"VbFileAttribute", attributes},
    {"VbCallType", calls},         {"VbAppWinStyle", windows},
    {"KeyCodeConstants", keys},    {"Constants", others},
    {"VbTriState", choices},       {"VbCalendar", calendars},
    {"VbIMEStatus", inputMethods}, {"SystemColorConstants", systemColours},
};

}  // namespace

// Compares exactly, so a name in other letter case isn't found. The list is kept by hand, apart
// from the objects that `install` makes: a new class has to be entered here too, under the name
// its type has, as "DateTime" for the dates.
bool hasClass(std::string_view name) {
  constexpr std::string_view classes[] = {"Strings",     "ByteStrings", "Math",       "DateTime",
                                          "Information", "Interaction", "FileSystem", "Settings",
                                          "ErrObject",   "Collection",  "Statements", "Debug",
                                          "Financial",   "System"};
  return std::ranges::find(classes, name) != std::end(classes);
}

// Fills the surroundings with what macros find without declaring it: first the constants, then the
// objects that have names, then the functions that are added without one, and last the collection.
void install(Surroundings& surroundings, Context& context) {
  for (const com::Enumeration& enumeration : enumerations) surroundings.addConstants(enumeration);
  constexpr std::pair<std::string_view, std::u16string_view> texts[] = {
      {"vbCrLf", u"\r\n"},   {"vbNewLine", u"\r\n"},   {"vbCr", u"\r"},
      {"vbLf", u"\n"},       {"vbTab", u"\t"},         {"vbBack", u"\b"},
      {"vbFormFeed", u"\f"}, {"vbVerticalTab", u"\v"}, {"vbNullString", u""},
  };
  for (const auto& [name, text] : texts) surroundings.addConstant(name, BSTR(text));
  // Made with an explicit length. In the table above, a view of u"\0" would end at the first null
  // and so be empty.
  surroundings.addConstant("vbNullChar", BSTR(std::u16string(1, u'\0')));
  // Keys that are many alike have numbers in a row.
  const auto addKeys = [&](const std::string& name, char first, char last, std::int32_t number) {
    // Letter and number advance together, so the range must be consecutive in the character set as
    // well as in the key numbers.
    for (char c = first; c <= last; ++c) surroundings.addConstant(name + c, number++);
  };
  // For letters and digits the key's number is the character's own code: vbKeyA is 65 and vbKeyZ
  // 90, vbKey0 is 48 and vbKey9 57.
  addKeys("vbKey", 'A', 'Z', 'A');
  addKeys("vbKey", '0', '9', '0');
  // The number pad has its own run, from vbKeyNumpad0 = 96 to vbKeyNumpad9 = 105, right before
  // vbKeyMultiply = 106 in the table.
  addKeys("vbKeyNumpad", '0', '9', 96);
  // Gives vbKeyF1 = 112 up to vbKeyF16 = 127.
  for (int i = 1; i <= 16; ++i) surroundings.addConstant("vbKeyF" + std::to_string(i), 111 + i);
  surroundings.addObject("Debug", makeDebug());
  // A macro can't write an identifier with parentheses, so these two names can't clash with one of
  // its own.
  surroundings.addObject("(statements)", makeStatements(context));
  surroundings.addObject("(system)", makeSystem(context));
  // The braced list is evaluated from left to right and completely before the loop starts, so if
  // one of the makers throws, none of these objects has been added.
  for (const auto& functions : {makeStrings(), makeByteStrings(), makeNumbers(context), makeDates(),
                                makeInformation(context), makeInteraction(context),
                                makeFileSystem(context), makeSettings(context), makeFinancial()}) {
    surroundings.addGlobal(functions);
  }
  addCollection(surroundings);
}

}  // namespace macros::library
