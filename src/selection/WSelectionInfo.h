// What is selected in a drawing, and what the objects have in common. It is found out once for each
// change of the drawing or of the selection, when somebody asks; commands, bars and the status bar
// all read it here.
#pragma once

#include <map>
#include <optional>

#include "base/Event.h"
#include "document/Effect.h"
#include "module/selection/SelectionAnswers.h"
#include "module/selection/SelectionFacts.h"

class WVGDoc;

class WSelectionInfo final : public SelectionAnswers<WSelectionInfo> {
  using PathType = document::PathType;

 public:
  using Kind = selection::Kind;
  using Trait = selection::Trait;
  using Facts = selection::Facts;

  explicit WSelectionInfo(WVGDoc& document);

  const Facts& facts() const;
  void Invalidate() const;
  std::uint64_t GetSelectionSerial() const { return facts().number; }

  static Kind kindOf(const document::Node& node) { return selection::kindOf(node); }

  // How many, and which. The first is the one that was chosen last. Nodes are null when there are
  // not so many, and good until the next change.

  /// Without the locked ones.
  std::size_t GetNumSelected() const;
  bool HasSelection() const { return GetNumSelected() > 0; }
  const document::Node* first() const;
  const document::Node* second() const;
  /// The only object that is selected.
  const document::Node* single() const;
  WNodeHandle GetFirstSelected() const { return handleOf(first()); }
  WNodeHandle GetSecondSelected() const { return handleOf(second()); }
  /// Of the text that is being edited, or else of the first.
  PathType GetPrimaryPathType() const;
  PathType GetSecondPathType() const;
  const Rect& GetSelectionBBox() const { return facts().box; }
  /// About which it turns.
  Point GetSelectionCentre() const;

  // Where the user works.

  /// Whether a page shows something on a layer that is printed.
  bool DocumentHasPrintableContent() const;
  bool IsEditingText() const;
  /// Whether letters are selected in that text.
  bool IsTextStreamBeingEdited() const;
  bool IsEditingContainerContents() const;
  /// The innermost of what is open is a symbol.
  bool IsEditingSymbol() const;
  /// It is a rollover.
  bool IsEditingRollover() const;
  /// The first lies in a container that is not the one being edited.
  bool AreContentsSelected() const;
  bool IsSingleObjectInGroup() const;
  /// The parts of an effect or a dimension are not.
  bool IsSingleGroupedObjectDeleteable() const;

  // Locks.

  bool CanLockSomeSelected() const;
  bool CanUnlockSomeSelected() const { return facts().locked > 0; }
  /// Something is selected, and all of it is locked.
  bool AreAllLocked() const { return facts().count > 0 && GetNumSelected() == 0; }

  // Whether one of the selected objects is of a kind. facts().has() knows more.

  bool HasArtisticText() const { return facts().has(PathType::artisticText); }
  bool HasParagraphText() const { return facts().has(PathType::paragraphText); }
  bool HasArtisticOrParagraphText() const { return HasArtisticText() || HasParagraphText(); }
  bool HasControlLinkArtisticText() const { return facts().has(Trait::controlLinkArtisticText); }
  /// Not while all is locked.
  bool HasTextObjectSelected() const { return HasSelection() && HasArtisticOrParagraphText(); }
  bool HasFittedText() const { return facts().has(Trait::fittedText); }
  bool HasBitmap() const { return facts().has(PathType::bitmap); }
  bool HasBitmapInGroup() const;
  bool HasMaskedBitmap() const { return facts().has(Trait::maskedBitmap); }
  bool HasInternalBitmap() const { return facts().has(Trait::ownBitmap); }
  /// One that follows a file.
  bool HasExternalBitmap() const { return facts().has(Trait::linkedBitmap); }
  bool HasCroppableBitmap() const { return facts().has(Trait::croppableBitmap); }
  bool HasOleObject() const { return facts().has(PathType::embedded); }
  bool HasLensObject() const { return facts().has(Trait::lens); }
  bool HasGroup() const { return facts().has(Trait::group); }
  bool HasUngroupableGroup() const { return facts().has(Trait::ungroupableGroup); }
  bool HasLinkGroup() const { return facts().has(Trait::linkGroup); }
  bool HasControlLink() const { return facts().has(Trait::controlLink); }
  bool HasDimensionConnectedObject() const { return facts().has(Trait::dimensionConnected); }
  bool HasConnector() const { return facts().has(PathType::connector); }
  bool HasConnectorLinkGroup() const { return facts().has(Trait::tiedConnector); }
  bool HasGuideline() const { return facts().has(PathType::guideline); }
  bool HasInternetObject() const;
  bool HasNonTextInternetObject() const { return HasInternetObject(); }
  bool Has3DObject() const { return facts().has(PathType::object3D); }
  bool Has3DObjectDeep() const { return Has3DObject() || facts().hasInGroup(PathType::object3D); }
  bool IsPathType27Selected() const { return Has3DObject() || facts().has(PathType::filterObject); }
  bool IsSymbolSelection() const { return facts().has(Trait::symbol); }
  bool HasPathType22() const { return HasGuideline(); }
  /// In groups too.
  bool HasUnknownObject() const;
  bool HasMesh() const { return facts().has(PathType::mesh); }
  bool HasPathType32InGroup() const { return facts().hasInGroup(PathType::mesh); }
  bool HasSound() const { return facts().has(PathType::sound); }
  /// Sounds, and what a filter has left: they can be kept, but not worked on.
  bool HasForeignObject() const { return HasSound() || HasUnknownObject(); }

  // Whether all of them are; true of an empty selection too.

  bool AllPassObjectTest() const { return !facts().has(Trait::notPlainEditable); }
  bool AllOleObjects() const { return facts().areAll(PathType::embedded); }
  bool AllTreeNodeType4() const { return !facts().has(Trait::noSymbol); }

  // The first one.

  bool IsFirstSelectedGroup() const;
  bool IsFirstSelectedNormalObject() const {
    return HasSelection() && GetFirstSelected().IsNormalObject();
  }
  bool IsFirstSelectedControlLink() const;
  bool IsCloneMasterSelected() const;
  bool IsDimensionTextSelected() const;
  /// It is no text, or one that takes its words from an original.
  bool IsTextObjectNotEditable() const;
  bool IsFittedTextSelected() const;
  bool IsTextOnPathControlSelected() const;
  /// A connector with an end that is tied.
  bool IsConnectorLinkGroupSelected() const;
  bool IsRectangleSelected() const { return isFirst(PathType::rectangle); }
  bool IsEllipseSelected() const { return isFirst(PathType::ellipse); }
  bool IsPolygonSelected() const { return isFirst(PathType::polygon); }
  bool IsPathType37Selected() const { return isFirst(PathType::liveShape); }
  bool IsRolloverSelected() const;
  /// It lies in one.
  bool IsInsideRollover() const;
  /// Nothing is to be seen of it.
  bool IsRolloverWithoutActiveContent() const;
  /// The group of what the first one holds; none when it is no container.
  WNodeHandle GetPasteInsideContainer() const;

  // The only one.

  bool IsSinglePlainObject() const;
  bool IsSingleConnectorSelected() const { return single() && isFirst(PathType::connector); }
  WNodeHandle GetSingleConnector() const {
    return handleOf(IsSingleConnectorSelected() ? first() : nullptr);
  }
  bool IsSnapConnectLinkSelected() const { return single() && IsConnectorLinkGroupSelected(); }
  bool IsPathType32Selected() const { return single() && isFirst(PathType::mesh); }
  bool IsFormObjectSelected() const { return single() && isFirst(PathType::formObject); }

  // What bends them. Parts and macros count envelopes as 1 and perspectives as 2.

  bool HasNonLinearTransform1() const { return isFirstBentBy(document::EffectKind::envelope); }
  bool HasNonLinearTransform2() const { return isFirstBentBy(document::EffectKind::perspective); }
  bool HasNonLinearTransform1Or2() const {
    return HasNonLinearTransform1() || HasNonLinearTransform2();
  }
  bool HasDistortionTransform() const { return isFirstBentBy(document::EffectKind::distortion); }
  bool AnyHasTransform1() const { return bool(firstBentBy(document::EffectKind::envelope)); }
  bool AnyHasTransform2() const { return bool(firstBentBy(document::EffectKind::perspective)); }
  bool AnyHasDistortion() const { return bool(GetFirstDistortedNode()); }
  WNodeHandle GetFirstDistortedNode() const {
    return firstBentBy(document::EffectKind::distortion);
  }
  /// The number of its kind; 0 when none is distorted.
  int GetDistortionType() const;
  bool CanApplyEnvelope() const;
  bool CanClearTransform1() const { return canClear(document::EffectKind::envelope); }
  bool CanClearTransform2() const { return canClear(document::EffectKind::perspective); }
  bool CanClearDistortion() const { return canClear(document::EffectKind::distortion); }

  /// Plain shapes, groups and texts, which may be distorted already.
  bool CanUseSymbolCommand() const;
  bool CanUseSymbolCommandWithDistortion() const {
    return AnyHasDistortion() && CanUseSymbolCommand();
  }
  /// All that are distorted are so in the same way.
  bool CanUseSymbolCommandOneDistortionType() const;

  // What can be done with them. SelectionQuestions.h knows more.

  /// Whether they could lie in a container.
  bool HasValidContainerContents() const;
  bool CanExtractContainerContents() const;
  bool IsValidForTransparency() const;
  bool HasLensInSelection() const { return IsValidForTransparency() && HasLensObject(); }
  /// Web pages can link them and link to them.
  bool IsValidForInternetProperties() const;
  /// For the commands that weld, trim and intersect: found out once for each.
  bool CanShape(unsigned command) const;
  /// As the menus have it.
  bool IsCommandEnabled(unsigned command) const;

  // The object whose fill and outline stand for the selection: the first one, or its first member.

  WNodeHandle GetFillInfoNode() const;
  bool HasFillInfo() const { return bool(GetFillInfoNode()); }
  WNodeHandle GetOutlineSourceNode() const { return GetFillInfoNode(); }
  bool HasOutlineInfo() const { return HasFillInfo(); }

  // Objects that belong together. Either may be selected alone, or both.

  struct Pair {
    /// The effect, the dimension or the text.
    WNodeHandle follower;
    /// What it is made from, measures or runs along.
    WNodeHandle control;

    explicit operator bool() const { return bool(follower); }
  };
  /// Both must be selected.
  Pair GetDimensionPair() const;
  /// A connector and one of the objects that it joins.
  Pair GetConnectorPair() const;
  bool IsDimensionPairSelected() const { return bool(GetDimensionPair()); }
  WNodeHandle GetDimensionPairFirst() const { return GetDimensionPair().control; }
  WNodeHandle GetDimensionPairSecond() const { return GetDimensionPair().follower; }
  /// The text must be selected.
  Pair GetFittedTextPair() const;
  bool IsFittedTextPairSelected() const { return bool(GetFittedTextPair()); }
  WNodeHandle GetFittedTextNode() const { return GetFittedTextPair().follower; }
  WNodeHandle GetFittedTextPath() const { return GetFittedTextPair().control; }
  /// None for a clone of an effect, which cannot be changed, and when other objects are selected
  /// too.
  Pair GetEffect(PathType kind) const;
  WNodeHandle GetBlendGroup() const { return GetEffect(PathType::blend).follower; }
  WNodeHandle GetBlendStart() const { return GetEffect(PathType::blend).control; }
  WNodeHandle GetBlendEnd() const;
  bool IsBlendSelected() const { return bool(GetBlendGroup()); }
  bool HasBlendStartAndEnd() const { return GetBlendStart() && GetBlendEnd(); }
  /// The path that it runs along.
  WNodeHandle GetBlendEntryValue() const;
  /// Whether its steps are frames of an animation.
  bool IsBlendLinkFlagSet() const;
  /// In the frame that the user looks at.
  bool CanInsertKeyFrame() const;
  bool CanDeleteKeyFrame() const;
  bool HasMultipleTweens() const;
  /// Two shapes that no blend joins yet.
  bool IsBlendUnchanged() const;
  WNodeHandle GetExtrudeGroup() const { return GetEffect(PathType::extrude).follower; }
  WNodeHandle GetExtrudeControl() const { return GetEffect(PathType::extrude).control; }
  bool IsExtrudeSelected() const { return bool(GetExtrudeGroup()); }
  bool IsExtrudeGroupValid() const { return bool(GetExtrudeGroup()); }
  bool IsExtrudeControlValid() const { return bool(GetExtrudeControl()); }
  WNodeHandle GetExtrudeGroupResult() const { return GetExtrudeGroup(); }
  WNodeHandle GetExtrudeControlResult() const { return GetExtrudeControl(); }
  /// The extrusion, whichever of both is selected.
  WNodeHandle GetExtrudeSelectionResult() const { return GetExtrudeGroup(); }
  WNodeHandle GetExtrudeControlOrGroup() const {
    return IsExtrudeControlValid() ? GetExtrudeControl() : GetExtrudeGroup();
  }
  WNodeHandle GetContourGroup() const { return GetEffect(PathType::contour).follower; }
  WNodeHandle GetContourControl() const { return GetEffect(PathType::contour).control; }
  bool IsContourGroupValid() const { return bool(GetContourGroup()); }
  bool HasContourControl() const { return bool(GetContourControl()); }
  /// A shape that has no contour yet, but could.
  WNodeHandle GetContourControlIfValid() const;
  WNodeHandle GetShadowGroup() const { return GetEffect(PathType::dropShadow).follower; }
  WNodeHandle GetShadowControl() const { return GetEffect(PathType::dropShadow).control; }
  bool IsShadowValid() const { return bool(GetShadowGroup()); }
  WNodeHandle GetNMediaGroup() const { return GetEffect(PathType::artisticMedia).follower; }
  WNodeHandle GetNMediaControl() const { return GetEffect(PathType::artisticMedia).control; }
  bool IsNMediaValid() const { return bool(GetNMediaGroup()); }

  // Whether the effect of another object could be copied to the selection, or even cloned: a clone
  // keeps what its original has, and an original can't become a clone.

  bool IsBlendEditable() const { return canTakeEffect(PathType::blend); }
  bool IsExtrudeEditable() const { return canTakeEffect(PathType::extrude); }
  bool IsContourEditable() const { return canTakeEffect(PathType::contour); }
  bool IsShadowEditable() const { return canTakeEffect(PathType::dropShadow); }
  bool IsBlendNotCloneMaster() const { return canCloneEffect(PathType::blend); }
  bool IsExtrudeNotCloneMaster() const { return canCloneEffect(PathType::extrude); }
  bool IsContourNotCloneMaster() const { return canCloneEffect(PathType::contour); }
  bool IsShadowNotCloneMaster() const { return canCloneEffect(PathType::dropShadow); }

  // Whether the first one is an effect.

  bool IsBlendGroupSelected() const { return isFirst(PathType::blend); }
  bool IsExtrudeGroupSelected() const { return isFirst(PathType::extrude); }
  bool IsLinkGroup15Selected() const { return isFirst(PathType::contour); }
  bool IsLinkGroup21Selected() const { return isFirst(PathType::bevel); }
  bool IsExtrudeGroupOrLinkGroup21Selected() const {
    return IsExtrudeGroupSelected() || IsLinkGroup21Selected();
  }
  bool IsDropShadowGroupSelected() const { return isFirst(PathType::dropShadow); }
  bool IsLinkGroup28Selected() const { return isFirst(PathType::artisticMedia); }

  // Whether an effect is made from the first one, or from the second.

  bool IsBlendControlSelected() const { return controls(first(), PathType::blend); }
  bool IsExtrudeControlSelected() const { return controls(first(), PathType::extrude); }
  bool IsBevelControlSelected() const { return controls(first(), PathType::bevel); }
  bool IsContourControlSelected() const { return controls(first(), PathType::contour); }
  bool IsShadowControlSelected() const { return controls(first(), PathType::dropShadow); }
  bool IsNMediaControlSelected() const { return controls(first(), PathType::artisticMedia); }
  bool IsExtrudeOrBevelControlSelected() const {
    return IsExtrudeControlSelected() || IsBevelControlSelected();
  }
  bool IsSecondExtrudeControl() const { return controls(second(), PathType::extrude); }
  bool IsSecondBevelControl() const { return controls(second(), PathType::bevel); }
  bool IsSecondContourControl() const { return controls(second(), PathType::contour); }
  bool IsSecondShadowControl() const { return controls(second(), PathType::dropShadow); }
  bool IsSecondNMediaControl() const { return controls(second(), PathType::artisticMedia); }
  bool IsSecondExtrudeOrBevelControl() const {
    return IsSecondExtrudeControl() || IsSecondBevelControl();
  }

  // Properties (application/PropertyRecords.h), good until the next change. A record is empty where
  // the selection has nothing of its kind.

  const WPropCommon& GetPropCommon() const;
  const WPropRectangle& GetPropRectangle() const;
  const WPropDimension& GetPropDimension() const;
  const WPropConnector& GetPropConnector() const;
  const WPropConnectorLines& GetPropConnectorLines() const;
  const WPropLiveShape& GetPropLiveShape() const;
  const WPropMeshFill& GetPropMeshFill() const;
  const WPropBlend& GetPropBlend() const;
  const WPropDistortion& GetPropDistortion() const;
  const WPropDropShadow& GetPropDropShadow() const;
  const WPropEnvelope& GetPropEnvelope() const;
  const WPropNMedia& GetPropNMedia() const;
  const WPropTransparency& GetPropTransparency() const;
  const WPropOutline& GetPropOutline() const;
  const WPropFittedText& GetPropFittedText() const;
  const WPropPageSize& GetPropPageSize() const;
  const WPropURLInfo& GetPropURL() const;
  const WPropURLAltName& GetPropURLAltName() const;
  const WPropAnchorName& GetPropAnchorName() const;
  const WPropTargetFrameInfo& GetPropTargetFrame() const;
  const WPropFormObject& GetPropFormObject() const;
  /// Of the one that is being edited, or else of the first object.
  const WPropROInfo& GetPropRollover() const;
  /// What the selected texts, or the selected letters of the one being edited, have in common.
  const TXT_Attributes& GetPropText() const;

  HRESULT QueryActiveStateItf(WNodeHandle node, bool* isAccepted) const override;
  HRESULT PickSelectableObjectsItf() const override;
  HRESULT DeselectUnacceptedObjectsItf() const override;

 private:
  bool isFirstBentBy(document::EffectKind kind) const;
  WNodeHandle firstBentBy(document::EffectKind kind) const;
  bool canClear(document::EffectKind kind) const;
  bool canTakeEffect(PathType kind) const;
  bool canCloneEffect(PathType kind) const;
  friend SelectionAnswers;
  struct Records;

  ~WSelectionInfo() override;

  const document::Version& version() const;
  WNodeHandle handleOf(const document::Node* node) const;
  bool isFirst(PathType type) const;
  bool controls(const document::Node* node, PathType kind) const;
  bool isClosed() const;
  /// What rests on the text that is being edited too.
  void forgetAnswers() const;
  template <class Record>
  const Record& kept(auto fill) const;

  WVGDoc& document_;
  /// Outlives the document, and tells whether that is still there.
  const document::DocumentKey& key_;
  mutable std::optional<Facts> facts_;
  /// That of a single object, once somebody has asked.
  mutable std::optional<std::optional<Point>> ownCentre_;
  mutable std::shared_ptr<Records> records_;
  mutable std::map<unsigned, bool> shapings_;
  Subscription documentChanged_;
  Subscription selectionChanged_;
  Subscription centreMoved_;
  Subscription caretMoved_;
};
