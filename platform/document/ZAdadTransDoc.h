// A document: its present version, its history, its selection. It knows no window; whoever shows it
// listens to what changed and looks again.
//
// One thread works on a document, the one that made it. Others read `latest()`.
#pragma once

#include <memory>
#include <vector>

#include "base/Event.h"
#include "base/Result.h"
#include "document/Version.h"
#include "document/WNodeHandle.h"

class ZAdadTransDoc {
 public:
  ZAdadTransDoc();
  virtual ~ZAdadTransDoc();
  ZAdadTransDoc(const ZAdadTransDoc&) = delete;
  ZAdadTransDoc& operator=(const ZAdadTransDoc&) = delete;

  /// The document as it is now, for any thread.
  document::Version latest() const;

  WNodeHandle handle(document::NodeId id) const;
  WNodeHandle handle(const document::Node& node) const { return handle(node.id); }

 private:
  class Inside;
  std::unique_ptr<Inside> inside_;
};
