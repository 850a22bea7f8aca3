/*
 * Turns the criteria of a search into a question that can be put to one node after another.
 * `MatchesFindCriteria` builds a `Matcher` with copies of the criteria and the version; copies of
 * the returned function share that matcher and the verdicts it remembers. For each node the
 * matcher first finds the object that shows its look, then puts to it the groups of conditions
 * that are asked for, all of which must hold. A search by name only looks at name and style and
 * passes over the other groups.
 */
#include "module/finding/ObjectTest.h"

#include <cmath>

#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/StyledLook.h"
#include "document/Symbols.h"
#include "document/TextFrames.h"
#include "document/preferences/WPrefsApp.h"
#include "effects/lens/Lens.h"
#include "module/finding/LookTest.h"
#include "styles/ColourStyles.h"
#include "styles/WStyleList.h"

using document::Node;
using document::Version;

namespace finding {

namespace {

// The beginning is enough: "Rect" finds "Rectangle 3".
bool beginsWith(const std::string& name, const NameTest& test) {
  return test.matchesCase ? name.starts_with(test.name.value)
                          : startsWithIgnoringCase(name, test.name.value);
}

/// Each place of a symbol is called as that, unless it has a name of its own.
const std::string& nameOf(const Version& version, const Node& node) {
  const Node* const symbol = node.name().empty() ? version.find(definitionOf(node)) : nullptr;
  return symbol ? symbol->name() : node.name();
}

/// Of a text it is enough that one paragraph in the frame does.
bool followsStyle(const Node& object, const std::string& style) {
  // A node without details follows no style, not even the empty one that stands for the default.
  if (!document::isText(object)) return object.details && object.details->style == style;
  const text::Story& story = *object.details->story;
  const text::Range range = document::rangeOfFrame(object);
  for (int i = story.place(range.begin).paragraph; i <= story.place(range.end).paragraph; ++i) {
    if (story.paragraph(i).format->style == style) return true;
  }
  return false;
}

// Keeps references to the test and to the style lists of the version, so both must outlive it;
// `Matcher` passes its own copies.
class StyleTest {
 public:
  StyleTest(const NameTest& test, const Version& version)
      : test_(test), styles_(*version.data().styles), colours_(*version.data().colourStyles) {}

  bool operator()(const Node& object) const {
    if (object.treeNodeType != document::TreeNodeType::object) return false;
    switch (test_.style.value) {
      case NameTest::StyleBy::name:
        // An object with an empty style name follows the default style of its kind. If that
        // default is called "Plain", a search for "Plain" finds objects that name it and also
        // those that name none.
        return followsStyle(object, test_.styleName) ||
               (styles_.defaultOf(document::styleKindOf(object))->GetName() == test_.styleName &&
                followsStyle(object, ""));
      case NameTest::StyleBy::colourStyle:
        return hasColour([this](const std::string& name) { return name == test_.colourStyle; },
                         object);
      case NameTest::StyleBy::type:
        return isOfType(object);
    }
    return false;
  }

 private:
  template <class Suits>
  bool hasColour(Suits&& suits, const Node& object) const {
    // An object without a colour style has no id, and an id that the drawing no longer knows finds
    // nothing; neither counts.
    const auto isIt = [&](styles::ColourStyleId id) {
      const styles::ColourStyle* const style = id ? colours_.find(id) : nullptr;
      return style && suits(style->name);
    };
    bool found = false;
    eachFill(object, [&](const fills::FillPtr& fill) {
      // `eachFill` cannot be stopped early, so `found` merely spares the further lookups.
      for (const fills::StyledColour& colour : fill->styledColours)
        found = found || isIt(colour.style);
    });
    eachOutline(object, [&](const fills::OutlinePtr& outline) {
      found = found || isIt(outline->colourStyle);
    });
    return found;
  }

  // For `colour`, having any known colour style is enough. The other types ask just for the kind
  // of object, whichever style it follows; what is neither text nor graphic is compared with
  // paragraph text.
  bool isOfType(const Node& object) const {
    using Type = NameTest::StyleType;
    if (test_.styleType == Type::colour) {
      return hasColour([](const std::string&) { return true; }, object);
    }
    const styles::Kind kind = test_.styleType == Type::text      ? styles::Kind::artisticText
                              : test_.styleType == Type::graphic ? styles::Kind::graphic
                                                                 : styles::Kind::paragraphText;
    return document::styleKindOf(object) == kind;
  }

  const NameTest& test_;
  const WStyleList& styles_;
  const styles::ColourStyles& colours_;
};

class Matcher {
 public:
  Matcher(const CFindInfo& info, const Version& version)
      : info_(info), version_(version), look_(info_, version_), style_(info_.name, version_) {}

  bool matches(const Node& node) {
    // Kind, outline, fill and style are asked of the shape inside a frozen lens, but name and
    // effects of the node itself, since those belong to the lens.
    const Node& object = ResolveLensObject(version_, node);
    if (info_.byNameOnly) {
      return (!info_.name.name.isOn || beginsWith(nameOf(version_, node), info_.name)) &&
             (!info_.name.style.isOn || style_(object));
    }
    return (!asksKind_ || matchesKind(info_, version_, object)) &&
           (!asksOutline_ || look_.matchesOutline(object)) &&
           (!asksFill_ || look_.matchesFill(object)) &&
           (!asksEffect_ || matchesEffects(info_, version_, node));
  }

 private:
  // The order of the members matters: `look_` and `style_` refer to these two copies, and the
  // flags below are computed from `info_`, so both must be declared first. For the same reason a
  // copied `Matcher` would still refer to the old one; `MatchesFindCriteria` shares a single one
  // by pointer.
  const CFindInfo info_;
  const Version version_;
  LookTest look_;
  StyleTest style_;
  const bool asksKind_ = info_.asksKind();
  const bool asksFill_ = info_.asksFill();
  const bool asksOutline_ = info_.asksOutline();
  const bool asksEffect_ = info_.asksEffect();
};

}  // namespace

ObjectTest MatchesFindCriteria(const CFindInfo& info, const Version& version) {
  return [matcher = std::make_shared<Matcher>(info, version)](const Node& node) {
    return matcher->matches(node);
  };
}

const Node& ResolveLensObject(const Version& version, const Node& node) {
  // Other nodes stand for themselves. A frozen one must have at least one child, the first being
  // its shape; if the version does not find that, the node itself is used.
  if (!effects::isFrozenLens(node) && !effects::isFrozenTransparency(node)) return node;
  const Node* const shape = version.find(node.children.front());
  return shape ? *shape : node;
}

}  // namespace finding
