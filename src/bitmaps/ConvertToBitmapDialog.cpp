/*
 * Keeps the user's choices in data_ and gives them out through wanted(), which switches off what
 * the colour mode can't use. The constructor fills data_ from the kept settings, bind() ties the
 * controls to it, and showRest() enables them and shows the size after a change. The resolution
 * goes its own way: OnCommand() takes over each valid text, and OnOK() refuses to close on any
 * other. OnOK() also asks before using much memory and keeps the settings for next time.
 */
#include "module/bitmaps/ConvertToBitmapDialog.h"

#include <charconv>

#include "application/Desktop.h"
#include "base/Memory.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "base/UserText.h"
#include "module/bitmaps/KeptSettings.h"
#include "names/dialogs/ConvertToBitmap.h"
#include "names/texts/bitmap-effects.h"
#include "windows/controls/CComboBox.h"

using enum dialogs::ConvertToBitmap::Control;

namespace {

struct Mode {
  TextId text;
  int bitsPerPixel;
  bool isGrey;
};

// The order counts three times: for the texts in bind(), for the default place in the constructor
// and for the place that OnOK() keeps. Palette and grey both have 8 bits, so only isGrey tells
// them apart.
constexpr Mode modes[] = {
    {texts::bitmapModeBlackWhite, 1, false}, {texts::bitmapMode16Colours, 4, false},
    {texts::bitmapModePalette, 8, false},    {texts::bitmapModeGrey, 8, true},
    {texts::bitmapModeRgb, 24, false},       {texts::bitmapModeCmyk, 32, false},
};
constexpr int usualResolutions[] = {72, 96, 150, 200, 300, 600};
constexpr const char* kept = "ConvertToBitmap";

bool hasFewColours(const IDrawConvertToBitmapData& data) {
  // True for 1 and 4 bits and for the palette, the modes in which dithering is offered.
  return data.bitsPerPixel < 24 && !data.isGrey;
}

std::string inDpi(int resolution) {
  return filled(loadString(texts::bitmapDpi), {std::to_string(resolution)});
}

}  // namespace

ConvertToBitmapDialog::ConvertToBitmapDialog(const Rect& area,
                                             std::shared_ptr<const colour::Conversion> colours)
    : BoundPage(dialogs::convertToBitmap), area_(area) {
  data_.colours = std::move(colours);
  data_.sharpestMitre = sharpestMitre();
  // Place 4 is RGB with 24 bits.
  int mode = 4, dithered = 0, clear = 0, smooth = 1, profiled = 0;
  // The six values have to stand in the same order as in the write() of OnOK().
  KeptSettings(kept).read({&mode, &data_.dotsPerInch, &dithered, &clear, &smooth, &profiled});
  // What was kept may be out of range: a place of 9 becomes 5, the last mode.
  const Mode& chosen = modes[std::clamp(mode, 0, int(std::size(modes)) - 1)];
  data_.bitsPerPixel = chosen.bitsPerPixel;
  data_.isGrey = chosen.isGrey;
  data_.dotsPerInch = std::clamp(data_.dotsPerInch, document::fewestDots, document::mostDots);
  data_.dithers = dithered != 0;
  data_.isTransparent = clear != 0;
  data_.antialiased = smooth != 0;
  data_.hasProfile = profiled != 0;
}

IDrawConvertToBitmapData ConvertToBitmapDialog::wanted() const {
  IDrawConvertToBitmapData data = data_;
  const colour::WorkingSpace& space = data.colours->space();
  // Only the copy is changed. With dithering on, a switch from palette to RGB gives false here,
  // while data_ still holds true for the way back.
  data.dithers &= hasFewColours(data);
  data.isTransparent &= data.bitsPerPixel > 1;
  data.antialiased &= data.bitsPerPixel > 1;
  data.hasProfile &= space.rgb || space.cmyk;
  return data;
}

void ConvertToBitmapDialog::bind() {
  const auto isChosen = [this](const Mode& each) {
    return each.bitsPerPixel == data_.bitsPerPixel && each.isGrey == data_.isGrey;
  };
  bindChoice(
      mode,
      {texts::bitmapModeBlackWhite, texts::bitmapMode16Colours, texts::bitmapModePalette,
       texts::bitmapModeGrey, texts::bitmapModeRgb, texts::bitmapModeCmyk},
      [isChosen] { return int(std::ranges::find_if(modes, isChosen) - modes); },
      [this](int place) {
        data_.bitsPerPixel = modes[place].bitsPerPixel;
        data_.isGrey = modes[place].isGrey;
      });
  CComboBox& list = *GetDlgItem<CComboBox>(resolution);
  for (const int each : usualResolutions) list.AddString(inDpi(each));
  list.SetWindowText(inDpi(data_.dotsPerInch));
  const auto bindFlag = [this](int control, bool IDrawConvertToBitmapData::*flag) {
    // Reads through wanted() but writes to data_: a box that is off looks unticked, yet the choice
    // beneath it isn't lost.
    bindCheck(
        control, [this, flag] { return wanted().*flag; },
        [this, flag](bool on) { data_.*flag = on; });
  };
  bindFlag(dithers, &IDrawConvertToBitmapData::dithers);
  bindFlag(transparent, &IDrawConvertToBitmapData::isTransparent);
  bindFlag(antialiased, &IDrawConvertToBitmapData::antialiased);
  bindFlag(profile, &IDrawConvertToBitmapData::hasProfile);
}

void ConvertToBitmapDialog::showRest() {
  const colour::WorkingSpace& space = data_.colours->space();
  enableItem(dithers, hasFewColours(data_));
  for (const int control : {transparent, antialiased}) enableItem(control, data_.bitsPerPixel > 1);
  enableItem(profile, space.rgb || space.cmyk);
  SetDlgItemText(room, filled(loadString(texts::bitmapRoom), {fileSizeText(bytes())}));
}

std::optional<int> ConvertToBitmapDialog::typedResolution() const {
  const std::string text = GetDlgItem<CComboBox>(resolution)->GetWindowText();
  const std::string_view typed = trimmed(text);
  int number = 0;
  // Reads the digits in front and leaves the rest as the unit: "300 DPI" gives 300 and "dpi",
  // "300" an empty unit. "300.5" fails by its rest ".5", and a number too large for int by the
  // error.
  const auto [end, error] = std::from_chars(typed.data(), typed.data() + typed.size(), number);
  const std::string_view unit = trimmed({end, std::size_t(typed.data() + typed.size() - end)});
  if (error != std::errc() || (!unit.empty() && toLower(unit) != "dpi")) return {};
  const bool isPossible = number >= document::fewestDots && number <= document::mostDots;
  return isPossible ? std::optional(number) : std::nullopt;
}

std::uint64_t ConvertToBitmapDialog::bytes() const {
  return document::bytesOfBitmap(document::pixelsIn(area_, data_.dotsPerInch), data_.bitsPerPixel);
}

bool ConvertToBitmapDialog::OnCommand(WPARAM wParam, LPARAM lParam) {
  const int code = wParam.high();
  const bool isTyped = code == CBN_EDITCHANGE || code == CBN_SELENDOK;
  // Until the text is a possible resolution, data_ keeps the last one, and the size shown belongs
  // to that.
  if (wParam.low() == resolution && isTyped) {
    // What is no resolution yet may become one.
    if (const auto typed = typedResolution()) data_.dotsPerInch = *typed;
    showRest();
  }
  return BoundPage::OnCommand(wParam, lParam);
}

void ConvertToBitmapDialog::OnOK() {
  if (!typedResolution()) {
    AfxMessageBox(loadString(texts::bitmapNoResolution), MB_OK | MB_ICONEXCLAMATION);
    return GetDlgItem(resolution)->SetFocus();
  }
  const auto free = freeMemory();
  const std::uint64_t needed =
      document::bytesToMake(document::pixelsIn(area_, data_.dotsPerInch), data_.bitsPerPixel);
  // Asks from a third of the free memory on: with 900 MB free, at 300 MB. If the free memory isn't
  // known, there is no question.
  if (free && needed >= *free / 3 &&
      AfxMessageBox(loadString(texts::bitmapMuchMemory), MB_YESNO | MB_ICONQUESTION) != IDYES) {
    return;
  }
  // Always finds a mode, since data_ gets its bits and its grey flag only from an entry of modes.
  const auto place = std::ranges::find_if(modes, [this](const Mode& each) {
    return each.bitsPerPixel == data_.bitsPerPixel && each.isGrey == data_.isGrey;
  });
  // Keeps the flags of data_, not those of wanted(), so that a choice the present mode can't use
  // is still there next time.
  KeptSettings(kept).write({int(place - modes), data_.dotsPerInch, data_.dithers,
                            data_.isTransparent, data_.antialiased, data_.hasProfile});
  BoundPage::OnOK();
}
