#include "module/docview/WDrawingInfo.h"

#include <algorithm>

#include "document/Bends.h"
#include "document/DocumentData.h"
#include "document/TextFrames.h"
#include "document/operations/Containers.h"

using document::Node;
using document::PathType;
using document::TreeNodeType;

namespace {

template <class Out>
HRESULT answer(Out* out, int value) {
  if (!out) return E_POINTER;
  *out = Out(value);
  return S_OK;
}

/// Whether somebody works in it or not: that must not change the counts.
bool isInSymbol(const document::Version& version, const Node& node) {
  for (const Node* at = version.parent(node); at; at = version.parent(*at)) {
    if (at->treeNodeType == TreeNodeType::symbolInstance) return true;
  }
  return false;
}

/// Whether what lies in a node, and is the same as before, now counts otherwise: on another page,
/// or no longer as part of a symbol.
bool countsOtherwise(const document::Version& before, const document::Version& after,
                     const document::Change& change) {
  if (!change.before || !change.after || change.after->children.isEmpty()) return false;
  const Node &a = *change.before, &b = *change.after;
  const auto isSymbol = [](const document::Version& version, const Node& node) {
    return node.treeNodeType == TreeNodeType::symbolInstance || isInSymbol(version, node);
  };
  const Node *from = before.pageOf(a), *to = after.pageOf(b);
  return isSymbol(before, a) != isSymbol(after, b) ||
         (from ? from->id : document::noNode) != (to ? to->id : document::noNode);
}

}  // namespace

void WDrawingInfo::Gather(const document::Version& version) {
  std::vector<document::Change> changes = diff(counted_, version);
  if (std::ranges::any_of(changes, [&](const document::Change& change) {
        return countsOtherwise(counted_, version, change);
      })) {
    for (const document::Change& old : diff(document::Version(), counted_)) {
      count(counted_, *old.after, -1);
    }
    changes = diff(document::Version(), version);
  }
  for (const document::Change& change : changes) {
    if (change.before) count(counted_, *change.before, -1);
    if (change.after) count(version, *change.after, 1);
  }
  counted_ = version;
  pages = int(version.find(document::pagesRoot)->children.size());
  editLevel = int(version.data().openContainers.size()) - 1;
  const Page own = onPage_[version.data().activePage];
  const Page shared = onPage_[document::masterPage];
  currentPage = {own.objects + shared.objects,           own.lenses + shared.lenses,
                 own.containers + shared.containers,     own.envelopes + shared.envelopes,
                 own.perspectives + shared.perspectives, own.distortions + shared.distortions};
}

void WDrawingInfo::count(const document::Version& version, const Node& node, int times) {
  if (isStructural(node.treeNodeType) || node.id == document::selector) return;
  const Node* page = version.pageOf(node);
  if (!page) {
    textsInSymbols += times * isText(node);
    return;
  }
  if (isInSymbol(version, node)) return;
  const bool isObject = node.treeNodeType == TreeNodeType::object ||
                        node.treeNodeType == TreeNodeType::symbolInstance;
  objects += times * isObject;
  lockedObjects += times * node.flags.isLockedItself;
  guidelines += times * (node.pathType == PathType::guideline);
  texts += times * isText(node);
  blends += times * (node.pathType == PathType::blend);
  extrusions += times * (node.pathType == PathType::extrude);
  contours += times * (node.pathType == PathType::contour);
  shadows += times * (node.pathType == PathType::dropShadow);

  Page& there = onPage_[page->id];
  there.objects += times * isObject;
  if (version.parent(node)->treeNodeType != TreeNodeType::layer) return;
  there.lenses += times * (node.details && node.details->lens);
  there.containers += times * (document::contentsOf(version, node) != nullptr);
  const auto countBent = [&](int& sum, document::EffectKind kind) {
    sum += times * (document::lastBend(node, kind) != nullptr);
  };
  countBent(there.envelopes, document::EffectKind::envelope);
  countBent(there.perspectives, document::EffectKind::perspective);
  countBent(there.distortions, document::EffectKind::distortion);
}

HRESULT WDrawingInfo::GetNumObjects(unsigned* count) {
  return answer(count, objects);
}

HRESULT WDrawingInfo::GetEditStackLevel(int* level) {
  return answer(level, editLevel);
}

HRESULT WDrawingInfo::GetNumObjectsOnCurrentPage(unsigned* count) {
  return answer(count, currentPage.objects);
}
