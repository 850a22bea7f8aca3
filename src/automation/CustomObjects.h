// What components do with the shapes and effects that they have made.
#pragma once

#include "com/plugins/INubixCmn_Component.h"
#include "module/app/ComponentObjects.h"

class coVGShape;

namespace ofComponents {

/// Null when it is none, or the component is not installed.
IDrawComponentAutomation* findMaker(Kind kind, const document::Node& node);
/// Fails in both cases.
IDrawComponentAutomation& makerOf(Kind kind, const document::Node& node);

using Find = int (IDrawComponentAutomation::*)(std::string_view name) const;
struct Found {
  IDrawComponentAutomation& component;
  int number;
};
/// The first component that knows the name; fails when there is none.
Found find(unsigned offer, Find ask, const std::string& name);

/// What a component gave back, from now on its own. Fails for what is no shape.
ComPtr<coVGShape> taken(Kind kind, const IDrawComponentAutomation& maker,
                        const ComPtr<IDispatch>& made);

}  // namespace ofComponents
