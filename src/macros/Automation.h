// What macros see of the program. The classes stand in the feature that offers them here, from its
// install(); without it macros run all the same.
#pragma once

#include <functional>

#include "com/Dispatch.h"
#include "com/Record.h"
#include "document/WNodeHandle.h"

class WVGDoc;
class WVGView;

namespace macros {

struct Automation {
  /// The one object for the program. Its members are known everywhere by their names alone.
  std::function<ComPtr<IDispatch>()> application;
  /// The same object each time, for as long as the drawing is open.
  std::function<ComPtr<IDispatch>(WVGDoc&)> documentOf;
  std::function<ComPtr<IDispatch>(WVGView&)> windowOf;
  /// A page, a layer or a shape.
  std::function<ComPtr<IDispatch>(WVGDoc&, WNodeHandle)> nodeOf;
  /// Types of values with fields, which macros declare variables of.
  std::vector<std::shared_ptr<const com::RecordType>> records{};
  /// Of which macros make objects with New.
  struct MadeClass {
    const com::Class& (*type)();
    ComPtr<IDispatch> (*make)();
  };
  std::vector<MadeClass> classes{};
  /// Of components, which macros can only name.
  std::function<std::vector<const com::Class*>()> classesOfComponents{};
  /// Chapters for the list of objects in the manual: names to choose by.
  std::function<std::string()> choices{};
};

Automation& automation();

}  // namespace macros
