#include "document/Node.h"

namespace document {

const std::string& Node::name() const {
  static const std::string none;
  return details ? details->name : none;
}

}  // namespace document
