#include "application/DefaultStyles.h"

#include "base/Files.h"
#include "base/Folders.h"
#include "base/Log.h"
#include "styles/WStyleList.h"

namespace {

constexpr std::uint64_t largest = 256 << 20;

std::filesystem::path file() {
  return folders::userData() / "default.styles";
}

}  // namespace

std::shared_ptr<const WStyleList> defaultStyles() {
  std::error_code none;
  if (!std::filesystem::exists(file(), none)) return nullptr;
  const Outcome<std::string> bytes = readFile(file(), largest);
  Outcome<WStyleList> styles = bytes ? styleListFrom(*bytes) : Outcome<WStyleList>(bytes.result());
  if (styles) return std::make_shared<const WStyleList>(std::move(*styles));
  logWarning(styles.reason());
  return nullptr;
}

Result saveDefaultStyles(const WStyleList& styles) {
  return replaceFile(file(), toBytes(styles));
}

void resetDefaultStyles() {
  std::error_code none;
  std::filesystem::rename(file(), file().string() + ".old", none);
}
