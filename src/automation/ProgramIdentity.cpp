// What macros learn of the program they run in: its version, folders, language and units.
#include <iconv.h>

#include <cerrno>
#include <charconv>

#include "base/Country.h"
#include "base/Folders.h"
#include "base/Text.h"
#include "module/app/WVGApp.h"
#include "module/automation/coVGPeer.h"
#include "names/texts/macros.h"

namespace fs = std::filesystem;

namespace {

constexpr int interfaceMajor = 12, interfaceMinor = 5;

/// The language of its texts, and its number among those that macros know.
constexpr std::string_view language = "en";
constexpr int languageNumber = 0x409, withoutCountry = 0x3FF;

/// The number at one place of a text such as "12.5".
int versionPart(std::size_t place) {
  const std::vector<std::string> parts = split(g_pVGApp->GetAppVersion(), '.');
  int number = 0;
  if (place < parts.size())
    std::from_chars(parts[place].data(), parts[place].data() + parts[place].size(), number);
  return number;
}

std::string nameOf(const fs::path& folder) {
  return (folder / "").string();
}

/// What can't be told in the other encoding becomes a question mark.
std::string recoded(std::string text, const std::string& from, const std::string& to) {
  const iconv_t conversion = iconv_open(to.c_str(), from.c_str());
  if (conversion == iconv_t(-1)) com::fail(E_INVALIDARG, texts::automationNoCodePage);
  std::string made;
  char* next = text.data();
  std::size_t left = text.size();
  while (left > 0) {
    char piece[1024];
    char* end = piece;
    std::size_t room = sizeof piece;
    const bool isStuck =
        iconv(conversion, &next, &left, &end, &room) == std::size_t(-1) && errno != E2BIG;
    made.append(piece, end);
    if (!isStuck) continue;
    made += '?';
    do {
      ++next, --left;
    } while (left > 0 && from == "UTF-8" && (*next & 0xC0) == 0x80);
  }
  iconv_close(conversion);
  return made;
}

/// In which older programs took texts for bytes.
constexpr auto usualBytes = "CP1252";

std::string named(int codePage) {
  return "CP" + std::to_string(codePage);
}

}  // namespace

std::string coVGPeer::name() const {
  return g_pVGApp->GetAppName();
}
std::string coVGPeer::version() const {
  return g_pVGApp->GetAppVersion();
}
template <std::size_t place>
int coVGPeer::versionNumber() const {
  return versionPart(place);
}
int coVGPeer::compareInterfaceVersion(int major, int minor) const {
  const auto order = std::pair(interfaceMajor, interfaceMinor) <=> std::pair(major, minor);
  return order < 0 ? -1 : order > 0;
}

std::string coVGPeer::path() const {
  return nameOf(folders::program());
}
std::string coVGPeer::configPath() const {
  return nameOf(folders::settings());
}
std::string coVGPeer::setupPath() const {
  return nameOf(folders::settings().parent_path());
}
std::string coVGPeer::customDataPath() const {
  return nameOf(folders::userData());
}
std::string coVGPeer::workspacePath() const {
  return nameOf(folders::userData() / "workspaces");
}
std::string coVGPeer::helpFilePath() const {
  return (folders::program() / "manual" / "index.md").string();
}

int coVGPeer::uiLanguage() const {
  return languageNumber;
}
std::string coVGPeer::uiLanguageName() const {
  return languageName(language);
}
bool coVGPeer::isUiLanguageAvailable(int number) const {
  return (number & withoutCountry) == (languageNumber & withoutCountry);
}

std::string coVGPeer::convertToUnicode(const std::string& text, int codePage) const {
  return recoded(recoded(text, "UTF-8", usualBytes), named(codePage), "UTF-8");
}
std::string coVGPeer::convertFromUnicode(const std::string& text, int codePage) const {
  return recoded(recoded(text, "UTF-8", named(codePage)), usualBytes, "UTF-8");
}
double coVGPeer::convertUnits(double value, kvtUnit from, kvtUnit to) const {
  return GetUnitFactor(int(from)) / GetUnitFactor(int(to)) * value;
}

std::vector<com::Row> coVGPeer::identityRows() {
  using A = coVGPeer;
  using com::method;
  using com::property;
  return {
      property("Name", &A::name, "", com::isDefault),
      property("Version", &A::version),
      property("VersionMajor", &A::versionNumber<0>),
      property("VersionMinor", &A::versionNumber<1>),
      property("VersionBuild", &A::versionNumber<2>),
      property("InterfaceVersionMajor", &A::fixed<interfaceMajor>),
      property("InterfaceVersionMinor", &A::fixed<interfaceMinor>),
      method("CompareInterfaceVersion", &A::compareInterfaceVersion, "Major, Minor"),
      // A program for technical drawings.
      property("IsAppClass2", &A::fixed<1>),
      property("IsAppIdentity5", &A::fixed<0>),
      property("Path", &A::path),
      property("ConfigPath", &A::configPath),
      property("SetupPath", &A::setupPath),
      property("CustomDataPath", &A::customDataPath),
      property("WorkspacePath", &A::workspacePath),
      property("HelpFilePath", &A::helpFilePath),
      property("UILanguage", &A::uiLanguage),
      property("UILanguageName", &A::uiLanguageName),
      method("IsUILanguageAvailable", &A::isUiLanguageAvailable, "LanguageID"),
      method("ConvertToUnicode", &A::convertToUnicode, "Text, CodePage"),
      method("ConvertFromUnicode", &A::convertFromUnicode, "Text, CodePage"),
      property("Unit", &A::unit, &A::setUnit),
      method("ConvertUnits", &A::convertUnits, "Value, FromUnit, ToUnit"),
  };
}
