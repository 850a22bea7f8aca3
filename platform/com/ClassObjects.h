// Classes that are made by their identity or name instead of by their C++ type, within this
// process.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string_view>

#include "com/Unknown.h"

namespace com {

/// Makes an object; empty when it can't.
using Factory = std::function<ComPtr<IUnknown>()>;

/// Keeps a class known for as long as it lives.
using ClassRegistration = std::shared_ptr<void>;

/// `name` is what macros make objects by, such as "NubixPELITREX.Application"; it may be empty. A
/// class registered twice is made by its latest factory. All of this can be called by any thread.
[[nodiscard]] ClassRegistration registerClass(const CLSID& id, std::string_view name,
                                              Factory factory);

/// Names are the same in upper and lower case.
std::optional<CLSID> findClass(std::string_view name);

ComPtr<IUnknown> createObject(const CLSID& id);

/// Empty when the class is not known or has no such interface.
template <class Interface>
ComPtr<Interface> createObject(const CLSID& id) {
  return createObject(id).template as<Interface>();
}

}  // namespace com
