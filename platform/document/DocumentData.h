// What belongs to a document as a whole and is undone with it.
#pragma once

#include "document/NodeTypes.h"
#include "document/PageData.h"

namespace document {

struct DocumentData {
  NodeId activePage = noNode;
  NodeId activeLayer = noNode;
  /// What a new page gets.
  PageData newPage;
};

}  // namespace document
