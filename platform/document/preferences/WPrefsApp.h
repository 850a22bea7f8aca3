// The preferences of the program, kept between its runs. One object has them all; the three classes
// only part their names.
#pragma once

#include "base/Units.h"
#include "document/preferences/PreferenceSet.h"

// Angles are in millionths of a degree, delays in milliseconds.
#define APPLICATION_PREFERENCES_0(PREFERENCE, LIMITED)                \
  /* Start and saving */                                              \
  LIMITED(int, StartUpAppDisplay, 0, 0, 9)                            \
  PREFERENCE(bool, AutoBackupOn, true)                                \
  LIMITED(int, AutoBackupMins, 20, 0, 1440)                           \
  PREFERENCE(bool, AlwaysBackupToSelectedFolder, false)               \
  PREFERENCE(bool, MakeBackupOnSave, true)                            \
  LIMITED(int, LastSavedKVTImageHeaderSize, 10, 0, 100)               \
  PREFERENCE(bool, SaveDocSettings, true)                             \
  PREFERENCE(bool, SaveWindowSettings, true)                          \
  PREFERENCE(bool, SavePageSettings, true)                            \
  PREFERENCE(bool, SaveGridAndRulerSettings, true)                    \
  PREFERENCE(bool, SaveStyleSettings, true)                           \
  PREFERENCE(bool, SaveFileSavingSettings, true)                      \
  PREFERENCE(bool, SaveInternetSettings, true)                        \
  /* Editing */                                                       \
  LIMITED(int, UndoLevels, 9999, 1, 99999)                            \
  LIMITED(int, BitmapEffectsUndoLevels, 2, 1, 99999)                  \
  LIMITED(int, DrawingPrecision, 3, 0, 6)                             \
  LIMITED(int, ConstrainAngle, 15000000, 1, 360000000)                \
  LIMITED(int, MiterLimit, 5000000, 0, 180000000)                     \
  PREFERENCE(bool, AutoCenterInsetra, true)                           \
  PREFERENCE(bool, ApplyToCurrentPage, false)                         \
  PREFERENCE(bool, SelectionAfterDrawing, true)                       \
  PREFERENCE(bool, EasyUnfillSelection, true)                         \
  PREFERENCE(bool, TraditionalTesmavoreKeys, true)                    \
  LIMITED(int, CurveTightness, 50, 0, 100)                            \
  LIMITED(int, Anchor, 0, 0, 9)                                       \
  LIMITED(int, Relativity, 1, 0, 1) /* 0: from the objects' centre */ \
  PREFERENCE(bool, Proportional, false)                               \
  PREFERENCE(bool, ApplyToDup, false)                                 \
  PREFERENCE(bool, ConvertPaletteColorsState, true)                   \
  /* The screen */                                                    \
  PREFERENCE(bool, ShowPopUpHelp, true)                               \
  PREFERENCE(bool, InterruptableRefresh, true)                        \
  PREFERENCE(bool, AutoPan, true)                                     \
  PREFERENCE(bool, ManualRefresh, false)                              \
  PREFERENCE(bool, UseOffscreenImage, true)                           \
  PREFERENCE(bool, ShowPSFillsInEnhancedView, true)                   \
  PREFERENCE(bool, UseAABitmapsInEnhancedView, true)                  \
  PREFERENCE(bool, NodeTracking, false)                               \
  PREFERENCE(bool, ShowPageBorderInFullScreenPreview, true)           \
  PREFERENCE(bool, UseEnhancedViewForFullScreenPreview, true)         \
  PREFERENCE(bool, OutlineSelectedObjects, false)                     \
  PREFERENCE(bool, HighlightSnapNodes, true)                          \
  LIMITED(int, FountainSteps, 256, 2, 256)                            \
  PREFERENCE(bool, WindowsDithering, false)                           \
  LIMITED(int, RenderResolution, 300, 60, 10000)                      \
  PREFERENCE(bool, MultiThreading, true)                              \
  PREFERENCE(bool, FullScreenCrossHairs, false)                       \
  PREFERENCE(bool, UseTraditionalCursor, false)                       \
  PREFERENCE(bool, ShowObjectsWhenMoving, true)                       \
  LIMITED(double, DelayToDrawWhileMoving, 100, 0, 10000)              \
  PREFERENCE(bool, Button2ZoomOut, true)                              \
  PREFERENCE(bool, PanButton2ZoomOut, false)                          \
  PREFERENCE(bool, UseZoom_rel_1to1, false)                           \
  PREFERENCE(bool, ShowStatusLine, true)                              \
  PREFERENCE(bool, EnableToolFlyouts, true)                           \
  PREFERENCE(bool, EnableSoundEffects, false)                         \
  PREFERENCE(bool, PopupMenuOneItem, true)                            \
  PREFERENCE(bool, PreserveDlgPosAndLastTab, true)                    \
  PREFERENCE(bool, ShowBarFloatingDocker, true)                       \
  LIMITED(int, LastShapingRollupPageUsed, 0, 0, 7)                    \
  LIMITED(int, LastTransformationRollupPageUsed, 0, 0, 5)             \
  /* Text */                                                          \
  PREFERENCE(bool, EditTextOnScreen, true)                            \
  PREFERENCE(bool, EnableIME, true)                                   \
  PREFERENCE(bool, AutoKeyboardSwitching, false)                      \
  PREFERENCE(bool, ShowSelHandlesWhileEditing, true)                  \
  PREFERENCE(bool, AllowDragAndDropText, true)                        \
  PREFERENCE(bool, CalligraphicClipboard, false)                      \
  PREFERENCE(bool, TextOnMetafile, true)                              \
  PREFERENCE(bool, AntiAliasTextDisplay, true)                        \
  LIMITED(int, SmallCharsThresholdPxl, 5, 0, 500)                     \
  LIMITED(int, MaxCharsToShowForKern, 25, 1, 1000)                    \
  LIMITED(int, FontSizeIncrement, 1, 1, 100)                          \
  PREFERENCE(Unit, DefaultTextUnit, Unit::point)                      \
  PREFERENCE(bool, DisplayNonPrintingChars, false)                    \
  PREFERENCE(bool, DisplaySoftReturns, true)                          \
  PREFERENCE(bool, DisplayHardReturns, true)                          \
  PREFERENCE(bool, DisplayTabs, true)                                 \
  PREFERENCE(bool, DisplaySpaces, true)                               \
  PREFERENCE(bool, DisplayOptionalHyphen, true)                       \
  PREFERENCE(bool, DisplayNonBreakingSpace, true)                     \
  PREFERENCE(bool, DisplayQuarterSpace, true)                         \
  PREFERENCE(bool, DisplayEmSpace, true)                              \
  PREFERENCE(bool, DisplayEnSpace, true)                              \
  PREFERENCE(bool, DisplayColumnBreak, true)                          \
  PREFERENCE(bool, ExpandShrinkTxtFrame, false)                       \
  PREFERENCE(bool, AutoAdjustFrameWidth, false)                       \
  PREFERENCE(bool, ShowFrameLinking, true)                            \
  PREFERENCE(bool, ShowTextFramesOption, true)                        \
  LIMITED(int, FormattingRange, 0, 0, 2)                              \
  PREFERENCE(bool, AutoHTMLText, false)                               \
  PREFERENCE(bool, SpellCheckWhileTyping, true)                       \
  PREFERENCE(bool, SpellCheckAllTexts, false)                         \
  PREFERENCE(bool, CapitaliseSentences, false)                        \
  PREFERENCE(bool, CorrectTwoCapitals, false)                         \
  PREFERENCE(bool, TypographicQuotes, false)                          \
  PREFERENCE(bool, ReplaceWhileTyping, true)                          \
  PREFERENCE(bool, ShowRollupFontSample, true)                        \
  PREFERENCE(bool, ShowStyleStatistics, false)                        \
  /* Symbols and links */                                             \
  LIMITED(int, SymbolSize, 508000, 1, 114300000)                      \
  PREFERENCE(int, SymbolTileOptionsHor, 254000)                       \
  PREFERENCE(int, SymbolTileOptionsVer, 254000)                       \
  PREFERENCE(std::string, LastExtrudeFileUsed, "")                    \
  PREFERENCE(std::string, LastPresetFileUsed, "")                     \
  PREFERENCE(bool, ELMEnableUrlChecking, false)                       \
  PREFERENCE(bool, ELMEnableLargeBitmaps, false)                      \
  LIMITED(int, ELMTimeInterval, 60, 1, 100000)                        \
  PREFERENCE(bool, ShowUrlImageMap, false)                            \
  PREFERENCE(bool, UrlFollowsShape, false)                            \
  PREFERENCE(colour::Colour, UrlForeground, colour::Colour())         \
  PREFERENCE(colour::Colour, UrlBackground, colour::Colour())         \
  /* What tools draw */                                               \
  LIMITED(int, RectangleRadius, 0, 0, 1000000000)                     \
  LIMITED(int, EllipseStart, 0, -360000000, 360000000)                \
  LIMITED(int, EllipseEnd, 0, -360000000, 360000000)                  \
  PREFERENCE(bool, EllipseIsPie, false)                               \
  LIMITED(int, PolygonCorners, 5, 3, 500)                             \
  LIMITED(int, PolygonStep, 1, 1, 249)                                \
  PREFERENCE(std::string, LiveShapeControls, "")                      \
  LIMITED(double, SpiralTurns, 4, 0.25, 100)                          \
  LIMITED(double, SpiralGrowth, 0, 0, 100)                            \
  LIMITED(int, GraphPaperColumns, 4, 1, 5000)                         \
  LIMITED(int, GraphPaperRows, 3, 1, 5000)                            \
  LIMITED(int, EraserWidth, 50000, 100, 25400000)                     \
  PREFERENCE(bool, EraserIsSquare, false)                             \
  PREFERENCE(bool, ElasticNodes, false)                               \
  /* Dimensions */                                                    \
  PREFERENCE(bool, DimensShowUnits, false)                            \
  PREFERENCE(bool, DimensLeadingZero, true)                           \
  LIMITED(int, DimensTextPlace, 0, 0, 2)                              \
  PREFERENCE(bool, DimensTextCentred, false)                          \
  PREFERENCE(bool, DimensTextHorizontal, false)                       \
  PREFERENCE(bool, CalloutBalloon, false)                             \
  LIMITED(int, DimensUnitsStyleIdx, 0, 0, 100)                        \
  LIMITED(int, DimensPrecisionIdx, 2, 0, 10)                          \
  LIMITED(int, ADimPrecisionIdx, 2, 0, 10)                            \
  PREFERENCE(std::string, DimensPrefix, "")                           \
  PREFERENCE(std::string, DimensSuffix, "")                           \
  /* Warnings that the user can switch off */                         \
  PREFERENCE(bool, WarnUserForNonRGBTexture, true)                    \
  PREFERENCE(bool, WarnUserForSaveAsMultiPage, true)                  \
  PREFERENCE(bool, WarnUserForOpenUnknownObject, true)                \
  PREFERENCE(bool, WarnUserForUnlockUnknownObject, true)              \
  PREFERENCE(bool, WarnUserForConvertBitmapToCmyk, true)              \
  PREFERENCE(bool, WarnUserFor3dmfImport, true)                       \
  PREFERENCE(bool, WarnUserCancelAutoBackup, true)                    \
  PREFERENCE(bool, WarnUserForTooManyBitmaps, true)                   \
  PREFERENCE(bool, WarnUserForSpotLens, true)                         \
  PREFERENCE(bool, WarnUserForMaskReplacement, true)                  \
  PREFERENCE(bool, WarnUserForLoadingVBA, true)                       \
  PREFERENCE(bool, WarnUserForInvalidArtisticMediaBrushObjects, true) \
  PREFERENCE(bool, WarnUserForComplexDistortion, true)                \
  PREFERENCE(bool, WarnUserForBitmapHasMask, true)                    \
  PREFERENCE(bool, WarnUserForApplyLensToDuotone, true)

// The base of the chain. It has the first list and also, from its constructor, those texts of
// OwnPreferences.h that belong to the program. The classes derived from it add no data: the values
// and the listener live in PreferenceSet, so a function that takes a WPrefsApp0& and is given a
// WPrefsApp works on the same values. whenChanged keeps a single function, and a second call
// replaces the first. If that function sets a preference itself, it is called again from within,
// so it needs a condition that ends this.
class WPrefsApp0 : public document::PreferenceSet {
 public:
  // Adds the rows of the first list, then the texts without accessors. This has to happen before
  // values are read, as a text is asked for by the name of a row. No listener can be set yet, and
  // add wouldn't call it. LIMITED(int, UndoLevels, 9999, 1, 99999) becomes add<int>("UndoLevels",
  // 9999, JnxPref::within(1, 99999)), and the number is stored as a std::int64_t. Limits concern
  // one value alone: PolygonStep may go up to 249 even while PolygonCorners is 5, so code that
  // uses both has to bring them together.
  WPrefsApp0();
  // The accessors come from the same list as the calls of add, so a getter can't lack its default.
  // The limits are dropped here, as the constructor has already handed them over:
  // SetFountainSteps(256) is accepted, while SetFountainSteps(257) answers false and the listener
  // isn't called. Getters return copies, so changing the string from GetLiveShapeControls() leaves
  // the preference as it was. The name of a row is also its key in files: after renaming, the
  // value saved under the old name is no longer found, and the row starts from its default.
  APPLICATION_PREFERENCES_0(PREFERENCE_ACCESSORS, LIMITED_PREFERENCE_ACCESSORS)
};

// Folders end with a separator. Tools are told by their command's number.
#define APPLICATION_PREFERENCES_1(PREFERENCE, LIMITED)                                 \
  /* Folders */                                                                        \
  PREFERENCE(std::string, AutoBackup, "")                                              \
  PREFERENCE(std::string, TemplateDir, "")                                             \
  PREFERENCE(std::string, PrintDir, "")                                                \
  PREFERENCE(std::string, TextImportDir, "")                                           \
  PREFERENCE(std::string, DrawDocsDir, "")                                             \
  PREFERENCE(std::string, DrawStylesDir, "")                                           \
  PREFERENCE(std::string, EmbedObjDir, "")                                             \
  PREFERENCE(std::string, ScriptsDir, "")                                              \
  PREFERENCE(std::string, ScriptsLastDir, "")                                          \
  /* Tools used last */                                                                \
  PREFERENCE(int, CurrentActiveTool, 0)                                                \
  PREFERENCE(int, CurrentTextTool, 32922)                                              \
  PREFERENCE(int, CurrentNodeEditTool, 0)                                              \
  PREFERENCE(int, CurrentZoomTool, 0)                                                  \
  PREFERENCE(int, CurrentCurveTool, 0)                                                 \
  PREFERENCE(int, CurrentRectangleTool, 0)                                             \
  PREFERENCE(int, CurrentEllipseTool, 0)                                               \
  PREFERENCE(int, CurrentShapeTool, 0)                                                 \
  PREFERENCE(int, CurrentLiveShapeTool, 0)                                             \
  PREFERENCE(int, CurrentOsffTool, 0)                                                  \
  PREFERENCE(int, CurrentDimensionTool, 0)                                             \
  PREFERENCE(int, CurrentFillTool, 0)                                                  \
  /* New envelopes */                                                                  \
  LIMITED(int, EnvelopeMapMode, 2, 0, 2)                                               \
  PREFERENCE(bool, EnvelopeKeepsLines, false)                                          \
  PREFERENCE(int, CurrentEyedropperTool, 0)                                            \
  /* Panels */                                                                         \
  PREFERENCE(int, LastActivePage, 0)                                                   \
  PREFERENCE(bool, AutoApplyObjProp, true)                                             \
  PREFERENCE(bool, AutoApplyLensDocker, true)                                          \
  PREFERENCE(bool, DisplayObjectProperties, false)                                     \
  PREFERENCE(bool, ExpandToShowSelection, false)                                       \
  PREFERENCE(bool, ShowLayersManagerView, false)                                       \
  PREFERENCE(bool, ShowHintsOnStartup, false)                                          \
  PREFERENCE(bool, DispOverprint, false)                                               \
  PREFERENCE(bool, SaveGuidelineSettings, true)                                        \
  PREFERENCE(colour::Colour, DefaultGuidelineColor, colour::Colour::rgb(11, 114, 133)) \
  /* The sheet of object data */                                                       \
  PREFERENCE(bool, DisplayGridLines, true)                                             \
  PREFERENCE(bool, DisplayColumnHeaders, true)                                         \
  PREFERENCE(bool, DisplayRowHeaders, true)                                            \
  PREFERENCE(double, MarginLeft, 254000)                                               \
  PREFERENCE(Unit, MarginLeftUnit, Unit::millimetre)                                   \
  PREFERENCE(double, MarginTop, 254000)                                                \
  PREFERENCE(Unit, MarginTopUnit, Unit::millimetre)                                    \
  PREFERENCE(bool, BoldSelected, true)                                                 \
  PREFERENCE(bool, ItalicizeReadOnly, true)                                            \
  LIMITED(int, DescendGrps, 0, 0, 99)                                                  \
  /* Web pages */                                                                      \
  PREFERENCE(bool, HTML, true)                                                         \
  PREFERENCE(bool, UseWizard, false)                                                   \
  PREFERENCE(bool, BrowsePage, false)                                                  \
  PREFERENCE(bool, CreateStatsPage, false)                                             \
  PREFERENCE(bool, ReplaceFiles, false)                                                \
  LIMITED(int, HTMLLayout, 0, 0, 3)                                                    \
  PREFERENCE(std::string, DestPath, "")                                                \
  PREFERENCE(std::string, ImagePath, "")                                               \
  LIMITED(int, LastBehaviorUsed, -3, -3, 2)                                            \
  LIMITED(int, TileMgrPercentUsed, 50, 1, 100)                                         \
  /* Which characters may not begin or end a line, and which may hang out of it */     \
  PREFERENCE(std::string, ChineseSHeadProhibitCharacters, "")                          \
  PREFERENCE(std::string, ChineseSEndProhibitCharacters, "")                           \
  PREFERENCE(std::string, ChineseSBurasageCharacters, "")                              \
  PREFERENCE(std::string, ChineseTHeadProhibitCharacters, "")                          \
  PREFERENCE(std::string, ChineseTEndProhibitCharacters, "")                           \
  PREFERENCE(std::string, ChineseTBurasageCharacters, "")                              \
  PREFERENCE(std::string, JapaneseHeadProhibitCharacters, "")                          \
  PREFERENCE(std::string, JapaneseEndProhibitCharacters, "")                           \
  PREFERENCE(std::string, JapaneseBurasageCharacters, "")                              \
  PREFERENCE(std::string, KoreanHeadProhibitCharacters, "")                            \
  PREFERENCE(std::string, KoreanEndProhibitCharacters, "")                             \
  PREFERENCE(std::string, KoreanBurasageCharacters, "")                                \
  /* Warnings that the user can switch off */                                          \
  PREFERENCE(bool, WarnUserJPG2000Images, true)                                        \
  PREFERENCE(bool, WarnOnLosePresetFlag, true)                                         \
  PREFERENCE(bool, DispTXTWarning_ImportPaste, true)                                   \
  LIMITED(int, TXTFormatAmt_ImportPaste, 0, 0, 2)                                      \
  PREFERENCE(bool, DispEGWarning_ConvertCurve, true)

// Its rows go into the same values as those of WPrefsApp0, so a name may stand in one list only.
// Twice in the same list wouldn't compile, since the accessors would be declared twice. In two
// lists it would: the later accessors would hide the earlier ones, and both would reach one value
// under one key. WPrefsDoc relies on the first add of a name to keep its default, and here that
// would be the one of WPrefsApp0. The names in OwnPreferences.h that WPrefsApp0 adds count too,
// such as TileMgrPrimeDisk beside TileMgrPercentUsed.
class WPrefsApp1 : public WPrefsApp0 {
 public:
  // Runs after the constructor of WPrefsApp0. The macros spell out the type for add, and this
  // matters: MarginLeft has the default 254000, which add<double> turns into a double. If add
  // deduced the type, it would store a std::int64_t, while the getter asks for a double. With a
  // default text it would be worse, as a literal isn't a std::string, and the overloads of stored
  // would take its pointer for a bool. A default with commas, such as colour::Colour::rgb(11, 114,
  // 133), stays one macro argument because the commas stand within parentheses.
  WPrefsApp1();
  // The type of a row decides how its value is kept. Colours become text through colour::toText
  // and come back through colour::fromText; int and enumerations such as Unit become std::int64_t
  // and are cast back. Rows under PREFERENCE bring no limits, so SetCurrentZoomTool hands on
  // whatever int it gets, whereas SetHTMLLayout(4) answers false, as its range ends at 3. A setter
  // touches one value only: SetMarginLeftUnit leaves the number in MarginLeft as it is, and
  // nothing here adjusts one to the other.
  APPLICATION_PREFERENCES_1(PREFERENCE_ACCESSORS, LIMITED_PREFERENCE_ACCESSORS)
};

// The list takes the names of two macros and puts them before its rows, so it serves both the
// constructor and the class. A name such as ADD_PREFERENCE isn't expanded while it is passed on,
// because no parenthesis follows it yet. Remarks between rows must be block comments: the
// backslashes join the lines first, and a line comment would swallow the rest of the list. Rows
// need nothing between them, as both expansions end themselves. A name may begin with a digit,
// like 3DImportDir, since it is only quoted or pasted behind Get or Set.
#define APPLICATION_PREFERENCES_2(PREFERENCE, LIMITED)         \
  /* Snapping */                                               \
  PREFERENCE(bool, SnapToObject, true)                         \
  PREFERENCE(bool, GravityOn, true)                            \
  LIMITED(int, GravityRadius, 10, 3, 35)                       \
  PREFERENCE(bool, ExertGravityOnObjectNode, true)             \
  PREFERENCE(bool, ExertGravityOnIntersection, true)           \
  PREFERENCE(bool, ExertGravityOnMidPoint, true)               \
  PREFERENCE(bool, ExertGravityOnEdge, true)                   \
  PREFERENCE(bool, ExertGravityOnCenter, true)                 \
  PREFERENCE(bool, ExertGravityOnTangent, true)                \
  PREFERENCE(bool, ExertGravityOnQuadrant, true)               \
  PREFERENCE(bool, ExertGravityOnPerpendicular, true)          \
  PREFERENCE(bool, ExertGravityOnTextBaseline, false)          \
  PREFERENCE(bool, ExertGravityOnGrid, true)                   \
  PREFERENCE(bool, ShowSnapScreenTip, true)                    \
  PREFERENCE(bool, DynamicGuideOn, false)                      \
  PREFERENCE(bool, ExtendDynamicGuideAlongSegment, true)       \
  PREFERENCE(std::string, DynamicGuideAngles, "0 45 90 135")   \
  PREFERENCE(bool, GenerateParallelGuides, true)               \
  PREFERENCE(bool, UseDynamicTicks, false)                     \
  LIMITED(int, TicksSpacing, 100000, 1, 114300000)             \
  PREFERENCE(bool, ShowAngleTip, true)                         \
  PREFERENCE(bool, ShowDistanceScreenTip, true)                \
  /* Macros */                                                 \
  PREFERENCE(bool, DelayLoadVBA, false)                        \
  PREFERENCE(bool, DesignMode, false)                          \
  PREFERENCE(bool, TrustTemplate, true)                        \
  LIMITED(int, WindowPos, 3, 1, 3) /* the level of security */ \
  LIMITED(int, MethodToOpenKVT, 1, 1, 3)                       \
  PREFERENCE(bool, WarnUserForOpeningKVT, true)                \
  LIMITED(int, MethodToOpenGMP, 1, 1, 3)                       \
  PREFERENCE(bool, WarnUserForOpeningGMP, true)                \
  /* Others */                                                 \
  PREFERENCE(bool, ShowDefaultStyleDlg, true)                  \
  PREFERENCE(std::string, WebLinksFile, "")                    \
  PREFERENCE(bool, WarnUserSmudgeConvertShapes, true)          \
  PREFERENCE(bool, WarnUserRoughenConvertShapes, true)         \
  LIMITED(int, ODMListNameColumnWidth, 96, 0, 10000)           \
  LIMITED(int, ODMListValueColumnWidth, 96, 0, 10000)          \
  LIMITED(int, ODMListConstraintColumnWidth, 96, 0, 10000)     \
  PREFERENCE(std::string, 3DImportDir, "")                     \
  LIMITED(int, Last3DImportFileType, 1, 1, 7)                  \
  LIMITED(int, ScalingType, 0, 0, 2)                           \
  PREFERENCE(bool, SilhouetteLines, true)                      \
  PREFERENCE(std::string, 3DImportPreset, "Interactive")       \
  PREFERENCE(std::string, 3DImportView, "")

// Holds the rows of the three lists in one set, so reading, writing, comparing and takeChanges
// treat them together. A fourth list would need a class derived from this one, with a constructor
// that adds its rows, and WPrefsApp would have to derive from that class. A row can go to another
// list and keep its saved value, because it is stored by its name and not by its class. Calls
// through WPrefsApp stay the same then, but code that holds a narrower type, such as WPrefsApp1&,
// may lose the accessors.
class WPrefsApp2 : public WPrefsApp1 {
 public:
  // The constructors of the bases come first, so the set has its defaults complete only when this
  // body ends, and values should be read after that. What the source lacks keeps its default, so
  // settings saved before a row existed can still be read: texts that hold only a GravityRadius of
  // 20 give 20 for it and leave TicksSpacing at 100000. A new row needs a default within its own
  // limits, as GravityRadius has with 10 between 3 and 35, since the default goes to add and not
  // through a setter that could answer false.
  WPrefsApp2();
  // Arguments are converted before the limits are checked: SetGravityRadius(35.9) hands over 35
  // and is accepted, while SetGravityRadius(36) is refused. The answer is the only sign of a
  // refusal, so callers that pass on a user's input should look at it. DynamicGuideAngles is a
  // single text with blanks between its numbers, and its row has no limits, so code that splits it
  // has to check the numbers. Several setters in a row call the listener after each success; to
  // have it called once, change a copy, which has no listener, and assign it back.
  APPLICATION_PREFERENCES_2(PREFERENCE_ACCESSORS, LIMITED_PREFERENCE_ACCESSORS)
};

// Gives the complete set a name that can stay when the chain below it grows. Copies allow edits
// side by side, as takeChanges carries over only what differs between two sets. Say that one has
// UndoLevels 9999 and the other 50, while this object has meanwhile got a DrawingPrecision of 4:
// it ends with 50 and keeps the 4. Had it set UndoLevels to 80 itself, the 50 would still replace
// it. Two sets are equal when their written texts are, including those without accessors; the
// listener plays no part.
class WPrefsApp : public WPrefsApp2 {};
