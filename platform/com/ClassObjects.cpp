#include "com/ClassObjects.h"

#include <algorithm>
#include <mutex>
#include <string>
#include <vector>

#include "base/Text.h"

namespace com {
namespace {

struct Entry {
  CLSID id;
  std::string name;
  std::shared_ptr<const Factory> factory;
};

struct Registry {
  std::mutex mutex;
  std::vector<Entry> entries;
};

Registry& registry() {
  // Registrations may be let go when the program's other statics are gone already.
  static auto* const registry = new Registry;
  return *registry;
}

template <class Wanted>
std::optional<Entry> latest(Wanted isWanted) {
  const std::lock_guard lock(registry().mutex);
  const auto& entries = registry().entries;
  const auto found = std::find_if(entries.rbegin(), entries.rend(), isWanted);
  return found == entries.rend() ? std::nullopt : std::optional(*found);
}

}  // namespace

ClassRegistration registerClass(const CLSID& id, std::string_view name, Factory factory) {
  const auto kept = std::make_shared<const Factory>(std::move(factory));
  const std::lock_guard lock(registry().mutex);
  registry().entries.push_back({id, std::string(name), kept});
  return {nullptr, [kept](void*) {
            const std::lock_guard lock(registry().mutex);
            std::erase_if(registry().entries,
                          [&](const auto& entry) { return entry.factory == kept; });
          }};
}

std::optional<CLSID> findClass(std::string_view name) {
  const auto entry = latest([&](const Entry& entry) {
    return !entry.name.empty() && equalsIgnoringCase(entry.name, name);
  });
  return entry ? std::optional(entry->id) : std::nullopt;
}

ComPtr<IUnknown> createObject(const CLSID& id) {
  const auto entry = latest([&](const Entry& entry) { return entry.id == id; });
  return entry ? (*entry->factory)() : ComPtr<IUnknown>();
}

}  // namespace com
