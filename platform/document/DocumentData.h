// What belongs to a document as a whole and is undone with it.
#pragma once

#include <memory>
#include <string>

#include "document/NodeTypes.h"
#include "document/PageData.h"

class WStyleList;
namespace colour {
class Profile;
}
namespace styles {
class ColourStyles;
}

namespace document {

struct DocumentData {
  NodeId activePage = noNode;
  NodeId activeLayer = noNode;
  /// What a new page gets.
  PageData newPage;
  /// Neither of the two is null.
  std::shared_ptr<const WStyleList> styles;
  std::shared_ptr<const styles::ColourStyles> colourStyles;
  /// What the numbers of the drawing's colours mean; null for what the application says.
  std::shared_ptr<const colour::Profile> profile;
  /// What a newer version has stored with it.
  std::string unknown;
};

}  // namespace document
