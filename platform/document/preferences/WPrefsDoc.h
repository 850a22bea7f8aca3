// The preferences that belong to a document and are saved in it: units, grid, guidelines, page
// borders, distances, web export. Lengths are in document units.
#pragma once

#include "base/Geometry.h"
#include "base/Units.h"
#include "document/preferences/PreferenceSet.h"

// Resolutions are in thousandths of dots per metre: 11811024 is 300 dots per inch.
#define DOCUMENT_PREFERENCES(PREFERENCE, LIMITED)                                         \
  /* Rulers, scale and grid */                                                            \
  PREFERENCE(Unit, XRulerUnits, Unit::millimetre)                                         \
  PREFERENCE(Unit, YRulerUnits, Unit::millimetre)                                         \
  PREFERENCE(Unit, WorldPageUnits, Unit::millimetre)                                      \
  PREFERENCE(Unit, OutlineThicknessUnits, Unit::millimetre)                               \
  PREFERENCE(bool, DisplaySameUnits, true)                                                \
  PREFERENCE(bool, ShowFraction, true)                                                    \
  PREFERENCE(bool, UseImperialTicksPerInch, false)                                        \
  LIMITED(int, MinorTick, 0, 0, 100) /* 0: as the unit has it */                          \
  LIMITED(double, WorldScale, 1, 1e-9, 1e9)                                               \
  LIMITED(double, HPixelResolution, 11811024, 1, 1e10)                                    \
  LIMITED(double, VPixelResolution, 11811024, 1, 1e10)                                    \
  LIMITED(double, SMHPixelResolution, 11811024, 1, 1e10)                                  \
  LIMITED(double, SMVPixelResolution, 11811024, 1, 1e10)                                  \
  LIMITED(int, DrawingPlane, 0, 0, 3) /* choosing one is no change */                     \
  PREFERENCE(int, DrawingOriginX, 0)                                                      \
  PREFERENCE(int, DrawingOriginY, 0)                                                      \
  LIMITED(double, XGridFreq, 0.2, 1e-9, 1e9)                                              \
  LIMITED(double, YGridFreq, 0.2, 1e-9, 1e9)                                              \
  PREFERENCE(bool, GridUseFrequency, false)                                               \
  PREFERENCE(bool, GridVisible, false)                                                    \
  PREFERENCE(bool, GridShowAsLines, true)                                                 \
  PREFERENCE(bool, SnapToGrid, false)                                                     \
  PREFERENCE(bool, SnapToGuide, true)                                                     \
  PREFERENCE(bool, SnapToBleed, false)                                                    \
  /* Nudging and duplicating */                                                           \
  LIMITED(int, NudgeOffset, 10000, 0, 152400000)                                          \
  LIMITED(int, SuperNudgeMultiple, 10, 1, 100)                                            \
  LIMITED(int, MicroNudgeDivisor, 10, 1, 100)                                             \
  PREFERENCE(int, DupOffsetX, 63500)                                                      \
  PREFERENCE(int, DupOffsetY, 63500)                                                      \
  PREFERENCE(Unit, NudgeAndDuplicateUnits, Unit::millimetre)                              \
  PREFERENCE(bool, NudgeSameUnits, true)                                                  \
  PREFERENCE(bool, SaveDuplicatePlacementAndNudge, false)                                 \
  /* Pages */                                                                             \
  LIMITED(int, PaperSizeType, 0, 0, 65535)                                                \
  LIMITED(int, PaperWidth, 2970000, 1, 500000000)                                         \
  LIMITED(int, PaperHeight, 2100000, 1, 500000000)                                        \
  LIMITED(int, PageLayout, 1, 1, 6)                                                       \
  LIMITED(int, LabelColumns, 0, 0, 99)                                                    \
  LIMITED(int, LabelRows, 0, 0, 99)                                                       \
  LIMITED(int, LabelGapAcross, 0, 0, 10000000)                                            \
  LIMITED(int, LabelGapDown, 0, 0, 10000000)                                              \
  PREFERENCE(bool, FacingPages, false)                                                    \
  PREFERENCE(bool, LeftPageFirst, false)                                                  \
  PREFERENCE(bool, PageBorderVisible, true)                                               \
  PREFERENCE(bool, PrintBorderVisible, false)                                             \
  PREFERENCE(colour::Colour, PrintBorderColor, colour::Colour::rgb(0, 0, 255))            \
  PREFERENCE(bool, PrintAndExportPageBackground, true)                                    \
  PREFERENCE(bool, BleedVisible, false)                                                   \
  LIMITED(int, Bleed, 0, -1, 228'600'000)                                                 \
  /* Guidelines */                                                                        \
  PREFERENCE(bool, GuideVisible, true)                                                    \
  PREFERENCE(colour::Colour, DefaultGuidelineColor, colour::Colour::rgb(11, 114, 133))    \
  PREFERENCE(colour::Colour, DefaultPresetGuidelineColor, colour::Colour::rgb(0, 0, 255)) \
  PREFERENCE(bool, UseNubixPresets, false)                                                \
  PREFERENCE(bool, OneInchMargin, false)                                                  \
  PREFERENCE(bool, BleedAreaMargin, false)                                                \
  PREFERENCE(bool, PageBorderMargin, false)                                               \
  PREFERENCE(bool, PrintableAreaMargin, false)                                            \
  PREFERENCE(bool, ThreeColumnMargin, false)                                              \
  PREFERENCE(bool, BasicGridMargin, false)                                                \
  PREFERENCE(bool, UpperLeftGridMargin, false)                                            \
  PREFERENCE(bool, UseMarginGuidelines, false)                                            \
  PREFERENCE(double, TopMargin, 0)                                                        \
  PREFERENCE(double, BottomMargin, 0)                                                     \
  PREFERENCE(double, LeftMargin, 0)                                                       \
  PREFERENCE(double, RightMargin, 0)                                                      \
  PREFERENCE(bool, MirrorMarginGuidelines, false)                                         \
  PREFERENCE(bool, UseColumnGuidelines, false)                                            \
  LIMITED(int, NumColumnGuidelines, 2, 2, 100)                                            \
  PREFERENCE(double, DistanceBetweenGuidelines, 0)                                        \
  PREFERENCE(bool, UseGridGuidelines, false)                                              \
  LIMITED(double, HFrequencyForGuidelines, 1, 1e-6, 1e6)                                  \
  LIMITED(double, VFrequencyForGuidelines, 1, 1e-6, 1e6)                                  \
  /* Animations: frames in a second */                                                    \
  LIMITED(double, FrameRate, 12, 1, 50)                                                   \
  /* Drawing */                                                                           \
  PREFERENCE(bool, FillOpenCurve, false)                                                  \
  PREFERENCE(bool, AutoInflateBitmapsForEffects, false)                                   \
  LIMITED(int, ExtFacetSize, 25400, 1, 114300000)                                         \
  PREFERENCE(bool, SaveExtFacetSize, false)                                               \
  LIMITED(int, MinCharsToBreak, 3, 0, 1000)                                               \
  /* Saving */                                                                            \
  PREFERENCE(bool, UseBitmapCompression, false)                                           \
  PREFERENCE(bool, UseGraphicObjCompression, true)                                        \
  /* Web pages */                                                                         \
  PREFERENCE(bool, UnderlineLink, true)                                                   \
  PREFERENCE(bool, SetNormalLinkColor, false)                                             \
  PREFERENCE(bool, SetActiveLinkColor, false)                                             \
  PREFERENCE(bool, SetVisitedLinkColor, false)                                            \
  PREFERENCE(colour::Colour, NormalLinkColor, colour::Colour::rgb(0, 0, 255))             \
  PREFERENCE(colour::Colour, ActiveLinkColor, colour::Colour::rgb(255, 0, 0))             \
  PREFERENCE(colour::Colour, VisitedLinkColor, colour::Colour::rgb(128, 0, 128))          \
  LIMITED(int, HTMLLayout, 0, 0, 3)                                                       \
  PREFERENCE(bool, HTMLIntranet, false)                                                   \
  PREFERENCE(bool, HTMLFTP, false)                                                        \
  PREFERENCE(bool, HTMLAnonymousLogin, true)                                              \
  PREFERENCE(bool, HTMLInProcessOfFixIssues, false)                                       \
  LIMITED(int, PositionTolerence, 0, 0, 1000)                                             \
  LIMITED(int, PositionWhiteSpace, 4, 0, 1000)                                            \
  LIMITED(int, ImageSplitWhiteSpace, 100, 0, 10000)                                       \
  PREFERENCE(bool, UseIDForLayoutStyle, false)                                            \
  PREFERENCE(bool, UseFileForTextStyle, false)                                            \
  PREFERENCE(bool, UseTrueDoc, true)                                                      \
  PREFERENCE(bool, TrueDocAddStdCharSet, false)                                           \
  LIMITED(int, ImageType, 0, 0, 2)                                                        \
  LIMITED(int, PaletteType, 0, 0, 8)                                                      \
  PREFERENCE(bool, Interlace, false)                                                      \
  PREFERENCE(bool, KeepBitmapsDistict, true)                                              \
  PREFERENCE(bool, ResampleBitmaps, true)                                                 \
  PREFERENCE(bool, KeepImagesLinked, false)                                               \
  PREFERENCE(bool, UseColorProfile, false)                                                \
  PREFERENCE(bool, CSIM, true)                                                            \
  PREFERENCE(bool, SSIM, false)                                                           \
  PREFERENCE(bool, SSIMIsCERN, false)                                                     \
  PREFERENCE(bool, AntiAlias, false)                                                      \
  PREFERENCE(bool, TextAsGraphics, false)                                                 \
  PREFERENCE(std::string, JPEGDlgData, "")                                                \
  PREFERENCE(std::string, GIFDlgData, "")                                                 \
  PREFERENCE(std::string, PNGDlgData, "")                                                 \
  PREFERENCE(std::string, FTPCurrentServer, "")                                           \
  PREFERENCE(std::string, FTPWorkFolder, "")                                              \
  PREFERENCE(std::string, UserName, "")

/// How labels lie on a sheet. They stand in its middle.
struct LabelInfo {
  /// 0 for as many as there is room for.
  int columns = 0;
  // Counts separately from columns: one may be fixed while the other stays 0. LabelColumns and
  // LabelRows both start at 0 and run from 0 to 99, and both gaps start at 0, so as long as these
  // preferences have their defaults, GetLabelInfo gives a value equal to LabelInfo{}.
  int rows = 0;
  // In document units, between labels that lie side by side. Its preference runs from 0 to
  // 10000000: at 0 neighbours touch, and as the range has no negative values, a gap can't make
  // them overlap.
  std::int32_t gapAcross = 0;
  // The same between labels that lie one below the other, with the same range. It is the last of
  // four integer members that GetLabelInfo fills by position, so a new member belongs after it, or
  // the braces there have to change too.
  std::int32_t gapDown = 0;

  // Compares all four members exactly, and a member added later joins in by itself. It also
  // provides !=. Being defaulted, it leaves the struct an aggregate, which the braces in
  // GetLabelInfo need; a constructor written here would end that.
  bool operator==(const LabelInfo&) const = default;
};

class WPrefsDoc : public document::PreferenceSet {
 public:
  // Only declared here, whereas WPrefsView expands its list in the body of its constructor within
  // the header. Files that include this one therefore compile the accessors but not the code that
  // sets the preferences up. It takes no arguments, so what a set starts with can't depend on the
  // document it is made for.
  WPrefsDoc();
  // The list receives the names of two macros and applies the first to plain entries and the
  // second to those with limits. It puts nothing between the entries, so what each macro expands
  // to has to be complete in itself. Renaming or removing an entry changes the accessors made
  // here: the methods below that combine several preferences, such as GetDrawingOriginX with
  // GetDrawingOriginY, then no longer compile until they are adapted.
  DOCUMENT_PREFERENCES(PREFERENCE_ACCESSORS, LIMITED_PREFERENCE_ACCESSORS)

  /// From where the rulers and macros count.
  Point GetDrawingOrigin() const { return {GetDrawingOriginX(), GetDrawingOriginY()}; }
  // The origin is no preference of its own but two, which are set one after the other. Going from
  // (0, 0) to (500, 700) passes through (500, 0), so whoever reads the origin between the two
  // calls gets a point that was never asked for. Neither coordinate has limits in the list, and
  // negative ones are as good as others.
  void SetDrawingOrigin(Point origin) {
    SetDrawingOriginX(origin.x);
    // Only after this call do both coordinates belong to the same point, and GetDrawingOrigin
    // gives back what was passed in.
    SetDrawingOriginY(origin.y);
  }
  // Puts the value together anew from four preferences at each call. The result is a copy:
  // changing it has no effect on the document until it is handed to SetLabelInfo.
  LabelInfo GetLabelInfo() const {
    // Filled by position, so the order must be that of the members: columns, rows, gap across, gap
    // down. All four are integers, and two of them exchanged would still compile but turn the
    // sheet's layout around.
    return {GetLabelColumns(), GetLabelRows(), GetLabelGapAcross(), GetLabelGapDown()};
  }
  // Writes all four preferences, whatever has changed. To alter one of them, start from
  // GetLabelInfo, change that member and pass the whole back: a fresh LabelInfo with only columns
  // set to 3 would also put rows and both gaps back to 0. Counts from 0 to 99 and gaps from 0 to
  // 10000000 are within the limits of the list; only for such values can a caller count on
  // GetLabelInfo returning an equal LabelInfo.
  void SetLabelInfo(const LabelInfo& labels) {
    // A 0 is passed on like any other number, because it has a meaning of its own and doesn't
    // stand for a value left out. Skipping it would keep an earlier fixed count when the caller
    // wants the sheet filled.
    SetLabelColumns(labels.columns);
    SetLabelRows(labels.rows);
    // From here on the values are lengths, no longer counts, and their upper limit is 10000000 in
    // place of 99. The compiler can't tell the two kinds apart, so each setter has to be matched
    // with its member by eye.
    SetLabelGapAcross(labels.gapAcross);
    // The layout is whole only now. After the first call, a change from 2 by 5 labels to 3 by 8
    // reads as 3 by 5, so code that lays out the sheet should read it after this method has
    // returned.
    SetLabelGapDown(labels.gapDown);
  }
};
