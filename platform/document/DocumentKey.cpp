#include "document/DocumentKey.h"

#include <deque>

namespace document {

DocumentKey& DocumentKey::create(ZAdadTransDoc& document) {
  // Never emptied: a few words for each document opened, against handles that point nowhere.
  static auto& keys = *new std::deque<DocumentKey>;
  static std::mutex mutex;
  const std::lock_guard lock(mutex);
  DocumentKey& key = keys.emplace_back();
  key.thread_ = std::this_thread::get_id();
  key.document_ = &document;
  return key;
}

void DocumentKey::close() {
  document_ = nullptr;
  publish({});
}

Version DocumentKey::latest() const {
  const std::lock_guard lock(mutex_);
  return latest_;
}

void DocumentKey::publish(const Version& version) {
  Version old = version;
  const std::lock_guard lock(mutex_);
  std::swap(latest_, old);
}

}  // namespace document
