/*
 * Lets the user choose scanner, mode and resolution. Each change of scanner asks the device what
 * it offers and refills the other two lists from offers_, whose order the rows follow. The wishes
 * in settings_ pick the rows to preselect, and mode and resolution are written back only on OK, so
 * trying several scanners does not lose them.
 */
#include "module/scanning/ScanDialog.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/controls/Busy.h"
#include "names/texts/scanning.h"
#include "windows/controls/CComboBox.h"

namespace scanning {

namespace {

using enum dialogs::ScanPicture::Control;

/// Most scanners call their modes alike.
std::string captionOf(const std::string& mode) {
  // Compared in lower case, so "Gray" gets the translated caption, while a mode such as "True
  // Gray" is shown in the scanner's own word. Only the caption changes; the settings keep the
  // original word.
  constexpr std::pair<std::string_view, TextId> known[] = {
      {"color", texts::scanColour}, {"gray", texts::scanGrey}, {"lineart", texts::scanLines}};
  const std::string plain = toLower(mode);
  for (const auto& [name, caption] : known) {
    if (plain == name) return loadString(caption);
  }
  return mode;
}

}  // namespace

ScanDialog::ScanDialog(std::vector<Scanner> scanners, Settings last)
    : CDialog(dialogs::scanPicture), scanners_(std::move(scanners)), settings_(std::move(last)) {}

const MessageMap& ScanDialog::GetMessageMap() const {
  static const auto map = MessageMapOf<ScanDialog>(CDialog::GetMessageMap())
                              .control(CBN_SELENDOK, scanner, &ScanDialog::OnScanner);
  return map;
}

bool ScanDialog::OnInitDialog() {
  CComboBox& list = *GetDlgItem<CComboBox>(scanner);
  for (const Scanner& each : scanners_) list.AddString(each.name);
  const auto last = std::ranges::find(scanners_, settings_.device, &Scanner::device);
  // A scanner that is no longer there gives way to the first.
  list.SetCurSel(last == scanners_.end() ? 0 : int(last - scanners_.begin()));
  OnScanner();
  return CDialog::OnInitDialog();
}

void ScanDialog::OnScanner() {
  // Needs a selected row: at() throws without one, so the list of scanners must not be empty.
  const Scanner& chosen = scanners_.at(std::size_t(GetDlgItem<CComboBox>(scanner)->GetCurSel()));
  settings_.device = chosen.device;
  auto offers = answerStoppable<Outcome<Offers>>(
      filled(loadString(texts::scanAsking), {chosen.name}),
      [device = chosen.device](Progress& progress) { return offersOf(device, progress); });
  enableItem(IDOK, offers.ok());
  if (!offers && !offers.result().isCancelled()) ShowWarningText(offers.reason());
  // After a failure or a stop the offers are empty, which clears and disables both lists instead
  // of leaving those of the scanner before.
  offers_ = offers ? *std::move(offers) : Offers();

  CComboBox& modes = *GetDlgItem<CComboBox>(mode);
  modes.ResetContent();
  for (const std::string& each : offers_.modes) modes.AddString(captionOf(each));
  const auto place = [this](const std::string& wanted) {
    // A mode that is not offered gives the size of the list, which the tests against count below
    // catch.
    return std::ranges::find(offers_.modes, wanted) - offers_.modes.begin();
  };
  const std::size_t count = offers_.modes.size();
  const auto last = std::size_t(place(settings_.mode)),
             usual = std::size_t(place(offers_.usualMode));
  modes.SetCurSel(last < count ? int(last) : usual < count ? int(usual) : -1);
  enableItem(mode, count > 0);

  CComboBox& resolutions = *GetDlgItem<CComboBox>(resolution);
  resolutions.ResetContent();
  int nearest = -1;
  for (const int each : offers_.resolutions) {
    const int row =
        resolutions.AddString(filled(loadString(texts::scanDots), {std::to_string(each)}));
    // Takes the highest resolution not above the wish, which works because the offers are sorted.
    // For a wish of 200 among 75, 150 and 300 it ends at 150; for a wish of 50 the first row
    // stays.
    if (each <= settings_.resolution || nearest < 0) nearest = row;
  }
  resolutions.SetCurSel(nearest);
  enableItem(resolution, nearest >= 0);
}

void ScanDialog::OnOK() {
  const int chosenMode = GetDlgItem<CComboBox>(mode)->GetCurSel();
  const int chosenResolution = GetDlgItem<CComboBox>(resolution)->GetCurSel();
  // An empty mode and a resolution of 0 make scan() leave the option out.
  settings_.mode = chosenMode < 0 ? "" : offers_.modes.at(std::size_t(chosenMode));
  settings_.resolution =
      chosenResolution < 0 ? 0 : offers_.resolutions.at(std::size_t(chosenResolution));
  CDialog::OnOK();
}

}  // namespace scanning
