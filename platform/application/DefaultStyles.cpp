#include "application/DefaultStyles.h"

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "base/Strings.h"
#include "names/texts/styles.h"
#include "styles/ColourStyles.h"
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
  return nullptr;
}

// Wide lines for what can be seen, narrow ones for all that is said about it. Dashes are as long as
// ISO 128 wants them for their width.
std::shared_ptr<const WStyleList> withLines(const WStyleList& usual) {
  struct Line {
    TextId name;
    double width;
    fills::DashPattern dashes;
  };
  const Line lines[] = {{texts::styleVisibleOutline, 0.7, {}},
                        {texts::styleVisibleEdge, 0.35, {}},
                        {texts::styleHiddenEdge, 0.35, {12, 3}},
                        {texts::styleCentreLine, 0.18, {24, 3, 1, 3}},
                        {texts::styleDimensionLine, 0.18, {}}};
  auto styles = std::make_shared<WStyleList>(usual);
  for (const Line& line : lines) {
    fills::Outline outline(toUnit(line.width * unitsPerMillimetre));
    outline.dashes = line.dashes;
    if (!line.dashes.isEmpty()) outline.kind = fills::OutlineKind::dashed;
    TXT_Attributes look;
    look.character.fill = std::make_shared<const fills::Fill>();
    look.character.outline = std::make_shared<const fills::Outline>(std::move(outline));
    look.set = {text::Field::fill, text::Field::outline};
    (void)styles->add(styles::Kind::graphic, loadString(line.name), look);
  }
  return styles;
}

}  // namespace

DefaultStyles defaultStyles(const WStyleList& usual) {
  DefaultStyles own{readFrom(fileOfStyles(), &styleListFrom),
                    readFrom(fileOfColours(), &styles::colourStylesFrom)};
  if (!own.styles) own.styles = withLines(usual);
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
