// Other pixels for the selected bitmap: another colour mode, another resolution.

#include "module/bitmaps/BitmapCommands.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "colour/WAppColorInfo.h"
#include "document/PictureLinks.h"
#include "document/PixelAt.h"
#include "document/Reach.h"
#include "module/app/WVGApp.h"
#include "module/bitmaps/BlackAndWhiteDialog.h"
#include "module/bitmaps/DuotoneDialog.h"
#include "module/bitmaps/PalettedDialog.h"
#include "module/bitmaps/ResampleDialog.h"
#include "module/docview/WVGDoc.h"
#include "names/commands.h"
#include "names/dialogs/CmykWarning.h"
#include "names/texts/bitmap-pixels.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "windows/CWaitCursor.h"

namespace {

using raster::Kind;

// Tells the user what converting to CMYK means for his colours, until he asks not to be told
// again.
class CmykWarning : public CDialog {
 public:
  CmykWarning() : CDialog(dialogs::cmykWarning) {}

 protected:
  using enum dialogs::CmykWarning::Control;

  /// Which inks are meant: those of the press's profile, or none in particular.
  bool OnInitDialog() override {
    WAppColorInfo& colours = g_pVGApp->GetAppColorInfo();
    const colour::ColourSettings& settings = colours.settings();
    // Null when no press is used or when its profile isn't in the catalogue; both lead to the text
    // without a profile name.
    const auto* const press =
        settings.usesPress
            ? colours.catalogue().find(colour::Device::press,
                                       settings.profiles[std::size_t(colour::Device::press)])
            : nullptr;
    SetDlgItemText(words, loadString(texts::bitmapCmykWarning) + "\n\n" +
                              (press ? filled(loadString(texts::cmykByProfile), {press->name})
                                     : loadString(texts::cmykWithoutProfile)));
    return CDialog::OnInitDialog();
  }

  void OnOK() override {
    // The box says "not again" while the preference says "warn", hence the negation. It is stored
    // on OK alone.
    g_pVGApp->GetAppPrefs().SetWarnUserForConvertBitmapToCmyk(!IsDlgButtonChecked(notAgain));
    CDialog::OnOK();
  }
};

// The wait cursor lasts as long as the object, so it covers the whole operation. The colour
// conversion in force goes along with the mode.
void convert(WVGView& view, raster::ColourMode mode) {
  const CWaitCursor waiting;
  tools::report(LogBmpConvFx(*view.GetDocument(),
                             {std::move(mode), g_pVGApp->GetAppColorInfo().conversion()}));
}

template <Kind kind>
void convertTo(WVGView& view) {
  // The selection is checked here as well, so that the command does nothing without a suitable
  // bitmap, whatever state its button shows.
  if (!selectedBitmap(*view.GetDocument())) return;
  if (kind == Kind::cmyk && g_pVGApp->GetAppPrefs().GetWarnUserForConvertBitmapToCmyk()) {
    CmykWarning().DoModal();
  }
  convert(view, kind);
}

template <Kind kind>
void updateConvertTo(WVGView& view, CCmdUI& ui) {
  const document::Node* const bitmap = selectedBitmap(*view.GetDocument());
  // A bitmap that is of this kind already has nothing to convert, so the command is disabled.
  ui.Enable(bitmap && bitmap->details->image->kind() != kind);
}

template <class Dialog>
void convertAsAsked(WVGView& view) {
  const document::Node* const bitmap = selectedBitmap(*view.GetDocument());
  if (!bitmap) return;
  constexpr bool staysBlackAndWhite = std::is_same_v<Dialog, BlackAndWhiteDialog>;
  // The image made by inDotColours serves the dialog only; convert works on the bitmap in the
  // document. Black and white starts from the pixels as they are.
  Dialog dialog(staysBlackAndWhite
                    ? bitmap->details->image
                    : inDotColours(*bitmap, *g_pVGApp->GetAppColorInfo().conversion()));
  if (dialog.DoModal() == IDOK) convert(view, dialog.mode());
}

void resample(WVGView& view) {
  const document::Node* const bitmap = selectedBitmap(*view.GetDocument());
  if (!bitmap) return;
  const PixelSize before = bitmap->details->image->size();
  ResampleDialog dialog(*bitmap);
  // The same size in pixels counts as no change, and no operation is made.
  if (dialog.DoModal() != IDOK || dialog.data.size == before) return;
  const CWaitCursor waiting;
  tools::report(LogBitmapResample(*view.GetDocument(), dialog.data));
}

void updateForBitmap(WVGView& view, CCmdUI& ui) {
  ui.Enable(selectedBitmap(*view.GetDocument()));
}

// Both handlers come from the same kind, so what is enabled and what is converted can't drift
// apart.
template <Kind kind>
void addKind(ViewCommands& map, UINT command) {
  map.command(command, &convertTo<kind>).update(command, &updateConvertTo<kind>);
}

}  // namespace

const document::Node* selectedBitmap(const WVGDoc& drawing) {
  const document::Node* const node = tools::onlySelected(drawing);
  // Besides being the only one selected, the node must hold its pixels itself and be free to
  // change in this version of the drawing. The test for null has to come first.
  const bool isMeant =
      node && document::hasOwnPixels(*node) && isFree(drawing.version(), *node, document::toChange);
  return isMeant ? node : nullptr;
}

void addBitmapCommands(ViewCommands& map) {
  addKind<Kind::grey>(map, cmd::toGreyscale);
  addKind<Kind::rgb>(map, cmd::toRgb);
  addKind<Kind::cmyk>(map, cmd::toCmyk);
  addKind<Kind::lab>(map, cmd::toLab);
  map.command(cmd::resample, &resample)
      .command(cmd::toBlackAndWhite, &convertAsAsked<BlackAndWhiteDialog>)
      .command(cmd::toDuotone, &convertAsAsked<DuotoneDialog>)
      .command(cmd::toLimitedColours, &convertAsAsked<PalettedDialog>);
  // These stay enabled whatever kind the bitmap has, unlike the four above: their dialogs ask for
  // settings, and other settings can give another result.
  for (const UINT command :
       {cmd::resample, cmd::toBlackAndWhite, cmd::toDuotone, cmd::toLimitedColours})
    map.update(command, &updateForBitmap);
}
