// A character of a font, made from the selected object. It goes into a copy of the font in the
// user's own folder, never into the font itself.

#include <algorithm>
#include <charconv>

#include "application/Status.h"
#include "base/Files.h"
#include "base/Folders.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/operations/shapes/PagePaths.h"
#include "fonts/AddedCharacter.h"
#include "fonts/Library.h"
#include "geometry/Bounds.h"
#include "module/characters/Characters.h"
#include "module/characters/SymbolInfo.h"
#include "module/text/FontChange.h"
#include "names/commands.h"
#include "names/dialogs/FontCharacter.h"
#include "names/texts/characters.h"
#include "tools/base/Creation.h"
#include "windows/CWaitCursor.h"
#include "windows/controls/CListBox.h"
#include "windows/dialogs/CDialog.h"

namespace {

/// Beside the shape, on each side.
constexpr int bearing = fonts::em / 16;
constexpr double widest = 3 * fonts::em;

// Lets the user pick one of the given families. The answer is put in family just before the dialog
// closes with OK, so it counts only after DoModal has returned IDOK.
class FontDialog : public CDialog {
 public:
  explicit FontDialog(std::vector<std::string> families)
      : CDialog(dialogs::fontCharacter), families_(std::move(families)) {}

  std::string family;

 protected:
  using enum dialogs::FontCharacter::Control;

  const MessageMap& GetMessageMap() const override {
    static const auto map = MessageMapOf<FontDialog>(CDialog::GetMessageMap())
                                .control(LBN_DBLCLK, fonts, &FontDialog::OnOK);
    return map;
  }
  bool OnInitDialog() override {
    CListBox& list = *GetDlgItem<CListBox>(fonts);
    for (const std::string& each : families_) list.AddString(each);
    // Starts at the family that the symbol panel shows, or at the first one when that is not
    // offered. The rows must stay in the order of families_, as OnOK uses the row as an index.
    const auto shown = std::ranges::find(families_, symbolInfo().family);
    list.SetCurSel(shown == families_.end() ? 0 : int(shown - families_.begin()));
    return CDialog::OnInitDialog();
  }
  void OnOK() override {
    const int chosen = GetDlgItem<CListBox>(fonts)->GetCurSel();
    // Without a chosen row the dialog stays open, since the OnOK of the base is not reached.
    if (chosen < 0) return;
    family = families_[std::size_t(chosen)];
    CDialog::OnOK();
  }

 private:
  std::vector<std::string> families_;
};

std::filesystem::path ownFonts() {
  return folders::userData().parent_path() / "fonts";
}

std::filesystem::path fileOf(const std::string& family) {
  std::string name = family;
  // Characters that Windows forbids in file names become "_": the family "A/B" is kept in
  // "A_B.ttf".
  std::ranges::replace_if(
      name,
      [](char c) { return std::string_view("/\\:*?\"<>|").find(c) != std::string_view::npos; },
      '_');
  return ownFonts() / (name + ".ttf");
}

std::string nameOf(char32_t code) {
  // Eight hexadecimal digits hold any 32-bit value, so to_chars cannot run out of room. 0xE000
  // becomes "U+E000".
  char digits[8];
  const auto end = std::to_chars(digits, std::end(digits), std::uint32_t(code), 16);
  std::string name(digits, end.ptr);
  std::ranges::transform(name, name.begin(), [](char c) { return c >= 'a' ? char(c - 32) : c; });
  return "U+" + name;
}

/// Its lower edge stands on the line, and it is as high as a capital letter unless that would make
/// it very wide.
fonts::AddedCharacter characterFrom(const geometry::Path& onPage, const fonts::Face& face) {
  const Rect box = geometry::bounds(onPage);
  // A straight line may have no height or no width; at least 1 keeps the divisions below from
  // dividing by zero.
  const double height = std::max(double(box.height()), 1.0);
  const double width = std::max(double(box.width()), 1.0);
  const std::int32_t capital = face.metrics().capitalHeight;
  // The smaller scale wins. With capitals of 0.7 em, a shape 100 high and 1000 wide could take
  // 0.007 em or 0.003 em per unit; it takes the latter and ends 3 em wide and 0.3 em high.
  const double scale = std::min((capital > 0 ? capital : fonts::em * 0.7) / height, widest / width);
  fonts::AddedCharacter character{.code = fonts::freeCode(face), .shape = onPage};
  // Moves the left edge to bearing and the lower edge to 0. The advance then adds the same room on
  // the right.
  character.shape.transform({scale, 0, bearing - box.left * scale, 0, scale, -box.bottom * scale});
  character.advance = toUnit(width * scale) + 2 * bearing;
  return character;
}

/// Characters that were added before stay: a font made here grows.
Result addTo(const std::string& family, const geometry::Path& onPage) {
  // Filled with an empty name, the text leaves just what it adds to one. A family that ends so
  // counts as a copy already and is extended instead of copied again.
  const std::string suffix = filled(loadString(texts::fontCharacterCopy), {""});
  const std::string copy =
      family.ends_with(suffix) ? family : filled(loadString(texts::fontCharacterCopy), {family});
  fonts::Library& library = fonts::Library::installed();
  // A copy that is already installed is the starting point, so that its added characters are kept;
  // otherwise the chosen family is.
  const auto face = library.find(library.family(copy) ? copy : family, {}).face;
  const fonts::AddedCharacter character = characterFrom(onPage, *face);
  if (character.code == 0)
    return Result::failure(filled(loadString(texts::fontFull), {face->family()}));
  const Outcome<std::string> font = fonts::withCharacter(*face, character, copy);
  if (!font) return font.result();
  std::error_code error;
  // The error is not looked at here: the result of replaceFile decides whether the font was
  // written.
  std::filesystem::create_directories(ownFonts(), error);
  if (const Result written = replaceFile(fileOf(copy), *font); !written) return written;
  // The panel shows the font that is named there when it hears of new ones.
  SYMBOLINFO& info = symbolInfo();
  info.family = copy;
  noticeFontChange(true);
  LoadInsertCharFont(info);
  // Looked up only after loading, because the place has to fit the list of the font that is shown
  // now.
  info.chosen = int(info.characters.find(character.code));
  StatusSetMessageText(
      filled(loadString(texts::fontCharacterAdded), {copy, nameOf(character.code)}));
  return {};
}

void createSymbol(WVGDoc& document) {
  const document::Node* const object = document.GetSelectionInfo().single();
  if (!object) return;
  const geometry::Path onPage = document::pathOnPage(document.version(), *object);
  std::vector<std::string> families;
  {
    // The braces end the wait cursor before the dialog opens.
    const CWaitCursor wait;
    fonts::Library& library = fonts::Library::installed();
    for (const fonts::Family& family : library.families()) {
      const auto face = library.find(family.name, {}).face;
      // Families without a face, or whose face takes no added characters, are not offered.
      if (face && fonts::takesCharacters(*face)) families.push_back(family.name);
    }
  }
  if (families.empty()) return tools::report(Result::failure(texts::fontCharacterNoFonts));
  FontDialog dialog(std::move(families));
  if (dialog.DoModal() == IDOK) tools::report(addTo(dialog.family, onPage));
}

}  // namespace

void addFontCharacterCommand(DocumentCommands& map) {
  map.command(cmd::createFontSymbol, &createSymbol);
}
