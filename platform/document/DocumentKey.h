// What stands for a document in the handles that name its nodes. A key outlives its document, so
// that a handle can always ask whether the document is still open.
#pragma once

#include <atomic>
#include <mutex>
#include <thread>

#include "document/Version.h"

class ZAdadTransDoc;

namespace document {

class DocumentKey {
 public:
  static DocumentKey& create(ZAdadTransDoc& document);

  void close();
  /// Null when the document is closed.
  ZAdadTransDoc* document() const { return document_; }
  bool isOwnThread() const { return std::this_thread::get_id() == thread_; }

  /// For any thread. Of a closed document it holds no node.
  Version latest() const;
  void publish(const Version& version);

 private:
  std::atomic<ZAdadTransDoc*> document_ = nullptr;
  std::thread::id thread_;
  mutable std::mutex mutex_;
  Version latest_;
};

/// While it lives, handles asked in this thread answer from one version of their document. So the
/// same code serves the screen, saving and rendering in threads of their own.
class Reading {
 public:
  Reading(const DocumentKey& document, Version version)
      : document_(&document), version_(std::move(version)), outer_(innermost()) {
    innermost() = this;
  }
  ~Reading() { innermost() = outer_; }
  Reading(const Reading&) = delete;
  Reading& operator=(const Reading&) = delete;

  /// Null when this thread reads no special version of the document.
  static const Version* of(const DocumentKey* document) {
    const Reading* reading = innermost();
    while (reading && reading->document_ != document) reading = reading->outer_;
    return reading ? &reading->version_ : nullptr;
  }

 private:
  static Reading*& innermost() {
    thread_local Reading* innermost = nullptr;
    return innermost;
  }

  const DocumentKey* document_;
  Version version_;
  Reading* outer_;
};

}  // namespace document
