/*
 * Answers which styles fit what the user has selected or is editing, and turns his requests to
 * apply, create, rename, delete or update a style into document operations. Questions read the
 * current version and change nothing; requests check their input first, then hand over to a
 * LogStyle function and return its outcome. Styles are searched and sorted by the name that the
 * user sees, while renaming, deleting and updating point to the existing style by its stored name.
 * An open text edit takes precedence over the selection when the source object or the fitting
 * kinds are sought.
 */
#include "module/selection/StyleUse.h"

#include <algorithm>

#include "application/text/OnscreenText.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/EffectGroups.h"
#include "document/Reach.h"
#include "document/StyledLook.h"
#include "document/TextFrames.h"
#include "module/docview/SelectionTests.h"
#include "module/selection/text/EditedText.h"
#include "names/texts/styles.h"
#include "text/EachField.h"

using document::Node;
using document::NodeId;
using styles::Kind;

namespace {

// Counted in code points, not bytes: 31 Cyrillic letters fit, although they take 62 bytes in
// UTF-8.
constexpr std::size_t longestName = 31;

const WStyleList& stylesOf(const WVGDoc& document) {
  return *document.version().data().styles;
}

// A text's style is looked up with the look as well, so different letters of one frame can give
// different answers. The style is dereferenced for the last member, so there must be one.
StyledObject read(const WVGDoc& document, const Node& object, const TXT_Attributes& look) {
  const document::Version& version = document.version();
  const WStylePtr style = document::isText(object) ? document::styleOf(version, object, look)
                                                   : document::styleOf(version, object);
  return {document.handle(object), style, document::styleFrom(object, look),
          document::departsFrom(*style, object, look)};
}

}  // namespace

std::string nameForUser(const WStyle& style) {
  const std::string& name = style.GetName();
  // Other names skip the lookup, and an identifier without a text of its own is shown as it is
  // stored.
  const std::string translated = name.starts_with("NubixDefaultID_") ? loadString(name) : "";
  return translated.empty() ? name : translated;
}

WStylePtr styleShownAs(const WStyleList& styles, const std::string& name) {
  const auto all = styles.GetArrayOfNamedStyles();
  // The match is exact, and if two styles are shown alike, the earlier in the array wins.
  const auto found = std::ranges::find(all, name, [](const auto& s) { return nameForUser(*s); });
  return found == all.end() ? nullptr : *found;
}

StyledObject GetStyleSourceObject(const WVGDoc& document) {
  const document::Version& version = document.version();
  if (const OnscreenText* const edited = OnscreenText::of(document)) {
    const Node* const text = version.find(edited->frame().GetStaticID());
    if (!text) return {};
    TXT_Attributes look = edited->stream().GetSelectionAttributes();
    // Letters without a common fill or outline take that of the text object, so that the
    // comparison with the style has a value to work on.
    if (!look.character.fill) look.character.fill = text->fill;
    if (!look.character.outline) look.character.outline = text->outline;
    return read(document, *text, look);
  }
  const std::vector<NodeId> meant =
      nodesMeant(version, {document.selection().first()}, {}, document::Partners::controls);
  const Node* const object = meant.empty() ? nullptr : version.find(meant.front());
  // A group stops here as well, and the empty answer tests as false.
  if (!object || object->treeNodeType != document::TreeNodeType::object) return {};
  return read(document, *object, document::lookOf(*object));
}

std::bitset<styles::kinds> GetSelectionTextKinds(const WVGDoc& document) {
  std::bitset<styles::kinds> kinds;
  const document::Version& version = document.version();
  const OnscreenText* const edited = OnscreenText::of(document);
  // While a text is edited its frame alone counts, whatever the selection holds.
  const std::vector<NodeId> meant =
      edited ? std::vector{edited->frame().GetStaticID()} : document.selection().ids();
  for (const NodeId id : objectsMeant(version, meant, {}))
    kinds.set(std::size_t(document::styleKindOf(*version.find(id))));
  return kinds;
}

// Without a selection or an edited text no kind is set, and the list comes back empty.
std::vector<WStylePtr> stylesForSelection(const WVGDoc& document) {
  const std::bitset<styles::kinds> kinds = GetSelectionTextKinds(document);
  std::vector<WStylePtr> fitting;
  for (const WStylePtr& style : stylesOf(document).GetArrayOfNamedStyles()) {
    if (kinds.test(std::size_t(style->kind()))) fitting.push_back(style);
  }
  // Stable, so styles whose shown names compare equal stay in the order of the document's list.
  std::ranges::stable_sort(fitting, [](const WStylePtr& a, const WStylePtr& b) {
    return compareForUser(nameForUser(*a), nameForUser(*b)) < 0;
  });
  return fitting;
}

Result ApplyStyleToSelection(WVGDoc& document, const std::string& style) {
  if (document.selection().isEmpty()) return {};
  return withEditedText(document, [&] { return LogStyleApply(document, style); });
}

Result revertToStyle(WVGDoc& document) {
  return withEditedText(document, [&] { return LogStyleRevertTo(document); });
}

std::string MakeNewStyleName(const WVGDoc& document, Kind kind) {
  // Indexed by the number of the kind, so the order must follow the enumerators of Kind.
  constexpr TextId names[] = {texts::styleNewFreeText, texts::styleNewFramedText,
                              texts::styleNewObject};
  return stylesOf(document).freeName(loadString(names[int(kind)]));
}

Outcome<WStylePtr> CreateStyleFromObject(WVGDoc& document, Kind kind, WNodeHandle object) {
  // A null handle and an object that is no longer in the drawing are treated alike: the style
  // starts with empty attributes.
  const Node* const node = object ? document.version().find(object.GetStaticID()) : nullptr;
  return LogStyleNew(document, kind, MakeNewStyleName(document, kind),
                     node ? document::styleFrom(*node) : TXT_Attributes());
}

Result RenameStyle(WVGDoc& document, const WStyle& style, const std::string& name) {
  const std::string wanted(trimmed(name));
  // Compared with the shown name, so confirming a default style's name unchanged does not replace
  // its identifier with the translated text.
  if (wanted == nameForUser(style)) return {};
  if (toUtf32(wanted).size() > longestName) {
    return Result::failure(
        filled(loadString(texts::styleNameTooLong), {std::to_string(longestName)}));
  }
  // The style's own shown name was ruled out above, so a hit here is a different style.
  const WStylePtr other = styleShownAs(stylesOf(document), wanted);
  if (!other) return LogStyleRename(document, style.GetName(), wanted);
  // Just a style of the same kind that is no default may be replaced. The kind is judged first: a
  // default style of another kind is reported as styleOtherKind, not as styleNameTaken.
  if (other->kind() != style.kind() || other->IsDefault()) {
    const TextId reason =
        other->kind() == style.kind() ? texts::styleNameTaken : texts::styleOtherKind;
    return Result::failure(filled(loadString(reason), {wanted}));
  }
  if (AfxMessageBox(filled(loadString(texts::styleReplace), {wanted}),
                    MB_OKCANCEL | MB_ICONQUESTION) != IDOK)
    return Result::cancelled();
  // The last argument is passed only here, after the user has agreed to lose the other style.
  return LogStyleRename(document, style.GetName(), wanted, true);
}

Result DeleteStyle(WVGDoc& document, const WStyle& style) {
  return style.IsDefault() ? Result() : LogStyleDelete(document, style.GetName());
}

Result UpdateStyleFromObject(WVGDoc& document, const WStyle& style, WNodeHandle object,
                             std::optional<STYLEFLAGS> flags) {
  const Node* const node = document.version().find(object.GetStaticID());
  const bool isObject = node && node->treeNodeType == document::TreeNodeType::object;
  if (!isObject || document::styleKindOf(*node) != style.kind()) {
    return Result::failure(texts::styleNoSuchObject);
  }
  TXT_Attributes look = document::styleFrom(*node);
  text::Fields taken = flags ? flags->fields() : style.parts().own.set;
  // Example: the style itself sets the size, and the object differs from the base style in size
  // and fill. Then size and fill are taken; a field equal to the base that the style did not set
  // stays out. Given flags are used as they are, without this comparison.
  if (!flags && style.base()) {
    text::eachField([&](text::Field field, auto access) {
      if (!text::isSame(access(look), access(style.base()->GetProperties()))) taken.add(field);
    });
  }
  // A field must be both wanted and present in the object's look to get through.
  look.set = look.set & taken;
  TXT_Attributes own = style.parts().own;
  own.Merge(look);
  return LogStyleUpdate(document, style.GetName(), own);
}

Result UpdateStyleFromAttributes(WVGDoc& document, const WStyle& style, STYLEFLAGS flags,
                                 TXT_Attributes attributes) {
  // The flags replace the caller's own marks. Unlike in UpdateStyleFromObject, nothing is merged
  // with what the style had before.
  attributes.set = flags.fields();
  return LogStyleUpdate(document, style.GetName(), attributes);
}
