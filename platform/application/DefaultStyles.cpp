#include "application/DefaultStyles.h"

#include "application/Status.h"
#include "base/Country.h"
#include "base/Files.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "styles/ColourStyles.h"
#include "styles/TechnicalLines.h"
#include "styles/WStyleList.h"

namespace {

constexpr std::uint64_t largest = 256 << 20;

std::filesystem::path fileOfStyles() {
  return folders::userData() / "default.styles";
}

std::filesystem::path fileOfColours() {
  return folders::userData() / "default.colours";
}

/// Null for a file that is not there, or damaged.
template <class Value>
std::shared_ptr<const Value> readFrom(const std::filesystem::path& file,
                                      Outcome<Value> (*read)(std::string_view)) {
  std::error_code none;
  if (!std::filesystem::exists(file, none)) return nullptr;
  const Outcome<std::string> bytes = readFile(file, largest);
  Outcome<Value> value = bytes ? read(*bytes) : Outcome<Value>(bytes.result());
  if (value) return std::make_shared<const Value>(std::move(*value));
  logWarning(value.reason());
  StatusSetMessageText(value.reason());
  return nullptr;
}

std::shared_ptr<const WStyleList> stylesOfProgram(const WStyleList& usual) {
  auto styles = std::make_shared<WStyleList>(usual);
  addTechnicalLines(*styles);
  styles->changeDefaults(changesArtisticText | changesParagraphText, inLanguageOfUser());
  return styles;
}

}  // namespace

TXT_Attributes inLanguageOfUser() {
  TXT_Attributes look;
  look.character.language = languageOfUser();
  look.set = {text::Field::language};
  return look;
}

DefaultStyles defaultStyles(const WStyleList& usual) {
  DefaultStyles own{readFrom(fileOfStyles(), &styleListFrom),
                    readFrom(fileOfColours(), &styles::colourStylesFrom)};
  if (!own.styles) own.styles = stylesOfProgram(usual);
  if (!own.colours) own.colours = std::make_shared<const styles::ColourStyles>();
  return own;
}

Result saveDefaultStyles(const WStyleList& styles, const styles::ColourStyles& colours) {
  const Result saved = replaceFile(fileOfStyles(), toBytes(styles));
  return saved ? replaceFile(fileOfColours(), toBytes(colours)) : saved;
}

void resetDefaultStyles() {
  std::error_code none;
  for (const std::filesystem::path& file : {fileOfStyles(), fileOfColours()})
    std::filesystem::rename(file, file.string() + ".old", none);
}
