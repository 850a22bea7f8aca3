// What web pages know of objects beside the address that they lead to: their names, the frame in
// which a link opens, and the layer for what stays more than a picture there.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "document/operations/Layers.h"

struct TARGETFRAMEINFO {
  /// The browser's window or frame in which the link opens; empty for that of the page.
  std::string frame{};
  /// The browser shows it while the pointer rests on the link.
  std::string comment{};

  friend bool operator==(const TARGETFRAMEINFO&, const TARGETFRAMEINFO&) = default;
};

/// What bars show of a control of a web form.
struct FORMOBJECTINFO {
  /// The numbers stand in files.
  int kind = 0;
  std::string name{};
  std::string value{};
};

/// What is not set stays as it is.
struct IDrawTargetFrameUpdateData {
  static constexpr IID iid = "{B1F5AD5C-2DB0-11D4-B6F2-009027912CDC}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::targetFrame};
  std::optional<std::string> frame{};
  std::optional<std::string> comment{};
};

struct IDrawAnchorNameUpdateData {
  static constexpr IID iid = "{72577C11-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::bookmark};
  /// Empty takes the name away.
  std::string name{};
};

Result LogTargetFrameUpdate(const document::Subject& objects, IDrawTargetFrameUpdateData change);
/// By which links lead to the object. Of several objects the first gets it, and no two of a drawing
/// share one.
Result LogAnchorNameUpdate(const document::Subject& object, std::string name);
/// The layer for what stays text, or a control, on web pages. A drawing has one at most: then that
/// is answered.
Outcome<WNodeHandle> LogLayerCreateHtml(const document::Subject& document, std::string name,
                                        const colour::Colour& colour);
/// Onto that layer, each on its page.
Result LogMoveOnHtml(const document::Subject& objects);

namespace document {

struct Work;

TARGETFRAMEINFO targetFrameOf(const Node& node);

/// Says nothing of other objects.
FORMOBJECTINFO formObjectOf(const Node& node);

/// On that page; null when the drawing has none.
const Node* webLayerOf(const Version& version, const Node& page);

/// All objects that have a name for links, in the order of their pages, and on each page from the
/// front to the back. Those of all pages come first.
std::vector<const Node*> anchorsOf(const Version& version);

}  // namespace document
namespace document::operations {

Result updateTargetFrame(Work& work, IDrawTargetFrameUpdateData& data);
Result updateAnchorName(Work& work, IDrawAnchorNameUpdateData& data);
Result createWebLayer(Work& work, IDrawLayerCreateData& data);
Result moveToWebLayer(Work& work);

}  // namespace document::operations
