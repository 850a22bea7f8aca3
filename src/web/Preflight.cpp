#include "module/web/Preflight.h"

#include <algorithm>
#include <filesystem>
#include <functional>
#include <set>

#include "base/Text.h"
#include "document/PageData.h"
#include "document/PictureLinks.h"
#include "document/Reach.h"
#include "document/TextFrames.h"
#include "document/TimeLine.h"
#include "document/Within.h"
#include "document/operations/Rollovers.h"
#include "document/operations/WebAddresses.h"
#include "module/web/ActiveObject.h"
#include "module/web/ApartObjects.h"
#include "module/web/FormField.h"
#include "module/web/PageLinks.h"
#include "text/Layout.h"

namespace web {

namespace {

using document::Bar;
using document::Node;
using document::PathType;
using document::Version;
using Level = Problem::Level;

/// It stands first.
constexpr int deadLinks = 1;

class Search {
 public:
  explicit Search(const Publication& publication)
      : publication_(publication), version_(publication.seen.version()), links_(publication) {}

  std::vector<Problem> run() {
    for (const PageToPublish& wanted : publication_.pages) {
      const Node* const page = version_.find(wanted.page);
      // What is less than a pixel shows nowhere.
      const Rect paper =
          page->details->page->area().grown(unitsPerInch / publication_.settings.dotsPerInch);
      const PagePixels pixels = pixelsOf(publication_, *page);
      apart_ = objectsOn(publication_, *page, pixels.toPixels, pixels.size).ids();
      version_.forEachChild(*page, [&](const Node& layer) {
        const bool isForObjects =
            layer.pathType == PathType::none || layer.pathType == PathType::webLayer;
        if (isForObjects && !version_.isShown(layer)) add(12, Level::note, layer);
      });
      std::vector<const Node*> forWeb;
      const Node* whole = nullptr;
      publication_.seen.forEachOn(page->id, [&](const Node& node) {
        if (!whole || !version_.isWithin(node, whole->id)) {
          whole = &node;
          if (!paper.contains(version_.box(node))) add(2, Level::warning, node);
          const Node* const layer = version_.layerOf(node);
          const bool isForWeb =
              node.pathType == PathType::formObject || node.pathType == PathType::activeObject;
          if (isForWeb || layer->pathType == PathType::webLayer) forWeb.push_back(&node);
        }
        // What is on all pages is looked through once.
        if (known_.insert(node.id).second) look(node);
      });
      bool moves = false;
      document::forEachBelow(version_, *page, [&moves](const Node& node) {
        moves = moves || document::timeLineOf(node);
        return !moves;
      });
      if (moves && lastFrame(version_) > 1) add(18, Level::severe, *page);
      findOverlaps(forWeb);
      const bool hasFields = std::ranges::any_of(
          forWeb, [](const Node* node) { return node->pathType == PathType::formObject; });
      if (hasFields && formTargetOf(*page).action.empty()) add(7, Level::severe, *page);
    }
    std::ranges::stable_sort(found_, std::greater(), [](const Problem& problem) {
      return std::pair(problem.level, problem.number == deadLinks);
    });
    return std::move(found_);
  }

 private:
  /// Nobody can choose what an effect has made, but the effect.
  const Node& choosable(const Node& node) const {
    const Node* whole = &node;
    for (const Node* each = &node; !isStructural(each->treeNodeType); each = version_.parent(*each))
      if (!isFree(version_, *each, {Bar::part})) whole = version_.parent(*each);
    return *whole;
  }

  void add(int number, Level level, const Node& faulty) {
    const Node& node = choosable(faulty);
    auto problem = std::ranges::find(found_, number, &Problem::number);
    if (problem == found_.end())
      problem = found_.insert(found_.end(), {.number = number, .level = level, .where = {}});
    if (told_.insert({number, node.id}).second) problem->where.push_back(node.id);
  }

  bool leadsNowhere(const std::string& address) const {
    if (trimmed(address).empty()) return false;
    const std::string target = links_.resolve(address);
    // A word alone is neither a server nor a file.
    return target.find_first_of("./:?#") == std::string::npos;
  }

  bool hasDeadLinks(const Node& node) const {
    if (leadsNowhere(document::webAddressOf(node).address)) return true;
    if (!document::isText(node) || node.details->frame != 0) return false;
    const text::Story& story = *node.details->story;
    for (int i = 0; i < story.paragraphCount(); ++i) {
      if (std::ranges::any_of(story.paragraph(i).runs, [this](const text::Run& run) {
            return leadsNowhere(run.format->link);
          }))
        return true;
    }
    return false;
  }

  void look(const Node& node) {
    if (hasDeadLinks(node)) add(deadLinks, Level::severe, node);
    // The words of a button belong to its picture.
    if (document::isText(node) && !isIn(version_, node, apart_)) add(4, Level::warning, node);
    if (node.pathType == PathType::paragraphText && document::isText(node)) {
      const text::Layout& layout = *node.details->layout;
      if (layout.overflows() && node.details->frame + 1 == int(layout.frames().size()))
        add(16, Level::severe, node);
    }
    if (const auto file = document::pictureLinkOf(node)) {
      std::error_code none;
      if (!std::filesystem::exists(file->file, none)) add(5, Level::severe, node);
    }
    if (const auto active = activeObjectOf(node); active && !hasSource(*active))
      add(6, Level::severe, node);
    const bool isAlive = node.pathType == PathType::formObject ||
                         node.pathType == PathType::activeObject ||
                         document::shownStateOf(node) != document::MouseState::none;
    if (isAlive && publication_.settings.layout == Layout::picture) {
      add(17, Level::severe, node);
    } else if (isAlive && publication_.settings.hasScripts && lacksRoom(node)) {
      add(3, Level::severe, node);
    }
    for (const document::MouseState state : document::mouseStates) {
      if (!document::soundOf(version_, node, state).empty()) add(11, Level::warning, node);
    }
  }

  /// Whether another one has its room on the page.
  bool lacksRoom(const Node& rollover) const {
    return document::shownStateOf(rollover) != document::MouseState::none &&
           !std::ranges::binary_search(apart_, rollover.id);
  }

  /// From the left to the right, so that only neighbours are compared.
  void findOverlaps(std::vector<const Node*> nodes) {
    const auto left = [this](const Node* node) { return version_.box(*node).left; };
    std::ranges::sort(nodes, {}, left);
    for (std::size_t i = 0; i < nodes.size(); ++i) {
      const Rect& box = version_.box(*nodes[i]);
      for (std::size_t j = i + 1; j < nodes.size() && left(nodes[j]) < box.right; ++j) {
        const Rect both = box.intersected(version_.box(*nodes[j]));
        if (both.width() > 0 && both.height() > 0) {
          add(3, Level::severe, *nodes[i]);
          break;
        }
      }
    }
  }

  const Publication& publication_;
  const Version& version_;
  const PageLinks links_;
  /// What does not become a part of the picture of the page at hand.
  std::vector<document::NodeId> apart_;
  std::vector<Problem> found_;
  std::set<std::pair<int, document::NodeId>> told_;
  std::set<document::NodeId> known_;
};

}  // namespace

std::vector<Problem> problemsOf(const Publication& publication) {
  return Search(publication).run();
}

}  // namespace web
