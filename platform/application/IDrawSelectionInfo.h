// The selection of a drawing for those who do not know the program's document: tools and
// components.
#pragma once

#include "com/Unknown.h"
#include "document/WNodeHandle.h"

// Forward declarations are enough here, since the questions below pass these records only as
// pointers. Whoever reads a field has to include the full definition.
class TXT_Attributes;
struct WPropAnchorName;
struct WPropCommon;
struct WPropConnector;
struct WPropConnectorLines;
struct WPropDimension;
struct WPropFittedText;
struct WPropLiveShape;
struct WPropMeshFill;
struct WPropOutline;
struct WPropPageSize;
struct WPropROInfo;
struct WPropRectangle;
struct WPropTransparency;
struct WPropURLAltName;

// The records of live effects are those that the effects are made from.
namespace effects {
// The aliases below name these very types, so a pointer to effects::Blend is a pointer to
// WPropBlend and needs no cast. An alias can't be declared again as a struct: a line such as
// "struct WPropBlend;" beside this header does not compile.
struct Blend;
struct Brush;
struct Distortion;
struct Envelope;
struct Shadow;
}  // namespace effects
using WPropBlend = effects::Blend;
using WPropDistortion = effects::Distortion;
using WPropDropShadow = effects::Shadow;
using WPropEnvelope = effects::Envelope;
using WPropNMedia = effects::Brush;

// Those for web pages are those of their operations.
struct FORMOBJECTINFO;
struct TARGETFRAMEINFO;
struct URLINFO;
using WPropFormObject = FORMOBJECTINFO;
using WPropTargetFrameInfo = TARGETFRAMEINFO;
using WPropURLInfo = URLINFO;

/// A tool that works on some objects only derives from this too.
class IDrawStateObjectFilter {
 public:
  // The answer is a plain bool, so a tool has no way to report a failure and must settle on yes or
  // no for whatever object it is given. Being const, it has to judge without changing the tool's
  // own state.
  virtual bool AcceptObject(WNodeHandle object) const = 0;

 protected:
  // Protected and not virtual: a tool can be asked through this class but not deleted through it,
  // which would skip the tool's own destructor.
  ~IDrawStateObjectFilter() = default;
};

/// It may be held longer than its drawing is open; everything fails then. Without a place for its
/// answer a question gives E_INVALIDARG. Numbers in names are those of document::PathType.
class IDrawSelectionInfo : public IUnknown {
 public:
  // Names this exact list of methods to those who ask for the interface. Callers reach a method by
  // its position in the class, so inserting, removing or moving one shifts all that follow, and a
  // component built against the former order would call the wrong ones. A changed list needs a new
  // identifier.
  static constexpr IID iid = "{5DF7525C-5644-4CE0-9C4F-DB2B41FA9C3D}"_guid;

  // How many, and which. The first is the one that was chosen last.
  virtual HRESULT GetSelectionSerialItf(std::uint64_t* serial) const = 0;
  virtual HRESULT GetNumSelectedItf(std::size_t* count) const = 0;
  // The bool holds the answer, while the HRESULT tells whether there is one. "No" and "could not
  // be asked" are different outcomes, so check the result before reading the bool. Nothing here
  // promises that it is written when the call fails; give it a value beforehand.
  virtual HRESULT HasSelectionItf(bool* answer) const = 0;
  // When A is chosen and then B, this gives B. The questions below that speak of the first one go
  // by the same order, so their answers can change when the same objects are chosen in another
  // order.
  virtual HRESULT GetFirstSelectedItf(WNodeHandle* node) const = 0;
  // There is only something to name when at least two objects are selected.
  virtual HRESULT GetSecondSelectedItf(WNodeHandle* node) const = 0;
  // Spares the caller from fetching the node when its kind is all that matters. The numbers in
  // names such as IsPathType37SelectedItf can be compared with this value.
  virtual HRESULT GetPrimaryPathTypeItf(document::PathType* type) const = 0;
  virtual HRESULT GetSecondPathTypeItf(document::PathType* type) const = 0;
  virtual HRESULT GetSelectionBBoxItf(Rect* box) const = 0;
  virtual HRESULT GetSelectionCentreItf(Point* centre) const = 0;

  // Where the user works.
  virtual HRESULT DocumentHasPrintableContentItf(bool* answer) const = 0;
  virtual HRESULT IsEditingTextItf(bool* answer) const = 0;
  virtual HRESULT IsTextStreamBeingEditedItf(bool* answer) const = 0;
  virtual HRESULT IsEditingContainerContentsItf(bool* answer) const = 0;
  virtual HRESULT IsEditingRolloverItf(bool* answer) const = 0;
  virtual HRESULT IsSingleObjectInGroupItf(bool* answer) const = 0;
  virtual HRESULT IsSingleGroupedObjectDeleteableItf(bool* answer) const = 0;

  // What the first one is.
  virtual HRESULT IsFirstSelectedGroupItf(bool* answer) const = 0;
  virtual HRESULT IsFirstSelectedNormalObjectItf(bool* answer) const = 0;
  virtual HRESULT IsFirstSelectedControlLinkItf(bool* answer) const = 0;
  virtual HRESULT IsCloneMasterSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsDimensionTextSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsTextObjectNotEditableItf(bool* answer) const = 0;
  virtual HRESULT IsFittedTextSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsTextOnPathControlSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsConnectorLinkGroupSelectedItf(bool* answer) const = 0;
  // Looks at the first object only. With a rectangle chosen and then an ellipse, this is no and
  // IsEllipseSelectedItf is yes; HasSelectionItf alone does not tell which kind comes first.
  virtual HRESULT IsRectangleSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsEllipseSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsPolygonSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsPathType37SelectedItf(bool* answer) const = 0;
  virtual HRESULT IsRolloverSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsInsideRolloverItf(bool* answer) const = 0;
  virtual HRESULT IsRolloverWithoutActiveContentItf(bool* answer) const = 0;

  // What the only one is.
  virtual HRESULT IsSinglePlainObjectItf(bool* answer) const = 0;
  // Asks for a selection of exactly one object. A second one makes the answer no, even when the
  // connector is the first.
  virtual HRESULT IsSingleConnectorSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsSnapConnectLinkSelectedItf(bool* answer) const = 0;
  // Stricter than HasPathType32Itf further down. With one object of type 32 selected, both say
  // yes; with another object of a different type added, this says no and the other still says yes.
  virtual HRESULT IsPathType32SelectedItf(bool* answer) const = 0;
  virtual HRESULT IsFormObjectSelectedItf(bool* answer) const = 0;

  // Whether one of them is of a kind.
  virtual HRESULT HasArtisticTextItf(bool* answer) const = 0;
  virtual HRESULT HasControlLinkArtisticTextItf(bool* answer) const = 0;
  virtual HRESULT HasParagraphTextItf(bool* answer) const = 0;
  // Joins the questions for the two kinds of text, so that a caller has one result to check
  // instead of two.
  virtual HRESULT HasArtisticOrParagraphTextItf(bool* answer) const = 0;
  virtual HRESULT HasTextObjectSelectedItf(bool* answer) const = 0;
  virtual HRESULT HasFittedTextItf(bool* answer) const = 0;
  virtual HRESULT HasBitmapItf(bool* answer) const = 0;
  virtual HRESULT HasBitmapInGroupItf(bool* answer) const = 0;
  virtual HRESULT HasMaskedBitmapItf(bool* answer) const = 0;
  // The counterpart for bitmaps that follow a file, HasExternalBitmapItf, stands near the end of
  // the class. Bringing it up here would shift the methods between.
  virtual HRESULT HasInternalBitmapItf(bool* answer) const = 0;
  virtual HRESULT HasCroppableBitmapItf(bool* answer) const = 0;
  virtual HRESULT HasOleObjectItf(bool* answer) const = 0;
  virtual HRESULT HasLensObjectItf(bool* answer) const = 0;
  virtual HRESULT HasGroupItf(bool* answer) const = 0;
  virtual HRESULT HasUngroupableGroupItf(bool* answer) const = 0;
  virtual HRESULT HasLinkGroupItf(bool* answer) const = 0;
  virtual HRESULT HasControlLinkItf(bool* answer) const = 0;
  virtual HRESULT HasDimensionConnectedObjectItf(bool* answer) const = 0;
  virtual HRESULT HasConnectorItf(bool* answer) const = 0;
  virtual HRESULT HasConnectorLinkGroupItf(bool* answer) const = 0;
  virtual HRESULT HasInternetObjectItf(bool* answer) const = 0;
  virtual HRESULT HasNonTextInternetObjectItf(bool* answer) const = 0;
  virtual HRESULT Has3DObjectItf(bool* answer) const = 0;
  virtual HRESULT Has3DObjectDeepItf(bool* answer) const = 0;
  virtual HRESULT IsPathType27SelectedItf(bool* answer) const = 0;
  virtual HRESULT IsSymbolSelectionItf(bool* answer) const = 0;
  virtual HRESULT HasPathType22Itf(bool* answer) const = 0;
  virtual HRESULT HasPathType31Itf(bool* answer) const = 0;
  virtual HRESULT HasPathType32Itf(bool* answer) const = 0;
  // A question apart from HasPathType32Itf, so a caller that cares about objects inside groups as
  // well has to ask both.
  virtual HRESULT HasPathType32InGroupItf(bool* answer) const = 0;
  virtual HRESULT HasPathType35Itf(bool* answer) const = 0;

  // Whether all of them are; true of an empty selection too.
  virtual HRESULT AllPassObjectTestItf(bool* answer) const = 0;
  // On an empty selection this is yes while HasOleObjectItf is no. A caller that needs at least
  // one object, and all of them of this kind, must ask HasSelectionItf too.
  virtual HRESULT AllOleObjectsItf(bool* answer) const = 0;
  virtual HRESULT AllTreeNodeType4Itf(bool* answer) const = 0;

  // What bends them: 1 stands for envelopes, 2 for perspectives. Without "Any" the first one is
  // meant.
  virtual HRESULT HasNonLinearTransform1Itf(bool* answer) const = 0;
  // The 1 and 2 in these names number the kinds of bending, not values of document::PathType as
  // elsewhere in the class.
  virtual HRESULT HasNonLinearTransform2Itf(bool* answer) const = 0;
  virtual HRESULT HasNonLinearTransform1Or2Itf(bool* answer) const = 0;
  virtual HRESULT HasDistortionTransformItf(bool* answer) const = 0;
  // Differs from HasNonLinearTransform1Itf when the first object is plain and a later one has an
  // envelope: that one says no, this one says yes.
  virtual HRESULT AnyHasTransform1Itf(bool* answer) const = 0;
  virtual HRESULT AnyHasTransform2Itf(bool* answer) const = 0;
  virtual HRESULT AnyHasDistortionItf(bool* answer) const = 0;
  // Gives a node although its parameter is called answer, as it is in the yes-or-no questions
  // around it.
  virtual HRESULT GetFirstDistortedNodeItf(WNodeHandle* answer) const = 0;
  virtual HRESULT GetDistortionTypeItf(int* answer) const = 0;
  virtual HRESULT CanApplyEnvelopeItf(bool* answer) const = 0;
  // Clearing is asked for each kind of bending by itself; a yes for envelopes says nothing about
  // perspectives or distortions.
  virtual HRESULT CanClearTransform1Itf(bool* answer) const = 0;
  virtual HRESULT CanClearTransform2Itf(bool* answer) const = 0;
  virtual HRESULT CanClearDistortionItf(bool* answer) const = 0;

  // What can be done with them.
  virtual HRESULT CanLockSomeSelectedItf(bool* answer) const = 0;
  // Not the opposite of CanLockSomeSelectedItf. Both speak of some objects, so a selection that
  // mixes locked and unlocked ones can get yes twice, and one answer must not be derived from the
  // other.
  virtual HRESULT CanUnlockSomeSelectedItf(bool* answer) const = 0;
  virtual HRESULT HasValidContainerContentsItf(bool* answer) const = 0;
  virtual HRESULT CanExtractContainerContentsItf(bool* answer) const = 0;
  virtual HRESULT IsValidForTransparencyItf(bool* answer) const = 0;
  virtual HRESULT HasLensInSelectionItf(bool* answer) const = 0;
  virtual HRESULT IsValidForInternetPropertiesItf(bool* answer) const = 0;

  // Objects that belong together.
  virtual HRESULT GetPasteInsideContainerItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetSingleConnectorItf(WNodeHandle* node) const = 0;
  virtual HRESULT IsDimensionPairSelectedItf(bool* answer) const = 0;
  // This node and the next make sense only while IsDimensionPairSelectedItf says yes, so ask that
  // first.
  virtual HRESULT GetDimensionPairFirstItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetDimensionPairSecondItf(WNodeHandle* node) const = 0;
  virtual HRESULT IsFittedTextPairSelectedItf(bool* answer) const = 0;
  // The two halves of a fitted text pair come from separate calls: the path here, the text from
  // GetFittedTextNodeItf. Ask IsFittedTextPairSelectedItf before either.
  virtual HRESULT GetFittedTextPathItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetFittedTextNodeItf(WNodeHandle* node) const = 0;

  // The object whose fill and outline stand for the selection.
  virtual HRESULT HasFillInfoItf(bool* answer) const = 0;
  virtual HRESULT GetFillInfoNodeItf(WNodeHandle* node) const = 0;
  virtual HRESULT HasOutlineInfoItf(bool* answer) const = 0;
  // Fill and outline have their own nodes, which may be different objects. Don't take the node
  // from GetFillInfoNodeItf for the outline.
  virtual HRESULT GetOutlineSourceNodeItf(WNodeHandle* node) const = 0;

  // Whether the first one is an effect.
  virtual HRESULT IsBlendGroupSelectedItf(bool* answer) const = 0;
  // Yes for the effect itself. The object that it is made from is asked for with
  // IsExtrudeControlSelectedItf, and whether the whole selection belongs to one extrusion with
  // IsExtrudeSelectedItf.
  virtual HRESULT IsExtrudeGroupSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsLinkGroup15SelectedItf(bool* answer) const = 0;
  virtual HRESULT IsLinkGroup21SelectedItf(bool* answer) const = 0;
  virtual HRESULT IsExtrudeGroupOrLinkGroup21SelectedItf(bool* answer) const = 0;
  virtual HRESULT IsDropShadowGroupSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsLinkGroup28SelectedItf(bool* answer) const = 0;

  // Whether an effect is made from the first one, or from the second.
  virtual HRESULT IsBlendControlSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsExtrudeControlSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsBevelControlSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsExtrudeOrBevelControlSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsContourControlSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsShadowControlSelectedItf(bool* answer) const = 0;
  virtual HRESULT IsNMediaControlSelectedItf(bool* answer) const = 0;
  // Needed when the effect was chosen after its source: the source is then the second object, and
  // the questions about the first one miss it. Blends have no such question here.
  virtual HRESULT IsSecondExtrudeControlItf(bool* answer) const = 0;
  virtual HRESULT IsSecondBevelControlItf(bool* answer) const = 0;
  virtual HRESULT IsSecondExtrudeOrBevelControlItf(bool* answer) const = 0;
  virtual HRESULT IsSecondContourControlItf(bool* answer) const = 0;
  virtual HRESULT IsSecondShadowControlItf(bool* answer) const = 0;
  virtual HRESULT IsSecondNMediaControlItf(bool* answer) const = 0;

  // The effect to which all that is selected belongs, and what it is made from.
  virtual HRESULT IsBlendSelectedItf(bool* answer) const = 0;
  // A blend is made between two objects, so it has a start and an end where the other effects in
  // this group have a single control.
  virtual HRESULT HasBlendStartAndEndItf(bool* answer) const = 0;
  virtual HRESULT GetBlendGroupItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetBlendStartItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetBlendEndItf(WNodeHandle* node) const = 0;
  virtual HRESULT IsExtrudeSelectedItf(bool* answer) const = 0;
  virtual HRESULT GetExtrudeGroupItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetExtrudeControlItf(WNodeHandle* node) const = 0;
  // For contours, shadows and NMedia the opening question is named Valid, where blends and
  // extrusions have Selected. The place in the group is the same: ask it before fetching the group
  // or the control.
  virtual HRESULT IsContourGroupValidItf(bool* answer) const = 0;
  virtual HRESULT HasContourControlItf(bool* answer) const = 0;
  virtual HRESULT GetContourGroupItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetContourControlItf(WNodeHandle* node) const = 0;
  virtual HRESULT IsShadowValidItf(bool* answer) const = 0;
  virtual HRESULT GetShadowGroupItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetShadowControlItf(WNodeHandle* node) const = 0;
  virtual HRESULT IsNMediaValidItf(bool* answer) const = 0;
  virtual HRESULT GetNMediaGroupItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetNMediaControlItf(WNodeHandle* node) const = 0;

  // What more an effect is made from, and whether one could be copied to the selection or cloned.
  virtual HRESULT GetBlendEntryValueItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetExtrudeControlResultItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetExtrudeGroupResultItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetExtrudeSelectionResultItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetExtrudeControlOrGroupItf(WNodeHandle* node) const = 0;
  virtual HRESULT GetContourControlIfValidItf(WNodeHandle* node) const = 0;
  virtual HRESULT IsBlendLinkFlagSetItf(bool* answer) const = 0;
  virtual HRESULT IsBlendUnchangedItf(bool* answer) const = 0;
  virtual HRESULT HasMultipleTweensItf(bool* answer) const = 0;
  virtual HRESULT IsExtrudeControlValidItf(bool* answer) const = 0;
  virtual HRESULT IsExtrudeGroupValidItf(bool* answer) const = 0;
  // Blends, extrusions, contours and shadows each have this pair, Editable and NotCloneMaster;
  // NMedia has neither. The second is phrased as a denial, so yes means that the effect is not a
  // clone master.
  virtual HRESULT IsBlendEditableItf(bool* answer) const = 0;
  virtual HRESULT IsBlendNotCloneMasterItf(bool* answer) const = 0;
  virtual HRESULT IsExtrudeEditableItf(bool* answer) const = 0;
  virtual HRESULT IsExtrudeNotCloneMasterItf(bool* answer) const = 0;
  virtual HRESULT IsContourEditableItf(bool* answer) const = 0;
  virtual HRESULT IsContourNotCloneMasterItf(bool* answer) const = 0;
  virtual HRESULT IsShadowEditableItf(bool* answer) const = 0;
  virtual HRESULT IsShadowNotCloneMasterItf(bool* answer) const = 0;
  virtual HRESULT CanUseSymbolCommandItf(bool* answer) const = 0;
  virtual HRESULT CanUseSymbolCommandWithDistortionItf(bool* answer) const = 0;
  virtual HRESULT CanUseSymbolCommandOneDistortionTypeItf(bool* answer) const = 0;

  // Properties (PropertyRecords.h). A record is good until the next change.
  virtual HRESULT GetPropCommonItf(const WPropCommon** record) const = 0;
  // The caller passes the address of a pointer and gets a record that it neither owns nor may
  // write to. Copy the fields that are needed later before doing anything that changes the
  // drawing, since the pointer is not to be used after that.
  virtual HRESULT GetPropRectangleItf(const WPropRectangle** record) const = 0;
  virtual HRESULT GetPropDimensionItf(const WPropDimension** record) const = 0;
  virtual HRESULT GetPropConnectorItf(const WPropConnector** record) const = 0;
  virtual HRESULT GetPropFittedTextItf(const WPropFittedText** record) const = 0;
  virtual HRESULT GetPropTransparencyItf(const WPropTransparency** record) const = 0;
  virtual HRESULT GetPropOutlineItf(const WPropOutline** record) const = 0;
  virtual HRESULT GetPropPageSizeItf(const WPropPageSize** record) const = 0;
  virtual HRESULT GetPropTextItf(const TXT_Attributes** record) const = 0;
  virtual HRESULT GetPropConnectorLinesItf(const WPropConnectorLines** record) const = 0;
  virtual HRESULT GetPropLiveShapeItf(const WPropLiveShape** record) const = 0;
  virtual HRESULT GetPropMeshFillItf(const WPropMeshFill** record) const = 0;
  // From here on several records are aliases: this one is effects::Blend itself, so its fields are
  // found with the effects and not in a struct of the name WPropBlend.
  virtual HRESULT GetPropBlendItf(const WPropBlend** record) const = 0;
  virtual HRESULT GetPropDistortionItf(const WPropDistortion** record) const = 0;
  virtual HRESULT GetPropURLItf(const WPropURLInfo** record) const = 0;
  virtual HRESULT GetPropURLAltNameItf(const WPropURLAltName** record) const = 0;
  virtual HRESULT GetPropAnchorNameItf(const WPropAnchorName** record) const = 0;
  virtual HRESULT GetPropTargetFrameItf(const WPropTargetFrameInfo** record) const = 0;
  virtual HRESULT GetPropFormObjectItf(const WPropFormObject** record) const = 0;
  virtual HRESULT GetPropRolloverItf(const WPropROInfo** record) const = 0;
  virtual HRESULT GetPropDropShadowItf(const WPropDropShadow** record) const = 0;
  virtual HRESULT GetPropEnvelopeItf(const WPropEnvelope** record) const = 0;
  virtual HRESULT GetPropNMediaItf(const WPropNMedia** record) const = 0;

  // Whether the user could combine, weld, intersect or trim now, by the numbers of the commands.
  virtual HRESULT IsCommand33583EnabledItf(bool* answer) const = 0;
  // The numbers in this group have gaps: 33883 and 33884 have no question, so
  // IsCommand33885EnabledItf follows IsCommand33882EnabledItf. Don't work out a method's position
  // from the number of its command. An answer holds for the moment only and must be asked for
  // again before the command runs.
  virtual HRESULT IsCommand33877EnabledItf(bool* answer) const = 0;
  virtual HRESULT IsCommand33878EnabledItf(bool* answer) const = 0;
  virtual HRESULT IsCommand33879EnabledItf(bool* answer) const = 0;
  virtual HRESULT IsCommand33880EnabledItf(bool* answer) const = 0;
  virtual HRESULT IsCommand33881EnabledItf(bool* answer) const = 0;
  virtual HRESULT IsCommand33882EnabledItf(bool* answer) const = 0;
  virtual HRESULT IsCommand33885EnabledItf(bool* answer) const = 0;
  virtual HRESULT IsCommand33886EnabledItf(bool* answer) const = 0;
  virtual HRESULT IsCommand33887EnabledItf(bool* answer) const = 0;

  /// Whether the tool in use takes an object. E_NOINTERFACE, and yes, when it takes all.
  virtual HRESULT QueryActiveStateItf(WNodeHandle node, bool* isAccepted) const = 0;
  /// Selects all objects that can be edited now and that the tool takes; guidelines are none.
  virtual HRESULT PickSelectableObjectsItf() const = 0;
  // Changes the selection although it is const, as PickSelectableObjectsItf does: const covers
  // this object, not the drawing. Counts, nodes and records fetched before the call should be
  // fetched again.
  virtual HRESULT DeselectUnacceptedObjectsItf() const = 0;

  /// A bitmap that follows a file.
  virtual HRESULT HasExternalBitmapItf(bool* answer) const = 0;

  // Of an animation.
  virtual HRESULT CanInsertKeyFrameItf(bool* answer) const = 0;
  virtual HRESULT CanDeleteKeyFrameItf(bool* answer) const = 0;

 protected:
  // Keeps holders from deleting the object through this interface. It is counted, as all that
  // derives from IUnknown is, and a holder gives it back with Release.
  ~IDrawSelectionInfo() = default;
};
