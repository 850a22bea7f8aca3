// The questions of IDrawSelectionInfo, each answered by the function of `Info` that has its name
// without the "Itf".
#pragma once

#include "application/IDrawSelectionInfo.h"

// Defines the interface method `name`Itf, which hands `answer` a lambda that calls the function of
// `Info`. The lambda matters: the question is asked after `answer` has made its checks, not while
// the arguments are put together. As `final` is allowed on virtual functions alone and `virtual`
// isn't written, a name that the interface doesn't declare fails to compile. The result has to
// convert to `Type`, because it is assigned to `*out`.
#define ANSWER(Type, name)                             \
  HRESULT name##Itf(Type* out) const final {           \
    return answer(out, [&] { return info().name(); }); \
  }
// Where the program has a better name for it.
#define ANSWER_BY(Type, told, name)                    \
  HRESULT told##Itf(Type* out) const final {           \
    return answer(out, [&] { return info().name(); }); \
  }
// For records the caller gets a pointer instead of a copy. The function of `Info` must therefore
// return a reference to something that outlives the call, such as a member; a record returned by
// value would not compile, since its address can't be taken. The caller reads what `Info` itself
// holds, so how long the pointer stays good depends on how `Info` keeps its records.
#define RECORD(Type, name)                              \
  HRESULT name##Itf(const Type** out) const final {     \
    return answer(out, [&] { return &info().name(); }); \
  }
// The number is used twice, pasted into the method's name and passed as the argument.
// COMMAND(33583) defines IsCommand33583EnabledItf, which asks IsCommandEnabled(33583). It has to
// be a plain literal, because a named constant would put its name into the method's name instead
// of its value.
#define COMMAND(id)                                                  \
  HRESULT IsCommand##id##EnabledItf(bool* out) const final {         \
    return answer(out, [&] { return info().IsCommandEnabled(id); }); \
  }

// The base class passes itself as `Info`, the class that derives from it, so calls reach that
// class without further virtual functions. `Info` must offer every function named in the lists
// below, and `isClosed` too, all callable on a const object and accessible from here. Since those
// names depend on the template parameter, they are looked up when the template is instantiated,
// and a missing one shows as a compile error there. To add a question, declare it in the
// interface, list it here and write the function in `Info`.
template <class Info>
class SelectionAnswers : public Implements<IDrawSelectionInfo> {
 public:
  // The order of these lines is free, because each method overrides one of the interface, whose
  // own declaration sets the layout that callers rely on. `Type` must match the interface's out
  // parameter exactly, or the method overrides nothing. With ANSWER_BY the first name is the
  // interface's and the second that of `Info`: HasPathType32Itf calls HasMesh.
  ANSWER(std::uint64_t, GetSelectionSerial)
  ANSWER(std::size_t, GetNumSelected)
  ANSWER(bool, HasSelection)
  ANSWER(WNodeHandle, GetFirstSelected)
  ANSWER(WNodeHandle, GetSecondSelected)
  ANSWER(document::PathType, GetPrimaryPathType)
  ANSWER(document::PathType, GetSecondPathType)
  ANSWER(Rect, GetSelectionBBox)
  ANSWER(Point, GetSelectionCentre)

  ANSWER(bool, DocumentHasPrintableContent)
  ANSWER(bool, IsEditingText)
  ANSWER(bool, IsTextStreamBeingEdited)
  ANSWER(bool, IsEditingContainerContents)
  ANSWER(bool, IsEditingRollover)
  ANSWER(bool, IsSingleObjectInGroup)
  ANSWER(bool, IsSingleGroupedObjectDeleteable)

  ANSWER(bool, IsFirstSelectedGroup)
  ANSWER(bool, IsFirstSelectedNormalObject)
  ANSWER(bool, IsFirstSelectedControlLink)
  ANSWER(bool, IsCloneMasterSelected)
  ANSWER(bool, IsDimensionTextSelected)
  ANSWER(bool, IsTextObjectNotEditable)
  ANSWER(bool, IsFittedTextSelected)
  ANSWER(bool, IsTextOnPathControlSelected)
  ANSWER(bool, IsConnectorLinkGroupSelected)
  ANSWER(bool, IsRectangleSelected)
  ANSWER(bool, IsEllipseSelected)
  ANSWER(bool, IsPolygonSelected)
  ANSWER(bool, IsPathType37Selected)
  ANSWER(bool, IsRolloverSelected)
  ANSWER(bool, IsInsideRollover)
  ANSWER(bool, IsRolloverWithoutActiveContent)

  ANSWER(bool, IsSinglePlainObject)
  ANSWER(bool, IsSingleConnectorSelected)
  ANSWER(bool, IsSnapConnectLinkSelected)
  ANSWER(bool, IsPathType32Selected)
  ANSWER(bool, IsFormObjectSelected)

  ANSWER(bool, HasArtisticText)
  ANSWER(bool, HasControlLinkArtisticText)
  ANSWER(bool, HasParagraphText)
  ANSWER(bool, HasArtisticOrParagraphText)
  ANSWER(bool, HasTextObjectSelected)
  ANSWER(bool, HasFittedText)
  ANSWER(bool, HasBitmap)
  ANSWER(bool, HasBitmapInGroup)
  ANSWER(bool, HasMaskedBitmap)
  ANSWER(bool, HasInternalBitmap)
  ANSWER(bool, HasExternalBitmap)
  ANSWER(bool, HasCroppableBitmap)
  ANSWER(bool, HasOleObject)
  ANSWER(bool, HasLensObject)
  ANSWER(bool, HasGroup)
  ANSWER(bool, HasUngroupableGroup)
  ANSWER(bool, HasLinkGroup)
  ANSWER(bool, HasControlLink)
  ANSWER(bool, HasDimensionConnectedObject)
  ANSWER(bool, HasConnector)
  ANSWER(bool, HasConnectorLinkGroup)
  ANSWER(bool, HasInternetObject)
  ANSWER(bool, HasNonTextInternetObject)
  ANSWER(bool, Has3DObject)
  ANSWER(bool, Has3DObjectDeep)
  ANSWER(bool, IsPathType27Selected)
  ANSWER(bool, IsSymbolSelection)
  ANSWER(bool, HasPathType22)
  ANSWER_BY(bool, HasPathType31, HasUnknownObject)
  ANSWER_BY(bool, HasPathType32, HasMesh)
  ANSWER(bool, HasPathType32InGroup)
  ANSWER_BY(bool, HasPathType35, HasSound)

  ANSWER(bool, AllPassObjectTest)
  ANSWER(bool, AllOleObjects)
  ANSWER(bool, AllTreeNodeType4)

  ANSWER(bool, HasNonLinearTransform1)
  ANSWER(bool, HasNonLinearTransform2)
  ANSWER(bool, HasNonLinearTransform1Or2)
  ANSWER(bool, HasDistortionTransform)
  ANSWER(bool, AnyHasTransform1)
  ANSWER(bool, AnyHasTransform2)
  ANSWER(bool, AnyHasDistortion)
  ANSWER(WNodeHandle, GetFirstDistortedNode)
  ANSWER(int, GetDistortionType)
  ANSWER(bool, CanApplyEnvelope)
  ANSWER(bool, CanClearTransform1)
  ANSWER(bool, CanClearTransform2)
  ANSWER(bool, CanClearDistortion)

  ANSWER(bool, CanLockSomeSelected)
  ANSWER(bool, CanUnlockSomeSelected)
  ANSWER(bool, HasValidContainerContents)
  ANSWER(bool, CanExtractContainerContents)
  ANSWER(bool, IsValidForTransparency)
  ANSWER(bool, HasLensInSelection)
  ANSWER(bool, IsValidForInternetProperties)

  ANSWER(WNodeHandle, GetPasteInsideContainer)
  ANSWER(WNodeHandle, GetSingleConnector)
  ANSWER(bool, IsDimensionPairSelected)
  ANSWER(WNodeHandle, GetDimensionPairFirst)
  ANSWER(WNodeHandle, GetDimensionPairSecond)
  ANSWER(bool, IsFittedTextPairSelected)
  ANSWER(WNodeHandle, GetFittedTextPath)
  ANSWER(WNodeHandle, GetFittedTextNode)

  ANSWER(bool, HasFillInfo)
  ANSWER(WNodeHandle, GetFillInfoNode)
  ANSWER(bool, HasOutlineInfo)
  ANSWER(WNodeHandle, GetOutlineSourceNode)

  ANSWER(bool, IsBlendGroupSelected)
  ANSWER(bool, IsExtrudeGroupSelected)
  ANSWER(bool, IsLinkGroup15Selected)
  ANSWER(bool, IsLinkGroup21Selected)
  ANSWER(bool, IsExtrudeGroupOrLinkGroup21Selected)
  ANSWER(bool, IsDropShadowGroupSelected)
  ANSWER(bool, IsLinkGroup28Selected)

  ANSWER(bool, IsBlendControlSelected)
  ANSWER(bool, IsExtrudeControlSelected)
  ANSWER(bool, IsBevelControlSelected)
  ANSWER(bool, IsExtrudeOrBevelControlSelected)
  ANSWER(bool, IsContourControlSelected)
  ANSWER(bool, IsShadowControlSelected)
  ANSWER(bool, IsNMediaControlSelected)
  ANSWER(bool, IsSecondExtrudeControl)
  ANSWER(bool, IsSecondBevelControl)
  ANSWER(bool, IsSecondExtrudeOrBevelControl)
  ANSWER(bool, IsSecondContourControl)
  ANSWER(bool, IsSecondShadowControl)
  ANSWER(bool, IsSecondNMediaControl)

  ANSWER(bool, IsBlendSelected)
  ANSWER(bool, HasBlendStartAndEnd)
  ANSWER(WNodeHandle, GetBlendGroup)
  ANSWER(WNodeHandle, GetBlendStart)
  ANSWER(WNodeHandle, GetBlendEnd)
  ANSWER(bool, IsExtrudeSelected)
  ANSWER(WNodeHandle, GetExtrudeGroup)
  ANSWER(WNodeHandle, GetExtrudeControl)
  ANSWER(bool, IsContourGroupValid)
  ANSWER(bool, HasContourControl)
  ANSWER(WNodeHandle, GetContourGroup)
  ANSWER(WNodeHandle, GetContourControl)
  ANSWER(bool, IsShadowValid)
  ANSWER(WNodeHandle, GetShadowGroup)
  ANSWER(WNodeHandle, GetShadowControl)
  ANSWER(bool, IsNMediaValid)
  ANSWER(WNodeHandle, GetNMediaGroup)
  ANSWER(WNodeHandle, GetNMediaControl)

  ANSWER(WNodeHandle, GetBlendEntryValue)
  ANSWER(WNodeHandle, GetExtrudeControlResult)
  ANSWER(WNodeHandle, GetExtrudeGroupResult)
  ANSWER(WNodeHandle, GetExtrudeSelectionResult)
  ANSWER(WNodeHandle, GetExtrudeControlOrGroup)
  ANSWER(WNodeHandle, GetContourControlIfValid)
  ANSWER(bool, IsBlendLinkFlagSet)
  ANSWER(bool, IsBlendUnchanged)
  ANSWER(bool, HasMultipleTweens)
  ANSWER(bool, CanInsertKeyFrame)
  ANSWER(bool, CanDeleteKeyFrame)
  ANSWER(bool, IsExtrudeControlValid)
  ANSWER(bool, IsExtrudeGroupValid)
  ANSWER(bool, IsBlendEditable)
  ANSWER(bool, IsBlendNotCloneMaster)
  ANSWER(bool, IsExtrudeEditable)
  ANSWER(bool, IsExtrudeNotCloneMaster)
  ANSWER(bool, IsContourEditable)
  ANSWER(bool, IsContourNotCloneMaster)
  ANSWER(bool, IsShadowEditable)
  ANSWER(bool, IsShadowNotCloneMaster)
  ANSWER(bool, CanUseSymbolCommand)
  ANSWER(bool, CanUseSymbolCommandWithDistortion)
  ANSWER(bool, CanUseSymbolCommandOneDistortionType)

  RECORD(WPropCommon, GetPropCommon)
  RECORD(WPropRectangle, GetPropRectangle)
  RECORD(WPropDimension, GetPropDimension)
  RECORD(WPropConnector, GetPropConnector)
  RECORD(WPropFittedText, GetPropFittedText)
  RECORD(WPropTransparency, GetPropTransparency)
  RECORD(WPropOutline, GetPropOutline)
  RECORD(WPropPageSize, GetPropPageSize)
  RECORD(TXT_Attributes, GetPropText)
  RECORD(WPropConnectorLines, GetPropConnectorLines)
  RECORD(WPropLiveShape, GetPropLiveShape)
  RECORD(WPropMeshFill, GetPropMeshFill)
  RECORD(WPropBlend, GetPropBlend)
  RECORD(WPropDistortion, GetPropDistortion)
  RECORD(WPropDropShadow, GetPropDropShadow)
  RECORD(WPropEnvelope, GetPropEnvelope)
  RECORD(WPropNMedia, GetPropNMedia)
  RECORD(WPropURLInfo, GetPropURL)
  RECORD(WPropURLAltName, GetPropURLAltName)
  RECORD(WPropAnchorName, GetPropAnchorName)
  RECORD(WPropTargetFrameInfo, GetPropTargetFrame)
  RECORD(WPropFormObject, GetPropFormObject)
  RECORD(WPropROInfo, GetPropRollover)

  COMMAND(33583)
  COMMAND(33877)
  COMMAND(33878)
  COMMAND(33879)
  COMMAND(33880)
  COMMAND(33881)
  COMMAND(33882)
  COMMAND(33885)
  COMMAND(33886)
  COMMAND(33887)

 private:
  // The cast isn't checked at run time. It holds as long as the class that derives from
  // SelectionAnswers<Info> is `Info` itself; were another class to derive with the same argument,
  // the reference would point to an object of the wrong type.
  const Info& info() const { return static_cast<const Info&>(*this); }

  // The one path for all questions, so the checks and their order are the same everywhere. S_OK
  // says that the question was answered, not that the answer is yes: HasSelectionItf with nothing
  // selected would return S_OK and put false into `*out`. On either failure `*out` is left
  // untouched, so callers must look at the result before they read it.
  HRESULT answer(auto* out, auto ask) const {
    // Tested first, so a null `out` gives E_INVALIDARG even when `Info` is closed.
    if (!out) return E_INVALIDARG;
    // Asked anew on each call and before `ask` runs, so the functions of `Info` aren't entered
    // from here once it reports that it is closed.
    if (info().isClosed()) return E_FAIL;
    *out = ask();
    // Reached after the assignment, so with S_OK the caller finds a value that was written in this
    // call.
    return S_OK;
  }
};

#undef ANSWER
#undef ANSWER_BY
#undef RECORD
#undef COMMAND
