// What is selected in a drawing, and what the objects have in common. It is found out once for each
// change of the drawing or of the selection, when somebody asks; commands, bars and the status bar
// all read it here.
#pragma once

#include <optional>

#include "application/IDrawSelectionInfo.h"
#include "base/Event.h"
#include "module/selection/SelectionFacts.h"

class TXT_Attributes;
class WVGDoc;

class WSelectionInfo final : public Implements<IDrawSelectionInfo> {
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

  bool IsEditingText() const;
  /// Whether letters are selected in that text.
  bool IsTextStreamBeingEdited() const;
  bool IsEditingContainerContents() const;
  /// The first lies in a container that is not the one being edited.
  bool AreContentsSelected() const;
  bool IsSingleObjectInGroup() const;

  // Locks.

  bool CanLockSomeSelected() const;
  bool CanUnlockSomeSelected() const { return facts().locked > 0; }
  /// Something is selected, and all of it is locked.
  bool AreAllLocked() const { return facts().count > 0 && GetNumSelected() == 0; }

  // Whether one of the selected objects is of a kind. facts().has() knows more.

  bool HasArtisticText() const { return facts().has(PathType::artisticText); }
  bool HasParagraphText() const { return facts().has(PathType::paragraphText); }
  bool HasArtisticOrParagraphText() const { return HasArtisticText() || HasParagraphText(); }
  bool HasFittedText() const { return facts().has(Trait::fittedText); }
  bool HasBitmap() const { return facts().has(PathType::bitmap); }
  bool HasBitmapInGroup() const;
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
  bool Has3DObjectDeep() const;
  /// Sounds, and what a filter has left: they can be kept, but not worked on.
  bool HasForeignObject() const;
  bool AllPassObjectTest() const { return !facts().has(Trait::notPlainEditable); }

  // The first one.

  bool IsFirstSelectedGroup() const;
  bool IsFirstSelectedControlLink() const;
  bool IsDimensionTextSelected() const;
  bool IsFittedTextSelected() const;
  bool IsRectangleSelected() const { return isFirst(PathType::rectangle); }
  bool IsEllipseSelected() const { return isFirst(PathType::ellipse); }
  bool IsPolygonSelected() const { return isFirst(PathType::polygon); }
  bool IsSingleConnectorSelected() const { return single() && isFirst(PathType::connector); }
  bool IsSinglePlainObject() const;
  /// The group of what the first one holds; none when it is no container.
  WNodeHandle GetPasteInsideContainer() const;

  // Objects that belong together. Either may be selected alone, or both.

  struct Pair {
    /// The effect, the dimension or the text.
    WNodeHandle follower;
    /// What it is made from, measures or runs along.
    WNodeHandle control;

    explicit operator bool() const { return bool(follower); }
  };
  /// None for a clone of an effect, which cannot be changed, and when other objects are selected
  /// too.
  Pair GetEffect(PathType kind) const;
  bool IsBlendSelected() const { return bool(GetEffect(PathType::blend)); }
  bool IsExtrudeSelected() const { return bool(GetEffect(PathType::extrude)); }
  bool IsContourGroupValid() const { return bool(GetEffect(PathType::contour)); }
  bool IsShadowValid() const { return bool(GetEffect(PathType::dropShadow)); }
  /// Both must be selected.
  Pair GetDimensionPair() const;
  bool IsDimensionPairSelected() const { return bool(GetDimensionPair()); }
  /// The text must be selected.
  Pair GetFittedTextPair() const;
  bool IsFittedTextPairSelected() const { return bool(GetFittedTextPair()); }

  /// What the selected texts, or the selected letters of the one being edited, have in common.
  const TXT_Attributes& GetPropText() const;

  HRESULT GetSelectionSerialItf(std::uint64_t* serial) const override;
  HRESULT GetNumSelectedItf(std::size_t* count) const override;
  HRESULT GetFirstSelectedItf(WNodeHandle* node) const override;
  HRESULT GetSecondSelectedItf(WNodeHandle* node) const override;
  HRESULT GetPrimaryPathTypeItf(PathType* type) const override;
  HRESULT GetSelectionBBoxItf(Rect* box) const override;
  HRESULT GetSelectionCentreItf(Point* centre) const override;
  HRESULT QueryActiveStateItf(WNodeHandle node, bool* isAccepted) const override;
  HRESULT PickSelectableObjectsItf() const override;
  HRESULT DeselectUnacceptedObjectsItf() const override;

 private:
  ~WSelectionInfo() override;

  const document::Version& version() const;
  WNodeHandle handleOf(const document::Node* node) const;
  bool isFirst(PathType type) const;
  bool isClosed() const;
  template <class Value, class Ask>
  HRESULT answer(Value* out, Ask ask) const;

  WVGDoc& document_;
  /// Outlives the document, and tells whether that is still there.
  const document::DocumentKey& key_;
  mutable std::optional<Facts> facts_;
  mutable std::shared_ptr<const TXT_Attributes> text_;
  Subscription documentChanged_;
  Subscription selectionChanged_;
  Subscription caretMoved_;
};
