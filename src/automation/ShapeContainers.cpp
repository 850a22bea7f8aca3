// Shapes lie in others, which show them within their outlines.
#include "document/OneStep.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/Rollovers.h"
#include "module/automation/coVGShape.h"
#include "module/docview/InsetraCommands.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

void ShapeMembers::placeInside(ComPtr<coVGShape> container, std::optional<bool> centres) {
  needHere(container.get());
  if (hasNothing()) return;
  const document::Nodes objects = subject();
  const PlaceInsideTarget target =
      GetPlaceInsideTargetOfRow(document(), container->target(), objects);
  if (target.answer != PlaceInsideTarget::Answer::accepted)
    com::fail(E_FAIL, texts::automationNoContainer);
  const bool areSelected = std::ranges::any_of(objects, &WNodeHandle::GetNodeSelected);
  need(PlaceInside({document(), objects}, target.container, centres));
  // Nobody can select what lies in there: the container stands for it.
  if (areSelected) selection::choose(document(), {target.container});
}

WNodeHandle ShapeMembers::container() const {
  const document::Version& version = document().version();
  const auto around = [&](const WNodeHandle& object) {
    return document::containerOf(version, *version.find(object.GetStaticID()));
  };
  const document::Nodes objects = subject();
  const document::Node* const container = around(objects.front());
  const bool isShared = std::ranges::all_of(
      objects, [&](const WNodeHandle& object) { return around(object) == container; });
  return container && isShared ? document().handle(*container) : WNodeHandle();
}

Result ShapeMembers::leaveContainer(const document::Nodes& objects) {
  const WNodeHandle container = this->container();
  const document::Version& version = document().version();
  const document::Node* const contents =
      document::contentsOf(version, *version.find(container.GetStaticID()));
  // A rollover has its other pictures left.
  const bool isRollover =
      document::shownStateOf(*version.find(container.GetStaticID())) != document::MouseState::none;
  const bool isEmptied = !isRollover && contents && contents->children.size() == objects.size() &&
                         std::ranges::all_of(objects, [&](const WNodeHandle& object) {
                           return version.find(object.GetStaticID())->parent == contents->id;
                         });
  return isEmptied ? LogInsetraExtract({document(), {}}, container).result()
                   : LogArrangeBeforeObject({document(), objects}, container);
}

void ShapeMembers::removeFromContainer(int levels) {
  const document::Nodes objects = subject();
  if (objects.empty() || levels < 0) return;
  const document::Version& version = document().version();
  int depth = 0;
  for (const document::Node* around = version.find(container().GetStaticID()); around;
       around = document::containerOf(version, *around))
    ++depth;
  if (depth == 0 || levels > depth) com::fail(E_FAIL, texts::automationNotInside);
  need(document::allOrNothing(document(), [&] {
    Result left;
    for (int i = 0; left && i < (levels == 0 ? depth : levels); ++i) left = leaveContainer(objects);
    return left;
  }));
}
