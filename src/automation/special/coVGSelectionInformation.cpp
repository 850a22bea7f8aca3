/*
 * Answers macros' questions about the current selection by handing each one to the document's
 * WSelectionInfo. Most properties are instances of two templates: ask returns the answer as it is,
 * and shape turns a node into a shape object. Only a few answers are worked out here, such as the
 * extrusion, the distortion number and whether text can be edited. The object stores no answers of
 * its own, and type() gathers the property rows from several lists into one table.
 */
#include "module/automation/special/coVGSelectionInformation.h"

#include "module/automation/coVGPeer.h"
#include "module/automation/coVGShape.h"
#include "module/docview/WVGDoc.h"

using document::PathType;
using Info = WSelectionInfo;

// Fetched from the document for every question and not kept, so a macro that holds on to this
// object does not get answers remembered from an earlier selection. The reference should not be
// stored across changes of the document either.
const Info& coVGSelectionInformation::info() const {
  return document().GetSelectionInfo();
}
// All the node answers come through here, including those of the shape template, so each shape is
// bound to the same drawing as this object. A question that finds nothing passes an empty handle,
// which ends as null for the macro.
ComPtr<coVGShape> coVGSelectionInformation::shapeOf(WNodeHandle node) const {
  return boundTo<coVGShape>(drawing(), node);
}
// The one shared application object, the same for every drawing.
ComPtr<coVGPeer> coVGSelectionInformation::application() const {
  return coVGPeer::instance();
}
// The parent is the document and not a shape, unlike the parts of a shape, since a selection
// belongs to no single object.
ComPtr<IDispatch> coVGSelectionInformation::parent() const {
  return documentObject(document());
}

// The group is preferred and the control is only the fallback. If neither exists, the empty
// control handle goes on to shapeOf and the answer is null. ExtrudeGroupShape and
// ExtrudeControlShape give the two separately, for macros that must know which one they have.
ComPtr<coVGShape> coVGSelectionInformation::extrusion() const {
  const WNodeHandle group = info().GetExtrudeGroup();
  return shapeOf(group ? group : info().GetExtrudeControl());
}
// Moves the type down by one and stops at 0: types 0 and 1 both give 0, 2 gives 1 and 3 gives 2. A
// result of 0 therefore does not tell an undistorted shape from the first kind of distortion, and
// without the lower limit type 0 would give -1.
int coVGSelectionInformation::distortion() const {
  return std::max(info().GetDistortionType() - 1, 0);
}
// The question underneath is a negative one, so its plain no would become a yes here even with
// nothing selected. HasSelection is asked first to rule that out.
bool coVGSelectionInformation::isEditableText() const {
  return info().HasSelection() && !info().IsTextObjectNotEditable();
}

// Each question is a template argument, so every row gets a method of its own and a misspelt
// question does not compile. The type of the answer is taken from the question: the same ask
// serves the number in Count and the yes or no of other rows. Macros see only the text names, so
// those must stay as they are even if a method behind them is renamed.
const com::Class& coVGSelectionInformation::type() {
  using S = coVGSelectionInformation;
  using com::property;
  // Answers that the first version of this object gave already, and that never change.
  const std::vector<com::Row> fixed = {property("NoShape", &S::noShape),
                                       property("ConstantTrue", &S::always<true>),
                                       property("ConstantFalse", &S::always<false>)};
  // Rows made with shape give an object or null, so a macro has to test the answer before using
  // it. Count, DistortionType, Application and Parent are the exceptions here. ExtrudeShape is the
  // combined answer of extrusion, while the two rows after it ask for the control and the group
  // alone.
  const std::vector<com::Row> shapes = {
      property("Application", &S::application, "", com::unchecked),
      property("Parent", &S::parent),
      property("Count", &S::ask<&Info::GetNumSelected>),
      property("FirstShape", &S::shape<&Info::GetFirstSelected>),
      property("SecondShape", &S::shape<&Info::GetSecondSelected>),
      property("BlendStartShape", &S::shape<&Info::GetBlendStart>),
      property("BlendEndShape", &S::shape<&Info::GetBlendEnd>),
      property("BlendEntryShape", &S::shape<&Info::GetBlendEntryValue>),
      property("FirstDistortedShape", &S::shape<&Info::GetFirstDistortedNode>),
      property("DistortionType", &S::distortion),
      property("ExtrudeShape", &S::extrusion),
      property("ExtrudeControlShape", &S::shape<&Info::GetExtrudeControl>),
      property("ExtrudeGroupShape", &S::shape<&Info::GetExtrudeGroup>),
      property("ContourControlShape", &S::shape<&Info::GetContourControl>),
      property("ContourGroupShape", &S::shape<&Info::GetContourGroup>),
      property("ShadowControlShape", &S::shape<&Info::GetShadowControl>),
      property("ShadowGroupShape", &S::shape<&Info::GetShadowGroup>),
      property("DimensionControlShape", &S::shape<&Info::GetDimensionPairFirst>),
      property("DimensionPartnerShape", &S::shape<&Info::GetDimensionPairSecond>),
      property("FittedTextPathShape", &S::shape<&Info::GetFittedTextPath>),
      property("FittedTextShape", &S::shape<&Info::GetFittedTextNode>),
      property("OutlineSourceShape", &S::shape<&Info::GetOutlineSourceNode>),
      property("FillSourceShape", &S::shape<&Info::GetFillInfoNode>),
      property("NMediaControlShape", &S::shape<&Info::GetNMediaControl>),
      property("NMediaGroupShape", &S::shape<&Info::GetNMediaGroup>)};
  // These need no shape in return and pass the answers on unchanged. The last row's name differs
  // from its question: CanDeleteSingleGroupedObject asks IsSingleGroupedObjectDeleteable.
  const std::vector<com::Row> places = {
      property("DocumentHasPrintableContent", &S::ask<&Info::DocumentHasPrintableContent>),
      property("IsEditingText", &S::ask<&Info::IsEditingText>),
      property("IsTextStreamBeingEdited", &S::ask<&Info::IsTextStreamBeingEdited>),
      property("IsEditingContainerContents", &S::ask<&Info::IsEditingContainerContents>),
      property("IsEditingRollover", &S::ask<&Info::IsEditingRollover>),
      property("IsRolloverSelected", &S::ask<&Info::IsRolloverSelected>),
      property("IsInsideRollover", &S::ask<&Info::IsInsideRollover>),
      property("IsSingleObjectInGroup", &S::ask<&Info::IsSingleObjectInGroup>),
      property("CanDeleteSingleGroupedObject", &S::ask<&Info::IsSingleGroupedObjectDeleteable>)};
  // The first three rows ask about the first selected object only, though their names do not say
  // so. With several objects selected, IsGroupSelected thus tells nothing about the others.
  // IsTextObjectEditable goes through isEditableText and not straight to the selection, because
  // its question has to be turned round.
  const std::vector<com::Row> first = {
      property("IsGroupSelected", &S::ask<&Info::IsFirstSelectedGroup>),
      property("IsNormalObjectSelected", &S::ask<&Info::IsFirstSelectedNormalObject>),
      property("IsControlLinkSelected", &S::ask<&Info::IsFirstSelectedControlLink>),
      property("IsBlendControlSelected", &S::ask<&Info::IsBlendControlSelected>),
      property("IsBlendUnchanged", &S::ask<&Info::IsBlendUnchanged>),
      property("IsBlendGroupSelected", &S::ask<&Info::IsBlendGroupSelected>),
      property("IsCloneMasterSelected", &S::ask<&Info::IsCloneMasterSelected>),
      property("IsContourControlSelected", &S::ask<&Info::IsContourControlSelected>),
      property("IsLinkGroup15Selected", &S::ask<&Info::IsLinkGroup15Selected>),
      property("IsShadowControlSelected", &S::ask<&Info::IsShadowControlSelected>),
      property("IsDropShadowGroupSelected", &S::ask<&Info::IsDropShadowGroupSelected>),
      property("IsDimensionTextSelected", &S::ask<&Info::IsDimensionTextSelected>),
      property("IsExtrudeOrBevelControlSelected", &S::ask<&Info::IsExtrudeOrBevelControlSelected>),
      property("IsExtrudeGroupSelected", &S::ask<&Info::IsExtrudeGroupSelected>),
      property("IsLinkGroup21Selected", &S::ask<&Info::IsLinkGroup21Selected>),
      property("IsTextObjectEditable", &S::isEditableText),
      property("HasNonLinearTransform1", &S::ask<&Info::HasNonLinearTransform1>),
      property("HasNonLinearTransform2", &S::ask<&Info::HasNonLinearTransform2>),
      property("HasDistortionTransform", &S::ask<&Info::HasDistortionTransform>),
      property("IsConnectorLinkGroupSelected", &S::ask<&Info::IsConnectorLinkGroupSelected>),
      property("IsFittedTextSelected", &S::ask<&Info::IsFittedTextSelected>),
      property("IsTextOnPathControlSelected", &S::ask<&Info::IsTextOnPathControlSelected>),
      property("IsNMediaControlSelected", &S::ask<&Info::IsNMediaControlSelected>),
      property("IsLinkGroup28Selected", &S::ask<&Info::IsLinkGroup28Selected>),
      property("IsSecondExtrudeOrBevelControl", &S::ask<&Info::IsSecondExtrudeOrBevelControl>),
      property("IsSecondContourControl", &S::ask<&Info::IsSecondContourControl>),
      property("IsSecondShadowControl", &S::ask<&Info::IsSecondShadowControl>),
      property("IsSecondNMediaControl", &S::ask<&Info::IsSecondNMediaControl>)};
  // Several names differ from the question behind them: HasText covers artistic or paragraph text,
  // HasPathType35 asks HasSound and HasPathType32 asks HasMesh. Go by the method and not by the
  // name when tracing an answer.
  const std::vector<com::Row> kinds = {
      property("HasArtisticText", &S::ask<&Info::HasArtisticText>),
      property("HasParagraphText", &S::ask<&Info::HasParagraphText>),
      property("HasText", &S::ask<&Info::HasArtisticOrParagraphText>),
      property("HasOleObject", &S::ask<&Info::HasOleObject>),
      property("HasBitmap", &S::ask<&Info::HasBitmap>),
      property("HasExternalBitmap", &S::ask<&Info::HasExternalBitmap>),
      property("HasBitmapInGroup", &S::ask<&Info::HasBitmapInGroup>),
      property("HasLensObject", &S::ask<&Info::HasLensObject>),
      property("HasMaskedBitmap", &S::ask<&Info::HasMaskedBitmap>),
      property("HasGroup", &S::ask<&Info::HasGroup>),
      property("HasUngroupableGroup", &S::ask<&Info::HasUngroupableGroup>),
      property("HasLinkGroup", &S::ask<&Info::HasLinkGroup>),
      property("HasControlLink", &S::ask<&Info::HasControlLink>),
      property("HasDimensionConnectedObject", &S::ask<&Info::HasDimensionConnectedObject>),
      property("HasFittedText", &S::ask<&Info::HasFittedText>),
      property("HasConnectorLinkGroup", &S::ask<&Info::HasConnectorLinkGroup>),
      property("HasConnector", &S::ask<&Info::HasConnector>),
      property("AnyHasTransform2", &S::ask<&Info::AnyHasTransform2>),
      property("AnyHasTransform1", &S::ask<&Info::AnyHasTransform1>),
      property("AnyHasDistortion", &S::ask<&Info::AnyHasDistortion>),
      property("HasPathType22", &S::ask<&Info::HasPathType22>),
      property("HasInternetObject", &S::ask<&Info::HasInternetObject>),
      property("HasPathType35", &S::ask<&Info::HasSound>),
      property("HasInternalBitmap", &S::ask<&Info::HasInternalBitmap>),
      property("HasPathType32", &S::ask<&Info::HasMesh>),
      property("HasPathType32InGroup", &S::ask<&Info::HasPathType32InGroup>),
      property("AllPassObjectTest", &S::ask<&Info::AllPassObjectTest>),
      property("HasBlendStartAndEnd", &S::ask<&Info::HasBlendStartAndEnd>),
      property("HasContourControl", &S::ask<&Info::HasContourControl>),
      property("HasFillInfo", &S::ask<&Info::HasFillInfo>),
      property("HasOutlineInfo", &S::ask<&Info::HasOutlineInfo>)};
  // Here too some names and questions part: the four NonMasterEditable rows ask whether the object
  // is not a clone master, which is a different question from the Editable row beside each. The
  // two rows about locking ask about some of the selected objects, so a yes does not promise that
  // all of them can be changed.
  const std::vector<com::Row> possible = {
      property("IsValidForTransparency", &S::ask<&Info::IsValidForTransparency>),
      property("IsValidForInternetProperties", &S::ask<&Info::IsValidForInternetProperties>),
      property("CanUseSymbolCommand", &S::ask<&Info::CanUseSymbolCommand>),
      property("CanApplyEnvelope", &S::ask<&Info::CanApplyEnvelope>),
      property("IsBlendEditable", &S::ask<&Info::IsBlendEditable>),
      property("IsBlendNonMasterEditable", &S::ask<&Info::IsBlendNotCloneMaster>),
      property("IsExtrudeEditable", &S::ask<&Info::IsExtrudeEditable>),
      property("IsExtrudeNonMasterEditable", &S::ask<&Info::IsExtrudeNotCloneMaster>),
      property("IsContourEditable", &S::ask<&Info::IsContourEditable>),
      property("IsContourNonMasterEditable", &S::ask<&Info::IsContourNotCloneMaster>),
      property("IsShadowEditable", &S::ask<&Info::IsShadowEditable>),
      property("IsShadowNonMasterEditable", &S::ask<&Info::IsShadowNotCloneMaster>),
      property("HasLensInSelection", &S::ask<&Info::HasLensInSelection>),
      property("CanClearTransform2", &S::ask<&Info::CanClearTransform2>),
      property("CanClearTransform1", &S::ask<&Info::CanClearTransform1>),
      property("CanExtractContainerContents", &S::ask<&Info::CanExtractContainerContents>),
      property("CanClearDistortion", &S::ask<&Info::CanClearDistortion>),
      property("CanLockSomeShapes", &S::ask<&Info::CanLockSomeSelected>),
      property("CanUnlockSomeShapes", &S::ask<&Info::CanUnlockSomeSelected>)};
  // The table is built once, on the first call, and serves all objects of this class. A further
  // list of rows must be added to this joined call too, or macros never see its properties.
  static const com::Class type("SelectionInformation",
                               joined({fixed, shapes, places, first, kinds, possible}));
  return type;
}
