/*
 * Lets macros reach, open, close and empty a shape that holds others. Calls work on the document's
 * current version through the node this part is bound to, and the result of each change goes
 * through need(). Which containers are open is kept in the document and not here, so enter and
 * leave may be called on different objects for the same shape.
 */
#include "module/automation/special/coVGInsetra.h"

#include <algorithm>

#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/operations/Containers.h"
#include "module/automation/coVGPeer.h"
#include "module/automation/coVGShapeRange.h"
#include "module/automation/coVGShapes.h"
#include "module/automation/curves/CurvePart.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macro-text.h"

coVGInsetra::coVGInsetra(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
    : ShapePart(type(), std::move(drawing), node, [](const document::Node& each) {
        // Being able to hold objects is not enough: a shape without children does not qualify.
        return document::canHoldObjects(each) && each.children.size() > 0;
      }) {}

const document::Node& coVGInsetra::contents() const {
  const document::Node* const contents = document::contentsOf(document().version(), data());
  if (!contents) com::fail(E_FAIL, texts::automationNotContainer);
  return *contents;
}
ComPtr<coVGShapes> coVGInsetra::shapes() const {
  return makeCom<coVGShapes>(drawing(), document().handle(contents()));
}

bool coVGInsetra::isFollowed() const {
  return contentsFollow(node());
}
void coVGInsetra::setFollowed(bool on) const {
  need(setContentsFollow(subject(), on));
}

// contents() is called only for its error, so a shape without contents fails before any editing
// starts.
void coVGInsetra::enter() const {
  (void)contents();
  need(LogInsetraStartEdit(document(), node()));
}
void coVGInsetra::leave() const {
  // This is a copy, so the iterators below stay valid while each stop changes the document.
  const std::vector<document::NodeId> open = document().version().data().openContainers;
  const auto own = std::ranges::find(open, node().GetStaticID());
  if (own == open.end()) com::fail(E_FAIL, texts::automationNotOpen);
  need(document::allOrNothing(document(), [&] {
    Result left;
    // Stops once for this container and once for each listed after it: with A, B and C open,
    // leaving B takes two stops and A stays open. The first failure ends the loop and is what
    // allOrNothing gets.
    for (auto each = own; each != open.end() && left; ++each) left = LogInsetraStopEdit(document());
    return left;
  }));
}

ComPtr<coVGShapeRange> coVGInsetra::extract() const {
  // The members, and whether this shape lies in another container, are noted before the
  // extraction, because they are read from the structure that it changes.
  std::vector<document::NodeId> members;
  document().version().forEachChild(
      contents(), [&](const document::Node& member) { members.push_back(member.id); });
  const bool isInAnother = document::containerOf(document().version(), data());
  need(LogInsetraExtract({document(), {}}, node()).result());
  auto taken = makeCom<coVGShapeRange>(drawing(), std::move(members));
  // Members of a nested container would otherwise still belong to the outer one, so they are taken
  // out of that too.
  if (isInAnother) taken->removeFromContainer(0);
  return taken;
}

const com::Class& coVGInsetra::type() {
  using I = coVGInsetra;
  using com::property;
  static const com::Class type(
      "Insetra",
      {property("Application", &I::application, "", com::unchecked), property("Parent", &I::shape),
       property("Shapes", &I::shapes), property("AutoTransform", &I::isFollowed, &I::setFollowed),
       com::method("EnterEditMode", &I::enter), com::method("LeaveEditMode", &I::leave),
       com::method("ExtractShapes", &I::extract)});
  return type;
}
