#include "module/macros/ScriptTools.h"

#include <sys/utsname.h>
#include <unistd.h>

#include <charconv>
#include <numbers>

#include "base/Settings.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "com/Automation.h"
#include "com/WrittenValues.h"
#include "macros/library/Library.h"
#include "macros/library/Processes.h"
#include "module/app/WVGApp.h"
#include "module/macros/Scripts.h"
#include "names/texts/macros.h"
#include "windows/CWaitCursor.h"
#include "windows/dialogs/CFileDialog.h"
#include "windows/dialogs/ChoiceDialogs.h"

namespace fs = std::filesystem;

namespace {

enum Attribute { readOnly = 1, hidden = 2, folder = 16, archive = 32, normal = 128 };
constexpr int allAttributes = 2487;

/// A drawing counts in tenths of a micrometre.
constexpr double perInch = 254'000;
constexpr double perPoint = perInch / 72, perPica = perInch / 6, perCentimetre = 100'000;
constexpr double perCicero = perInch * 8 / 45, perDidot = perInch * 2 / 135;

void check(const char* what, double value, double lowest, double highest) {
  if (value >= lowest && value <= highest) return;
  com::fail(E_INVALIDARG, texts::scriptRange,
            {loadString(std::string_view(what)), com::written(lowest), com::written(highest)});
}

int attributesOf(const fs::path& path) {
  std::error_code none;
  const fs::file_status status = fs::status(path, none);
  if (!fs::exists(status)) return 0;
  int attributes = fs::is_directory(status) ? folder : 0;
  if (::access(path.c_str(), W_OK) != 0) attributes |= readOnly;
  if (path.filename().string().starts_with('.')) attributes |= hidden;
  return attributes == 0 ? normal : attributes;
}

std::vector<fs::path> matchesOf(const std::string& pattern) {
  const fs::path path = pattern;
  const fs::path parent = path.parent_path();
  std::vector<fs::path> found;
  std::error_code none;
  for (const auto& entry : fs::directory_iterator(parent.empty() ? "." : parent, none)) {
    if (macros::library::isNameLike(entry.path().filename().string(), path.filename().string()))
      found.push_back(entry.path());
  }
  std::ranges::sort(found);
  return found;
}

/// "h:mm tt": h for 12 hours, H for 24, m, s and t; twice for two digits. What stands in single
/// quotation marks stays.
std::string writtenTime(const com::DateParts& time, std::string_view pattern) {
  if (pattern.empty()) pattern = "HH:mm:ss";
  std::string text;
  for (std::size_t i = 0, end = 0; i < pattern.size(); i = end) {
    const char sign = pattern[i];
    end = std::min(pattern.find_first_not_of(sign, i), pattern.size());
    const bool isTwice = end - i > 1;
    const auto add = [&](int number) {
      text += (isTwice && number < 10 ? "0" : "") + std::to_string(number);
    };
    if (sign == '\'') {
      end = std::min(pattern.find(sign, i + 1), pattern.size());
      text += pattern.substr(i + 1, end - i - 1);
      end = std::min(end + 1, pattern.size());
    } else if (sign == 'h') {
      add((time.hour + 11) % 12 + 1);
    } else if (sign == 'H') {
      add(time.hour);
    } else if (sign == 'm') {
      add(time.minute);
    } else if (sign == 's') {
      add(time.second);
    } else if (sign == 't') {
      text.append(time.hour < 12 ? "AM" : "PM", isTwice ? 2 : 1);
    } else {
      text += pattern.substr(i, end - i);
    }
  }
  return text;
}

class coNubixScriptTools : public com::Object {
 public:
  coNubixScriptTools() : Object(type()) {}
  static const com::Class& type();

  // ---- Numbers and units

  double angleConvert(int from, int to, double value) {
    constexpr double degrees[] = {1, 180 / std::numbers::pi, 0.9, 0.1, 1e-6};
    check("script.angle-unit", from, 1, 5);
    check("script.angle-unit", to, 1, 5);
    return from == to ? value : value * degrees[from - 1] / degrees[to - 1];
  }
  double unitConvert(int from, int to, double value) {
    constexpr double units[] = {perInch, perCentimetre, perPoint, perCicero, perDidot, perPica, 1};
    check("script.unit", from, 1, 7);
    check("script.unit", to, 1, 7);
    return from == to ? value : value * units[from - 1] / units[to - 1];
  }
  template <const double& unit>
  double from(double value) {
    return value * unit;
  }
  template <const double& unit>
  double to(double value) {
    return value / unit;
  }
  double arcSine(double value) {
    check("script.sine", value, -1, 1);
    return std::asin(value);
  }
  double log10(double value) {
    if (!(value > 0)) com::fail(E_INVALIDARG, texts::scriptLogarithm);
    return std::log10(value);
  }
  std::int32_t fromHex(const std::string& text) {
    std::string_view digits = trimmed(text);
    const bool isNegative = digits.starts_with('-');
    if (isNegative || digits.starts_with('+')) digits.remove_prefix(1);
    if (startsWithIgnoringCase(digits, "0x")) digits.remove_prefix(2);
    std::uint32_t number = 0;
    const char* const end = digits.data() + digits.size();
    const auto [rest, error] = std::from_chars(digits.data(), end, number, 16);
    if (error != std::errc() || rest != end)
      com::fail(E_INVALIDARG, texts::scriptHex, {std::string_view(rest, std::size_t(end - rest))});
    return std::int32_t(isNegative ? 0 - number : number);
  }

  // ---- Dates

  com::Date buildDate(int year, int month, int day) {
    const std::chrono::year_month_day date{std::chrono::year(year),
                                           std::chrono::month(unsigned(month)),
                                           std::chrono::day(unsigned(day))};
    // Months and days keep no more than a byte of their numbers.
    const bool isDate = year >= 100 && year <= 9999 && month >= 1 && month <= 12 && day >= 1 &&
                        day <= 31 && date.ok();
    if (!isDate) com::fail(E_INVALIDARG, texts::scriptDate);
    return com::dateOf(std::chrono::sys_days(date));
  }
  com::Date buildTime(int hour, int minute, int second) {
    const bool isTime =
        hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60;
    if (!isTime) com::fail(E_INVALIDARG, texts::scriptTime);
    return com::dateOf(com::firstDay, (hour * 60 + minute) * 60 + second);
  }
  void getDateInfo(com::Date date, int& year, int& month, int& day, int& weekday) {
    year = month = day = weekday = -1;
    if (!com::isWithinCalendar(date.days)) return;
    const std::chrono::year_month_day parts = com::partsOf(date).day;
    year = int(parts.year());
    month = int(unsigned(parts.month()));
    day = int(unsigned(parts.day()));
    weekday = int(std::chrono::weekday(std::chrono::sys_days(parts)).c_encoding()) + 1;
  }
  void getTimeInfo(com::Date date, int& hour, int& minute, int& second) {
    hour = minute = second = -1;
    if (!com::isWithinCalendar(date.days)) return;
    const com::DateParts parts = com::partsOf(date);
    hour = parts.hour, minute = parts.minute, second = parts.second;
  }
  std::string formatTime(com::Date date, const std::string& pattern) {
    return com::isWithinCalendar(date.days) ? writtenTime(com::partsOf(date), pattern)
                                            : std::string();
  }

  // ---- Files and folders

  std::int32_t getFileAttributes(const std::string& path) { return attributesOf(path); }
  std::string findFirstFile(const std::string& pattern, std::int32_t filter) {
    check("script.filter", filter, 1, allAttributes);
    found_ = matchesOf(pattern);
    std::erase_if(found_, [&](const fs::path& path) {
      const int attributes = attributesOf(path);
      if ((attributes & folder) != (filter & folder)) return true;
      const int others = attributes & ~(folder | normal);
      // Scripts ask for ordinary files by either mark.
      return !(others & filter) && !(others == 0 && (filter & (normal | archive | folder)));
    });
    next_ = 0;
    return next();
  }
  std::string findNextFile() {
    if (found_.empty()) com::fail(E_FAIL, texts::scriptNoSearch);
    return next();
  }
  bool deleteFiles(const std::string& pattern) {
    std::error_code failed;
    const std::vector<fs::path> files = matchesOf(pattern);
    for (const fs::path& path : files) {
      if (fs::is_directory(path, failed)) continue;
      if (!fs::remove(path, failed)) return false;
    }
    return !files.empty();
  }
  /// In one step: the old file stays until the new one has its place.
  bool moveFile(const std::string& from, const std::string& to, std::int32_t overwrite) {
    std::error_code failed;
    if (overwrite != 1 && fs::exists(to, failed)) return false;
    fs::rename(from, to, failed);
    if (failed == std::errc::cross_device_link) {
      const fs::path beside = fs::path(to).concat(".part");
      if (!fs::copy_file(from, beside, fs::copy_options::overwrite_existing, failed)) return false;
      fs::rename(beside, to, failed);
      if (!failed) fs::remove(from, failed);
    }
    return !failed;
  }
  bool createFolder(const std::string& path) {
    std::error_code failed;
    return fs::create_directory(path, failed);
  }
  bool removeFolder(const std::string& path) {
    std::error_code failed;
    return fs::is_directory(path, failed) && fs::remove(path, failed);
  }
  std::string getCurrentFolder() { return fs::current_path().string(); }
  std::string getTempFolder() { return (fs::temp_directory_path() / "").string(); }
  std::string getScriptFolder() { return ResolveScriptPath().string(); }

  // ---- Dialogs

  std::string getFileName(const std::string& filter, const std::string& title, std::int32_t kind,
                          const std::string& name, const std::string& ending,
                          const std::string& start, const std::string& button) {
    CFileDialog dialog(kind == 0 ? CFileDialog::For::opening : CFileDialog::For::saving);
    dialog.title = title;
    dialog.button = button;
    dialog.folder = start;
    dialog.fileName = name;
    dialog.ending = ending;
    const std::vector<std::string> parts = split(filter, '|');
    for (std::size_t i = 0; i + 1 < parts.size(); i += 2)
      dialog.types.push_back({parts[i], parts[i + 1]});
    if (dialog.types.empty()) dialog.types = {{"*", ending.empty() ? "*" : "*." + ending}};
    return dialog.DoModal() == IDOK ? dialog.GetPathName() : std::string();
  }
  std::string getFolder(const std::string& start, const std::string& title, std::int32_t) {
    CFileDialog dialog(CFileDialog::For::choosingFolder);
    dialog.title = title;
    dialog.folder = start;
    return dialog.DoModal() == IDOK ? dialog.GetPathName() : std::string();
  }
  bool getColor(int& red, int& green, int& blue) {
    for (const int part : {red, green, blue}) check("script.colour", part, 0, 255);
    const auto chosen = chooseColour({red, green, blue});
    if (chosen) red = (*chosen)[0], green = (*chosen)[1], blue = (*chosen)[2];
    return chosen.has_value();
  }
  bool getFont(std::string& face, int& size, int& weight, bool& italic, bool& underline,
               bool& strikeOut, int& red, int& green, int& blue) {
    for (const int part : {red, green, blue}) check("script.colour", part, 0, 255);
    const auto chosen = chooseFont({face, size, weight, italic, underline, strikeOut});
    if (!chosen) return false;
    face = chosen->face, size = chosen->points, weight = chosen->weight;
    italic = chosen->italic, underline = chosen->underline, strikeOut = chosen->strikeOut;
    return true;
  }
  void beginWaitCursor() { wait_ = std::make_unique<CWaitCursor>(); }
  void endWaitCursor() { wait_.reset(); }

  // ---- The system

  std::int32_t getVariantType(const VARIANT& value) {
    switch (value.type() & ~(VT_ARRAY | VT_BYREF)) {
      case VT_EMPTY:
        return 0;
      case VT_BOOL:
        return 2;
      case VT_I2:
        return 3;
      case VT_I4:
        return 4;
      case VT_R4:
        return 5;
      case VT_R8:
        return 6;
      case VT_DATE:
        return 7;
      case VT_CY:
        return 8;
      case VT_BSTR:
        return 9;
      default:
        com::fail(E_INVALIDARG, texts::scriptValueType);
    }
  }
  std::int32_t getSystemValue(std::int32_t which) {
    constexpr int interpreter = 9000, unixLike = 4;
    if (which == 0 || which == 10) return interpreter;
    if (which == 30) return unixLike;
    if (which < 30 || which > 33)
      com::fail(E_INVALIDARG, texts::scriptSystemValue, {std::to_string(which)});
    utsname system{};
    if (::uname(&system) != 0) com::fail(E_FAIL);
    int parts[3] = {};
    const char* text = system.release;
    const char* const end = text + std::string_view(text).size();
    for (int& part : parts) {
      text = std::from_chars(text, end, part).ptr;
      if (text != end) ++text;
    }
    return parts[which - 31];
  }
  /// Of the program's settings: other programs keep theirs to themselves.
  VARIANT queryRegistry(std::int32_t root, const std::string& key, const std::string& name) {
    check("script.root", root, 0, 6);
    const Settings settings(g_pVGApp->settingsFile());
    if (const auto number = settings.number(key, name);
        number && std::in_range<std::int32_t>(*number))
      return std::int32_t(*number);
    const auto text = settings.text(key, name);
    if (!text) com::fail(E_INVALIDARG, texts::scriptNoSetting);
    return *text;
  }
  std::int32_t getProcessExitCode(std::int32_t process) {
    return macros::library::exitCodeOf(process);
  }
  /// Numbers of windows and modules mean nothing outside of the program: whether there is one.
  std::int32_t getAppInstance() { return 1; }
  std::int32_t getMainWindow() { return AfxGetMainWnd() ? 1 : 0; }
  void unsupported() { com::fail(E_FAIL, texts::scriptUnsupported); }

 private:
  std::string next() {
    return next_ < found_.size() ? found_[next_++].filename().string() : std::string();
  }

  std::vector<fs::path> found_;
  std::size_t next_ = 0;
  std::unique_ptr<CWaitCursor> wait_;
};

constexpr double inch = perInch, centimetre = perCentimetre, point = perPoint, cicero = perCicero,
                 didot = perDidot, pica = perPica;

const com::Class& coNubixScriptTools::type() {
  using T = coNubixScriptTools;
  using com::method;
  static const com::Class type(
      "NubixScriptTools",
      {
          method("AngleConvert", &T::angleConvert, "FromUnit, ToUnit, Value"),
          method("ArcSine", &T::arcSine, "Value"),
          method("BeginWaitCursor", &T::beginWaitCursor),
          method("EndWaitCursor", &T::endWaitCursor),
          method("BuildDate", &T::buildDate, "Year, Month, Day"),
          method("BuildTime", &T::buildTime, "Hour, Minute, Second"),
          method("FromHex", &T::fromHex, "Text"),
          method("GetFileAttributes", &T::getFileAttributes, "Path"),
          method("FindFirstFile", &T::findFirstFile, "Pattern, Attributes"),
          method("FindNextFile", &T::findNextFile),
          method("FormatTime", &T::formatTime, "Time, Format"),
          method("FromCentimeters", &T::from<centimetre>, "Value"),
          method("FromCiceros", &T::from<cicero>, "Value"),
          method("FromDidots", &T::from<didot>, "Value"),
          method("FromInches", &T::from<inch>, "Value"),
          method("FromPicas", &T::from<pica>, "Value"),
          method("FromPoints", &T::from<point>, "Value"),
          method("GetAppInstance", &T::getAppInstance),
          method("GetColor", &T::getColor, "Red, Green, Blue"),
          method("UnsupportedMethod", &T::unsupported),
          method("GetCurrentFolder", &T::getCurrentFolder),
          method("GetDateInfo", &T::getDateInfo, "Date, Year, Month, Day, Weekday"),
          method("GetFileName", &T::getFileName,
                 "Filter=\"\", Title=\"\", Kind=0, File=\"\", Extension=\"\", Folder=\"\", "
                 "Button=\"\""),
          method("GetFolder", &T::getFolder, "Folder=\"\", Title=\"\", Owner=0"),
          method("GetFont", &T::getFont,
                 "Face, Size, Weight, Italic, Underline, StrikeOut, Red, Green, Blue"),
          method("GetProcessExitCode", &T::getProcessExitCode, "Process"),
          method("GetScriptFolder", &T::getScriptFolder),
          method("GetTempFolder", &T::getTempFolder),
          method("GetTimeInfo", &T::getTimeInfo, "Time, Hour, Minute, Second"),
          method("GetVariantType", &T::getVariantType, "Value"),
          method("GetSystemValue", &T::getSystemValue, "Number"),
          method("GetMainWindow", &T::getMainWindow),
          method("DeleteFiles", &T::deleteFiles, "Pattern"),
          method("UnitConvert", &T::unitConvert, "FromUnit, ToUnit, Value"),
          method("Log10", &T::log10, "Value"),
          method("CreateFolder", &T::createFolder, "Path"),
          method("QueryRegistry", &T::queryRegistry, "Root, Key, Name"),
          method("MoveFile", &T::moveFile, "Source, Destination, Overwrite=0"),
          method("RemoveFolder", &T::removeFolder, "Path"),
          method("ToCentimeters", &T::to<centimetre>, "Value"),
          method("ToCiceros", &T::to<cicero>, "Value"),
          method("ToDidots", &T::to<didot>, "Value"),
          method("ToInches", &T::to<inch>, "Value"),
          method("ToPicas", &T::to<pica>, "Value"),
          method("ToPoints", &T::to<point>, "Value"),
      });
  return type;
}

}  // namespace

ComPtr<IDispatch> CreateScriptToolsObject() {
  return makeCom<coNubixScriptTools>();
}
