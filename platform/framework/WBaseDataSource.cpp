/*
 * Keeps a getter and an optional setter for each name, so that values are asked for at each call
 * and never stored here.
 */
#include "framework/WBaseDataSource.h"

std::optional<WBaseDataSource::Value> WBaseDataSource::GetProperty(const std::string& name) const {
  const auto found = properties_.find(name);
  return found == properties_.end() ? std::nullopt : std::optional(found->second.get());
}

bool WBaseDataSource::SetProperty(const std::string& name, const Value& value) {
  const auto found = properties_.find(name);
  if (found == properties_.end() || !found->second.set) return false;
  // The present value tells the type: a string for an int property is refused before the setter
  // sees it.
  if (found->second.get().index() != value.index()) return false;
  found->second.set(value);
  return true;
}

void WBaseDataSource::addProperty(std::string name, std::function<Value()> get,
                                  std::function<void(const Value&)> set) {
  // A name that is added again replaces the earlier property.
  properties_[std::move(name)] = {std::move(get), std::move(set)};
}
