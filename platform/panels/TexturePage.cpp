// The page for textures.

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "colour/Conversion.h"
#include "fills/TextureCatalogue.h"
#include "names/dialogs/TextureFill.h"
#include "names/texts/panels.h"
#include "panels/Swatch.h"
#include "panels/TilePage.h"
#include "windows/controls/CListBox.h"

namespace panels {

namespace {

using fills::Texture;
using fills::TextureParameter;

using enum dialogs::TextureFill::Control;
/// As many as the page has controls for.
constexpr std::size_t values = 6;
// The resolution is stored as a std::uint16_t, so this bound has to stay below 65536.
constexpr int finest = 10000;
// Textures keep colours in percent, the colour controls in levels from 0 to 255. 40 percent
// becomes level 102, and 102 / 2.55 gives 40 again.
constexpr double levelsPerPercent = 2.55;

/// What comes with the program goes by fixed identifiers in files.
std::string captionOf(std::string_view name) {
  const std::string caption = loadString(name);
  return caption.empty() ? std::string(name) : caption;
}

class TexturePage : public TilePage {
 public:
  TexturePage(const fills::Fill& before, const FillSubject& subject)
      : TilePage(dialogs::textureFill, texts::fillTexture, fills::FillKind::texture, before,
                 subject) {}

 protected:
  void bind() override {
    // The callbacks below copy this span but not the textures, so the catalogue has to outlive the
    // page.
    const std::span<const Texture> all = fills::textureCatalogue();
    CListBox& list = *GetDlgItem<CListBox>(textureList);
    // Row and catalogue index must agree, because both callbacks turn one straight into the other.
    for (const Texture& each : all) {
      fills::Fill sample;
      sample.content = each;
      list.SetItemBitmap(list.AddString(captionOf(each.name)), swatches::ofFill(sample, {32, 20}));
    }
    bindChoice(
        textureList,
        [this, all] {
          // A texture that is not in the catalogue gives -1, which stands for no chosen row.
          const auto found = std::ranges::find(all, texture_.name, &Texture::name);
          return found == all.end() ? -1 : int(found - all.begin());
        },
        [this, all](int place) {
          // Put aside and put back around selectTexture, so that another texture keeps the tiling
          // the user has set.
          const fills::Tiling tiling = texture_.tiling;
          selectTexture(texture_, all[place].library, all[place].name);
          texture_.tiling = tiling;
        });
    // All styles have the same values.
    const auto parameters = fills::parametersOf(all.front().style);
    // Parameters beyond the sixth have no controls and are left out.
    for (std::size_t i = 0; i < std::min(values, parameters.size()); ++i) {
      bindValue(int(i), parameters[i]);
    }
    bindNumber(
        resolutionBox, wholeNumbers(1, finest), [this] { return texture_.resolution; },
        [this](double dots) { texture_.resolution = std::uint16_t(std::lround(dots)); });
    bindTiles();
  }

 private:
  void bindValue(int place, const TextureParameter& parameter) {
    SetDlgItemText(firstLabel + place, captionOf(parameter.name) + ":");
    // The callbacks hold this reference, so texture_.values must stay where it is while the page
    // lives.
    fills::TextureValue& value = texture_.values[place];
    if (parameter.kind == TextureParameter::Kind::number) {
      return bindNumber(
          firstValue + place, wholeNumbers(parameter.least, parameter.most),
          [&value] { return value[0]; },
          [&value](double number) { value[0] = std::int16_t(std::lround(number)); });
    }
    // Rounding to a whole level shifts a value by at most about 0.2 percent, so a whole percentage
    // survives the way there and back: 33 becomes 84, and 84 / 2.55 rounds to 33.
    const auto level = [&value](int i) { return int(std::lround(value[i] * levelsPerPercent)); };
    const auto percent = [](int of) { return std::int16_t(std::lround(of / levelsPerPercent)); };
    bindColour(
        firstValue + place, false,
        [level] { return colour::Colour::rgb(level(0), level(1), level(2)); },
        [&value, percent](const colour::Colour& colour) {
          const colour::Rgb rgb = swatches::conversion().rgb(colour);
          value = {percent(rgb.red), percent(rgb.green), percent(rgb.blue)};
        });
  }

  // Set once the base class has been constructed, so fill_ must hold a Texture by then. Giving
  // fill_ other content later would leave this reference dangling.
  Texture& texture_ = *fill_.as<Texture>();
};

}  // namespace

std::unique_ptr<FillPage> makeTexturePage(const fills::Fill& before, const FillSubject& subject) {
  return std::make_unique<TexturePage>(before, subject);
}

}  // namespace panels
