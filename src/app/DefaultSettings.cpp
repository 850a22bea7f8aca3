// New drawings begin with the settings of the active one.

#include "application/DefaultStyles.h"
#include "application/Status.h"
#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/LabelSheet.h"
#include "document/preferences/CustomUnits.h"
#include "document/preferences/OwnPreferences.h"
#include "module/app/AppCommands.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "names/commands.h"
#include "names/texts/frame.h"
#include "tools/base/Creation.h"

namespace {

// Needs variables called from and to in the function around it: COPY(Bleed) becomes
// to.SetBleed(from.GetBleed()). A setting must therefore have a getter and a setter of the same
// name.
#define COPY(name) to.Set##name(from.Get##name())

// The resolutions with SM in their names go with the window; HPixelResolution and VPixelResolution
// belong to the grid and ruler group.
void copyWindowSettings(const WPrefsDoc& from, WPrefsDoc& to) {
  COPY(FillOpenCurve), COPY(AutoInflateBitmapsForEffects);
  COPY(SMHPixelResolution), COPY(SMVPixelResolution);
}

// The paper's type, width and height are not among these: saveSettingsAsDefaults takes them from a
// page's data. The label sheet has functions of its own, so COPY does not fit it.
void copyPageSettings(const WPrefsDoc& from, WPrefsDoc& to) {
  COPY(PageLayout), COPY(FacingPages), COPY(LeftPageFirst), COPY(PageBorderVisible);
  COPY(PrintBorderVisible), COPY(PrintBorderColor), COPY(PrintAndExportPageBackground);
  COPY(BleedVisible), COPY(Bleed);
  setLabelSheet(to, labelSheetOf(from));
}

// The order matters at the end: whatever stands after the return is copied only under its
// condition.
void copyGridAndRulerSettings(const WPrefsDoc& from, WPrefsDoc& to) {
  COPY(XRulerUnits), COPY(YRulerUnits), COPY(WorldPageUnits), COPY(OutlineThicknessUnits);
  COPY(WorldScale), COPY(DrawingOrigin), COPY(UseImperialTicksPerInch), COPY(MinorTick);
  COPY(ShowFraction), COPY(HPixelResolution), COPY(VPixelResolution);
  COPY(GridVisible), COPY(GridShowAsLines), COPY(XGridFreq), COPY(YGridFreq);
  COPY(GridUseFrequency), COPY(SnapToGrid), COPY(GuideVisible), COPY(SnapToGuide);
  COPY(NudgeOffset), COPY(SuperNudgeMultiple), COPY(MicroNudgeDivisor);
  // All drawings share the defaults, but for those that keep their own.
  if (!from.GetSaveDuplicatePlacementAndNudge()) return;
  // Reached only if the drawing keeps its own duplicate and nudge values. Otherwise these four
  // defaults stay as they were, while the nudge offsets above have been copied in either case.
  COPY(DupOffsetX), COPY(DupOffsetY), COPY(NudgeAndDuplicateUnits), COPY(NudgeSameUnits);
}

// GuideVisible and SnapToGuide are also in copyGridAndRulerSettings, so either option alone
// carries them over. With both on, the same values are written twice.
void copyGuidelineSettings(const WPrefsDoc& from, WPrefsDoc& to) {
  COPY(GuideVisible), COPY(SnapToGuide), COPY(DefaultGuidelineColor);
  COPY(DefaultPresetGuidelineColor);
  COPY(UseNubixPresets), COPY(OneInchMargin), COPY(BleedAreaMargin), COPY(PageBorderMargin);
  COPY(PrintableAreaMargin), COPY(ThreeColumnMargin), COPY(BasicGridMargin);
  COPY(UpperLeftGridMargin), COPY(UseMarginGuidelines), COPY(MirrorMarginGuidelines);
  COPY(TopMargin), COPY(BottomMargin), COPY(LeftMargin), COPY(RightMargin);
  COPY(UseColumnGuidelines), COPY(NumColumnGuidelines), COPY(DistanceBetweenGuidelines);
  COPY(UseGridGuidelines), COPY(HFrequencyForGuidelines), COPY(VFrequencyForGuidelines);
  // This one is stored under a preference key instead of behind a getter and setter, so it is read
  // and written by that key.
  setOwnPreference(to, document::presetGridPreference,
                   ownPreference(from, document::presetGridPreference));
}

void copyFileSavingSettings(const WPrefsDoc& from, WPrefsDoc& to) {
  COPY(UseBitmapCompression), COPY(UseGraphicObjCompression);
}

void copyWebSettings(const WPrefsDoc& from, WPrefsDoc& to) {
  COPY(UnderlineLink), COPY(SetNormalLinkColor), COPY(SetActiveLinkColor);
  COPY(SetVisitedLinkColor), COPY(NormalLinkColor), COPY(ActiveLinkColor), COPY(VisitedLinkColor);
  COPY(ImageType), COPY(JPEGDlgData), COPY(GIFDlgData), COPY(PNGDlgData), COPY(PaletteType),
      COPY(Interlace), COPY(KeepBitmapsDistict);
  COPY(ResampleBitmaps), COPY(KeepImagesLinked), COPY(UseColorProfile), COPY(CSIM), COPY(SSIM);
  COPY(SSIMIsCERN), COPY(AntiAlias), COPY(TextAsGraphics), COPY(UseTrueDoc);
  COPY(TrueDocAddStdCharSet), COPY(HTMLLayout), COPY(PositionTolerence), COPY(PositionWhiteSpace);
  COPY(ImageSplitWhiteSpace), COPY(UseIDForLayoutStyle), COPY(UseFileForTextStyle);
}

#undef COPY

// Needs an active view; the update handler below enables the command only when there is one. Each
// group is copied from the active drawing to the program's defaults only if its option is on, and
// the defaults of a group that is off stay untouched.
void saveSettingsAsDefaults(WVGApp& app) {
  WVGView& view = *app.GetActiveView();
  const document::Version& version = view.GetDocument()->version();
  const WPrefsApp& wanted = app.GetAppPrefs();
  const WPrefsDoc& from = version.preferences();
  WPrefsDoc& to = app.GetDefaultDocPrefs();
  if (wanted.GetSaveWindowSettings()) {
    copyWindowSettings(from, to);
    // The quality belongs to the view, not to the drawing, so it goes from the active view to the
    // default view preferences.
    app.GetDefaultViewPrefs().SetViewQuality(view.GetViewPrefs().GetViewQuality());
  }
  if (wanted.GetSavePageSettings()) {
    copyPageSettings(from, to);
    // The only page shows what the user wants, also where that was turned or resized alone.
    const document::PageData& page = version.pages().size() == 1
                                         ? *version.pages().front()->details->page
                                         : version.data().newPage;
    // With one page these are its own measurements; with any other number of pages they are those
    // the drawing keeps for new pages.
    to.SetPaperSizeType(page.paperType);
    to.SetPaperWidth(page.width);
    to.SetPaperHeight(page.height);
  }
  if (wanted.GetSaveGridAndRulerSettings()) {
    copyGridAndRulerSettings(from, to);
    // One of them may have come with the drawing.
    setOwnPreference(app.GetAppPrefs(), document::customUnitsPreference,
                     document::customUnitsText());
    // Like the view quality, this is a setting of the view and has its own defaults.
    app.GetDefaultViewPrefs().SetShowRuler(view.GetViewPrefs().GetShowRuler());
  }
  if (wanted.GetSaveGuidelineSettings()) copyGuidelineSettings(from, to);
  if (wanted.GetSaveFileSavingSettings()) copyFileSavingSettings(from, to);
  if (wanted.GetSaveInternetSettings()) copyWebSettings(from, to);
  if (wanted.GetSaveStyleSettings()) to.SetMinCharsToBreak(from.GetMinCharsToBreak());
  // Of all the groups only the styles give a Result. The others have been copied by now and stay
  // so if saving the styles fails.
  const Result saved = wanted.GetSaveStyleSettings()
                           ? saveDefaultStyles(*version.data().styles, *version.data().colourStyles)
                           : Result();
  // The status line speaks of success only, while report gets the result in either case.
  if (saved) StatusSetMessageText(loadString(texts::defaultsDrawings));
  tools::report(saved);
}

}  // namespace

void addDefaultSettingsCommand(AppCommands& map) {
  map.command(cmd::saveSettingsAsDefault, &saveSettingsAsDefaults)
      .update(cmd::saveSettingsAsDefault, [](WVGApp& app, CCmdUI& ui) {
        updateCommandEnable(ui, app.GetActiveView() != nullptr);
      });
}
