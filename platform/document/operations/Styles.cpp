#include "document/operations/Styles.h"

#include <map>

#include "base/Files.h"
#include "document/DocumentData.h"
#include "document/Insertion.h"
#include "document/Log.h"
#include "document/TextFrames.h"
#include "document/TransactionTable.h"
#include "document/operations/Properties.h"
#include "document/operations/shapes/PagePaths.h"
#include "names/texts/operations.h"
#include "text/EachField.h"

using document::Subject;

namespace {

Outcome<WStylePtr> logStyle(const Subject& document, int type, IDrawStyleData data) {
  if (Result result = document::log(document, type, data); !result) return result;
  return data.style;
}

template <class Data>
Result logColourStyles(const Subject& document, int type, document::ColourStylesData styles) {
  Data data;
  static_cast<document::ColourStylesData&>(data) = std::move(styles);
  return document::log(document, type, data);
}

}  // namespace

Outcome<WStylePtr> LogStyleNew(const Subject& document, styles::Kind kind, std::string name,
                               const TXT_Attributes& attributes) {
  return logStyle(document, 129, {kind, std::move(name), attributes, nullptr});
}

Outcome<WStylePtr> LogStyleSaveAs(const Subject& document, styles::Kind kind, std::string name,
                                  const TXT_Attributes& attributes) {
  return logStyle(document, 131, {kind, std::move(name), attributes, nullptr});
}

Result LogStyleUpdate(const Subject& document, std::string name, const TXT_Attributes& attributes) {
  return logStyle(document, 134, {{}, std::move(name), attributes, nullptr}).result();
}

Result LogStyleKeepList(ZAdadTransDoc& document, std::shared_ptr<const WStyleList> styles) {
  const Result changed = document.edit([&](document::Draft& draft) {
    draft.data().styles = std::move(styles);
    return Result();
  });
  return changed ? document::log({document, {}}, 274) : changed;
}

Result LogStyleDelete(const Subject& document, std::string name) {
  IDrawStyleDeleteData data{std::move(name)};
  return document::log(document, 132, data);
}

Result LogStyleRename(const Subject& document, std::string name, std::string newName) {
  IDrawStyleRenameData data{std::move(name), std::move(newName)};
  return document::log(document, 137, data);
}

Result LogStyleApply(const Subject& objects, std::string name) {
  IDrawStyleApplyData data{std::move(name)};
  return document::log(objects, 130, data);
}

Result LogStyleRevertTo(const Subject& objects) {
  return document::log(objects, 133);
}

Result LogStyleSheetLoad(const Subject& document, std::string file, WStyleList::Clash clash) {
  IDrawStyleLoadData data{std::move(file), clash};
  return document::log(document, 135, data);
}

Result LogStyleSheetLoad(ZAdadTransDoc& document, std::string file,
                         const document::Version& model) {
  const Result added = document.edit([&](document::Draft& draft) {
    document::takeStyles(draft, model);
    return Result();
  });
  if (!added) return added;
  IDrawStyleLoadData data{.file = std::move(file), .styles = model.data().styles};
  return document::log({document, {}}, 135, data);
}

Result LogColorStylesAutoCreate(const Subject& document, document::ColourStylesData styles) {
  return logColourStyles<IDrawColorStylesAutoCreateData>(document, 234, std::move(styles));
}

Result LogColorStylesMove(const Subject& document, document::ColourStylesData styles) {
  return logColourStyles<IDrawColorStylesMoveData>(document, 236, std::move(styles));
}

Result LogColorStylesDelete(const Subject& document, document::ColourStylesData styles) {
  return logColourStyles<IDrawColorStylesDeleteData>(document, 237, std::move(styles));
}

Result LogColorStylesUpdate(const Subject& document, document::ColourStylesData styles) {
  return logColourStyles<IDrawColorStylesUpdateData>(document, 238, std::move(styles));
}

namespace document {

namespace {

using text::Field;

constexpr std::uint64_t largestStyleSheet = 64 << 20;

styles::Kind kindOf(const Node& object) {
  switch (object.pathType) {
    case PathType::artisticText:
      return styles::Kind::artisticText;
    case PathType::paragraphText:
      return styles::Kind::paragraphText;
    default:
      return styles::Kind::graphic;
  }
}

const text::Story* storyOf(const Node& object) {
  return object.details ? object.details->story.get() : nullptr;
}

/// How objects name the style that they follow. Paragraphs name default styles too.
std::string keyOf(const WStyle& style) {
  return style.IsDefault() ? std::string() : style.GetName();
}

void wear(Draft& draft, NodeId id, const WStyle& style) {
  const Node& object = *draft.find(id);
  if (style.kind() == styles::Kind::graphic) {
    setFill(draft, id, style.fill().GetRefCountFill());
    setOutline(draft, id, style.outline().GetRefCountOutline());
  } else if (const text::Story* story = storyOf(object)) {
    TXT_Attributes attributes = style.GetProperties();
    attributes.paragraph.style = style.GetName();
    attributes.set.add(Field::style);
    setStory(draft, id, story->apply({0, story->length()}, attributes).story);
  } else {
    return;
  }
  draft.changeDetails(id, [&](Details& details) { details.style = keyOf(style); });
}

/// A style before and after an operation; null when it is deleted.
struct StyleChange {
  WStylePtr before;
  WStylePtr after;
};

/// Lets objects and texts follow the styles that have changed. What differs from the old style is
/// their own and stays.
class Following {
 public:
  Following(Draft& draft, std::vector<StyleChange> changes) : draft_(draft) {
    for (auto& change : changes) {
      if (change.after && *change.before == *change.after) continue;
      changes_.emplace(std::pair(change.before->kind(), change.before->GetName()),
                       std::move(change));
    }
  }

  void run() {
    if (changes_.empty()) return;
    for (const NodeId id : objectsBelow(draft_.version(), {pagesRoot, masterRoot, symbolRoot})) {
      if (storyOf(*draft_.find(id))) {
        followText(id);
      } else {
        followGraphic(id);
      }
    }
  }

 private:
  const StyleChange* changeOf(styles::Kind kind, const std::string& key) const {
    const auto found = changes_.find({kind, key.empty() ? defaultOf(kind) : key});
    return found == changes_.end() ? nullptr : &found->second;
  }

  const std::string& defaultOf(styles::Kind kind) const {
    return draft_.version().data().styles->defaultOf(kind)->GetName();
  }

  void rename(NodeId id, const std::string& key) {
    const Node& object = *draft_.find(id);
    if ((object.details ? object.details->style : std::string()) == key) return;
    draft_.changeDetails(id, [&](Details& details) { details.style = key; });
  }

  void followGraphic(NodeId id) {
    const Node& object = *draft_.find(id);
    const StyleChange* change =
        changeOf(styles::Kind::graphic, object.details ? object.details->style : std::string());
    if (!change) return;
    if (change->after) {
      const WFillHandle fill(object.fill);
      const WOutlineHandle outline(object.outline);
      if (fill == change->before->fill() && !(fill == change->after->fill())) {
        setFill(draft_, id, change->after->fill().GetRefCountFill());
      }
      if (outline == change->before->outline() && !(outline == change->after->outline())) {
        setOutline(draft_, id, change->after->outline().GetRefCountOutline());
      }
    }
    rename(id, change->after ? keyOf(*change->after) : std::string());
  }

  void followText(NodeId id) {
    const styles::Kind kind = kindOf(*draft_.find(id));
    // The frames of one story share it: the first one changes it for all.
    if (draft_.find(id)->details->frame == 0) {
      const std::shared_ptr<const text::Story> before = draft_.find(id)->details->story;
      std::shared_ptr<const text::Story> story = before;
      for (int i = 0; i < story->paragraphCount(); ++i) {
        const text::Paragraph& paragraph = story->paragraph(i);
        if (const StyleChange* change = changeOf(kind, paragraph.format->style)) {
          const int start = story->position({i, 0});
          const text::Range range{start, start + paragraph.length()};
          story = story->apply(range, difference(*change, story->attributes(range))).story;
        }
      }
      if (story != before) setStory(draft_, id, story);
    }
    const StyleChange* change = changeOf(kind, draft_.find(id)->details->style);
    if (change) rename(id, change->after ? keyOf(*change->after) : std::string());
  }

  /// What a text takes over that has these attributes.
  TXT_Attributes difference(const StyleChange& change, const TXT_Attributes& now) const {
    TXT_Attributes changed;
    if (change.after) {
      const TXT_Attributes& before = change.before->GetProperties();
      changed = change.after->GetProperties();
      text::Fields fields;
      text::eachField([&](Field field, auto access) {
        const bool isStyles = now.set.has(field) && text::isSame(access(now), access(before));
        if (changed.set.has(field) && isStyles && !text::isSame(access(now), access(changed))) {
          fields.add(field);
        }
      });
      changed.set = fields;
    }
    changed.paragraph.style =
        change.after ? change.after->GetName() : defaultOf(change.before->kind());
    changed.set.add(Field::style);
    return changed;
  }

  Draft& draft_;
  std::map<std::pair<styles::Kind, std::string>, StyleChange> changes_;
};

/// Puts a changed list in the place of the old one. `renamed` tells the style that has another
/// name.
template <class Change>
Result changeStyles(Work& work, Change&& change, std::string_view renamed = {},
                    std::string_view newName = {}) {
  const std::shared_ptr<const WStyleList> before = work.version().data().styles;
  auto after = std::make_shared<WStyleList>(*before);
  if (Result result = change(*after); !result) return result;
  work.draft.data().styles = after;
  std::vector<StyleChange> changes;
  for (const WStylePtr& style : before->GetArrayOfNamedStyles()) {
    changes.push_back(
        {style, after->GetStyle(style->GetName() == renamed ? newName : style->GetName())});
  }
  Following(work.draft, std::move(changes)).run();
  return {};
}

}  // namespace

WStylePtr styleOf(const Version& version, const Node& object) {
  const WStyleList& styles = *version.data().styles;
  const WStylePtr style = object.details && !object.details->style.empty()
                              ? styles.GetStyle(object.details->style)
                              : nullptr;
  return style ? style : styles.defaultOf(kindOf(object));
}

namespace operations {

Result makeStyle(Work& work, IDrawStyleData& data) {
  auto styles = std::make_shared<WStyleList>(*work.version().data().styles);
  if (Result result = styles->add(data.kind, data.name, data.attributes); !result) return result;
  data.style = styles->GetStyle(data.name);
  work.draft.data().styles = std::move(styles);
  return {};
}

Result updateStyle(Work& work, IDrawStyleData& data) {
  Result result = changeStyles(
      work, [&](WStyleList& styles) { return styles.update(data.name, data.attributes); });
  data.style = work.version().data().styles->GetStyle(data.name);
  return result;
}

Result deleteStyle(Work& work, IDrawStyleDeleteData& data) {
  return changeStyles(work, [&](WStyleList& styles) { return styles.remove(data.name); });
}

Result renameStyle(Work& work, IDrawStyleRenameData& data) {
  return changeStyles(
      work, [&](WStyleList& styles) { return styles.rename(data.name, data.newName); }, data.name,
      data.newName);
}

Result loadStyles(Work& work, IDrawStyleLoadData& data) {
  const auto take = [&](const WStyleList& loaded) {
    return changeStyles(work, [&](WStyleList& styles) {
      styles.merge(loaded, data.clash);
      return Result();
    });
  };
  if (data.styles) return take(*data.styles);
  const auto bytes = readFile(data.file, largestStyleSheet);
  if (!bytes) return bytes.result();
  const auto loaded = styleListFrom(*bytes);
  return loaded ? take(*loaded) : loaded.result();
}

Result applyStyle(Work& work, IDrawStyleApplyData& data) {
  const WStylePtr style = work.version().data().styles->GetStyle(data.name);
  if (!style) return refused(texts::operationNoStyle);
  for (const NodeId id : objectsIn(work.version(), work.nodes)) wear(work.draft, id, *style);
  return {};
}

Result revertToStyle(Work& work) {
  for (const NodeId id : objectsIn(work.version(), work.nodes)) {
    wear(work.draft, id, *styleOf(work.version(), work.node(id)));
  }
  return {};
}

Result setColourStyles(Work& work, ColourStylesData& data) {
  work.draft.data().colourStyles = data.styles;
  // Objects share fills and outlines: each is looked at once.
  std::map<fills::FillPtr, fills::FillPtr> fillsNow;
  std::map<fills::OutlinePtr, fills::OutlinePtr> outlinesNow;
  const auto changedFill = [&](const fills::FillPtr& before) {
    const auto [found, isNew] = fillsNow.try_emplace(before, before);
    if (!isNew || !before) return found->second;
    auto after = std::make_shared<fills::Fill>(*before);
    for (const StyledPlace& place : data.places) {
      if (place.fill && *place.fill == *before) after->setStyleOf(place.slot, place.style);
    }
    follow(*after, *data.styles);
    if (!(*after == *before)) found->second = std::move(after);
    return found->second;
  };
  const auto changedOutline = [&](const fills::OutlinePtr& before) {
    const auto [found, isNew] = outlinesNow.try_emplace(before, before);
    if (!isNew || !before) return found->second;
    auto after = std::make_shared<fills::Outline>(*before);
    for (const StyledPlace& place : data.places) {
      if (place.outline && *place.outline == *before) after->colourStyle = place.style;
    }
    follow(*after, *data.styles);
    if (!(*after == *before)) found->second = std::move(after);
    return found->second;
  };
  for (const NodeId id : objectsBelow(work.version(), {pagesRoot, masterRoot, symbolRoot})) {
    const Node& object = work.node(id);
    const fills::FillPtr fill = changedFill(object.fill);
    const fills::OutlinePtr outline = changedOutline(object.outline);
    if (fill != object.fill || outline != object.outline) {
      work.draft.change(id, [&](Node& node) {
        node.fill = fill;
        node.outline = outline;
      });
    }
    const text::Story* story = storyOf(work.node(id));
    if (!story || work.node(id).details->frame != 0) continue;
    const auto changed = story->reformat({0, story->length()}, [&](text::CharacterFormat& format) {
      format.fill = changedFill(format.fill);
      format.outline = changedOutline(format.outline);
    });
    if (!(*changed.story == *story)) setStory(work.draft, id, changed.story);
  }
  return {};
}

}  // namespace operations

}  // namespace document
