// Operations on layers. Each page has a node for every layer; unless an operation is told to keep
// to one page, it changes all nodes of the layer.
#pragma once

#include "colour/Colour.h"
#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"

struct IDrawLayerCreateData {
  static constexpr IID iid = "{FB1BC65D-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::createLayer,
                                                       document::Operation::createWebLayer};
  /// Another one with this name makes a number follow it.
  std::string name{};
  colour::Colour colour = colour::Colour::rgb(0, 0, 0);
  bool isVisible = true;
  bool isPrintable = true;
  bool isEditable = true;
  bool isMaster = false;
  /// Given back. It is the active layer now.
  WNodeHandle layer{};
};

struct IDrawLayerDeleteData {
  static constexpr IID iid = "{FB1BC65C-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::deleteLayers};
  document::Nodes layers{};
};

/// What is not set stays as it is.
struct IDrawLayerEditData {
  static constexpr IID iid = "{FB1BC65F-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::editLayer};
  document::Nodes layers{};
  std::optional<colour::Colour> colour{};
  std::optional<std::string> name{};
  std::optional<bool> isVisible{};
  std::optional<bool> isPrintable{};
  std::optional<bool> isEditable{};
  std::optional<bool> overridesColour{};
  std::optional<bool> isMaster{};
  bool onThisPageOnly = false;
};

struct IDrawLayerMoveData {
  static constexpr IID iid = "{FB1BC659-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::moveLayer};
  WNodeHandle reference{};
  WNodeHandle layer{};
  bool isAbove = true;
};

struct IDrawLayerStateData {
  static constexpr IID iid = "{FB1BC661-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {
      document::Operation::showLayer, document::Operation::printLayer,
      document::Operation::lockLayer, document::Operation::showLayerOnAllPages};
  enum Kind : int { visible = 1100, printable, editable, master };

  WNodeHandle layer{};
  Kind kind = visible;
  bool state = true;
  bool onThisPageOnly = false;
};

struct IDrawLayerColorData {
  static constexpr IID iid = "{FB1BC662-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::colourLayer};
  WNodeHandle layer{};
  colour::Colour colour{};
};

/// Of layers, pages and objects.
struct IDrawLayerRenameData {
  static constexpr IID iid = "{FB1BC65E-DFC8-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::rename};
  WNodeHandle node{};
  std::string name{};
};

Outcome<WNodeHandle> LogLayerCreate(const document::Subject& document, IDrawLayerCreateData data);
Result LogLayerDelete(const document::Subject& document, document::Nodes layers);
Result LogLayerEdit(const document::Subject& document, IDrawLayerEditData data);
Result LogLayerMove(const document::Subject& document, WNodeHandle reference, WNodeHandle layer,
                    bool isAbove);
/// Visible, printable, editable, shown on all pages.
Result LogLayerVisible(const document::Subject& document, WNodeHandle layer, bool state,
                       bool onThisPageOnly = false);
Result LogLayerPrintable(const document::Subject& document, WNodeHandle layer, bool state,
                         bool onThisPageOnly = false);
Result LogLayerEditable(const document::Subject& document, WNodeHandle layer, bool state,
                        bool onThisPageOnly = false);
Result LogLayerOnAllPages(const document::Subject& document, WNodeHandle layer, bool state);
Result LogLayerColor(const document::Subject& document, WNodeHandle layer,
                     const colour::Colour& colour);
Result LogLayerRename(const document::Subject& document, WNodeHandle node, std::string name);
/// Switches between editing the active layer alone and all of them.
Result LogLayerMulti(const document::Subject& document);

namespace document {
struct Work;
}
namespace document::operations {

Result createLayer(Work& work, IDrawLayerCreateData& data);
Result deleteLayers(Work& work, IDrawLayerDeleteData& data);
Result editLayers(Work& work, IDrawLayerEditData& data);
Result moveLayer(Work& work, IDrawLayerMoveData& data);
Result setLayerState(Work& work, IDrawLayerStateData& data);
Result colourLayer(Work& work, IDrawLayerColorData& data);
Result rename(Work& work, IDrawLayerRenameData& data);
Result editAllLayers(Work& work);

}  // namespace document::operations
