// What belongs to a document as a whole and is undone with it.
#pragma once

#include "document/NodeTypes.h"

namespace document {

struct DocumentData {
  NodeId activePage = noNode;
  NodeId activeLayer = noNode;
};

}  // namespace document
