/*
 * Sets links, alternative texts and target frames, and remembers the texts that were applied so
 * that they can be offered again. linkSelection chooses between letters of an edited text and
 * selected objects; like the apply functions it hands its result to `remembered`, which stores the
 * text only after success. Other functions read the drawing: addressesIn and placesIn collect
 * where links lead or may lead, while captionOf and addressFrom translate between addresses and
 * what the user reads.
 */
#include "module/web/LinkProperties.h"

#include <algorithm>
#include <map>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/KeyFrames.h"
#include "document/OneStep.h"
#include "document/Reach.h"
#include "document/Step.h"
#include "document/TextFrames.h"
#include "fills/Fill.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/selection/text/LinkColour.h"
#include "module/selection/text/TextAttributes.h"
#include "names/texts/operations.h"
#include "names/texts/web.h"

namespace web {

namespace {

RecentFiles listOf(Recent list) {
  constexpr const char* section = "Internet Toolbar Settings";
  // Indexed by the value of Recent, so the rows must keep the order of that enumeration:
  // Recent::servers is 4 and takes the fifth row, "FTPServer".
  constexpr RecentFiles::Kept lists[] = {
      {section, "UrlPath", 5},    {section, "TargetFrame", 10}, {section, "AlternateText", 10},
      {section, "SoundFile", 10}, {section, "FTPServer", 8},    {section, "DestinationFolder", 8}};
  return {g_pVGApp->settingsFile(), lists[int(list)]};
}

// The operation has already run when its result arrives here, and that result is passed on
// unchanged; a failed one leaves the list as it was.
Result remembered(Result applied, Recent list, const std::string& text) {
  if (applied) addRecentText(list, text);
  return applied;
}

}  // namespace

Result applyAddress(const document::Subject& objects, const URLINFO& url) {
  return remembered(LogUrlUpdate(objects, Each<URLINFO>::alike(url)), Recent::addresses,
                    url.address);
}

Result applyAlternativeText(const document::Subject& objects, const std::string& text) {
  return remembered(LogUrlAltName(objects, text), Recent::alternativeTexts, text);
}

Result applyTargetFrame(const document::Subject& objects,
                        const IDrawTargetFrameUpdateData& change) {
  return remembered(LogTargetFrameUpdate(objects, change), Recent::targetFrames,
                    change.frame.value_or(""));
}

URLINFO usualLink() {
  const WPrefsApp& preferences = g_pVGApp->GetAppPrefs();
  return {
      .address = {},
      .region = preferences.GetUrlFollowsShape() ? URLINFO::Region::shape : URLINFO::Region::none,
      .foreground = preferences.GetUrlForeground(),
      .background = preferences.GetUrlBackground()};
}

Result changeLinks(WVGDoc& document, const Each<URLINFO>& each) {
  // Where the selection cannot take links, nothing is logged and a default Result comes back.
  return document.GetSelectionInfo().IsValidForInternetProperties() ? LogUrlUpdate(document, each)
                                                                    : Result();
}

bool areLettersSelected(const WVGDoc& document) {
  return document.GetSelectionInfo().IsTextStreamBeingEdited();
}

bool canLinkSelection(const WVGDoc& document) {
  return areLettersSelected(document) || document.GetSelectionInfo().IsValidForInternetProperties();
}

Result linkSelection(WVGDoc& document, const std::string& address) {
  if (!areLettersSelected(document)) {
    // Address and target frame are changed by two operations, bundled so that one does not stay
    // without the other.
    return document::allOrNothing(document, [&] {
      // Only the address is written, so a link keeps its own region and colours. The defaults of
      // usualLink are added just for a real address, as clearing links needs none.
      Each<URLINFO> each([](URLINFO& own, const std::string& to) { own.address = to; }, address);
      if (!address.empty()) each = std::move(each).orNew(usualLink());
      const Result linked = remembered(changeLinks(document, each), Recent::addresses, address);
      const bool opensSomewhere =
          std::ranges::any_of(document.selection().ids(), [&document](document::NodeId id) {
            return !document::targetFrameOf(*document.version().find(id)).frame.empty();
          });
      // The next link would open there, too.
      return linked && address.empty() && opensSomewhere ? applyTargetFrame(document, {.frame = ""})
                                                         : linked;
    });
  }
  TXT_SetAttributes change;
  change.character.link = address;
  change.set.add(text::Field::link);
  // An empty address takes the link away but leaves the fill of the letters as it is; the colour
  // is set only with a real address, and only if the preferences give one.
  if (const auto colour = linkColourOf(document.version().preferences());
      colour && !address.empty()) {
    change.character.fill = std::make_shared<const fills::Fill>(*colour);
    change.set.add(text::Field::fill);
  }
  return remembered(ApplyTextAttributes(document, change), Recent::addresses, address);
}

std::vector<std::string> recentTexts(Recent list) {
  return listOf(list).paths();
}

void addRecentText(Recent list, const std::string& text) {
  // Pages and names of this drawing mean nothing in the next one.
  if (text.empty() || text.starts_with(document::bookmarkSign)) return;
  RecentFiles recent = listOf(list);
  // Entries that differ only in case give way to the new spelling: with "Home.htm" in the list,
  // adding "home.htm" leaves just the latter.
  for (const std::string& other : recent.paths()) {
    if (equalsIgnoringCase(other, text)) recent.remove(other);
  }
  recent.add(text);
}

std::vector<std::string> targetFrames() {
  // A new window, and the frames of and around the page.
  std::vector<std::string> all{"", "_blank", "_self", "_parent", "_top"};
  for (const std::string& recent : recentTexts(Recent::targetFrames)) {
    if (std::ranges::count(all, recent) == 0) all.push_back(recent);
  }
  return all;
}

std::string captionOfFrame(const std::string& frame) {
  return frame.empty() ? loadString(texts::htmlSameWindow) : frame;
}

std::string frameFrom(const std::string& typed) {
  const std::string frame(trimmed(typed));
  // Reverses captionOfFrame: the words shown for the empty frame become empty again, whatever
  // their case and the blanks around them. Other names pass through trimmed.
  return equalsIgnoringCase(frame, captionOfFrame("")) ? "" : frame;
}

Result removeAnchor(WVGDoc& document, const WNodeHandle& object) {
  const document::Version before = document.latest();
  // Built before anything changes, as the name that it is made from is taken away by the first
  // operation below.
  const std::string address =
      document::bookmarkSign + document::bookmarkOf(*before.find(object.GetStaticID()));
  document::Nodes leading;
  for (const document::Node* const node : everything(before)) {
    // Objects that are not free to change are left out and keep their link.
    if (document::webAddressOf(*node).address == address &&
        isFree(before, *node, document::toChange))
      leading.push_back(document.handle(*node));
  }
  std::map<document::NodeId, std::shared_ptr<const text::Story>> stories;
  for (const document::Node* const text : everyText(before)) {
    if (!isFree(before, *text, document::toChange)) continue;
    const auto& story = text->details->story;
    // The whole text is visited, but only links equal to this address are cleared; others in the
    // same text remain.
    const auto changed =
        story->reformat({0, story->length()}, [&address](text::CharacterFormat& format) {
          if (format.link == address) format.link.clear();
        });
    if (*changed.story != *story) stories.emplace(text->id, changed.story);
  }
  return document::allOrNothing(document, [&] {
    // The name goes first, then the links of objects, then the texts, and a failure ends the
    // sequence. Without objects or texts that lead there, the step for them is skipped.
    Result done = LogAnchorNameUpdate({document, {object}}, "");
    if (done && !leading.empty()) done = LogUrlUpdate({document, leading}, Each<URLINFO>::gone());
    if (!done || stories.empty()) return done;
    return changeDrawing(document, document::Operation::replaceObject, [&](document::Draft& draft) {
      for (const auto& [text, story] : stories) document::setStory(draft, text, story);
      return Result();
    });
  });
}

std::vector<LinkPlace> placesIn(const WVGDoc& document) {
  std::vector<LinkPlace> places;
  for (const document::Node* object : document::anchorsOf(document.version())) {
    const std::string address = document::bookmarkSign + document::bookmarkOf(*object);
    places.push_back({address, address});
  }
  for (int page = 1; page <= int(document.version().pages().size()); ++page) {
    const std::string address = document::pageAddress(page);
    places.push_back({address, captionOf(address)});
  }
  return places;
}

std::vector<std::string> addressesIn(const document::Version& version) {
  std::vector<std::string> all;
  const auto add = [&all](const std::string& address) {
    // Keeps the order of first appearance, objects before letters; menu rows find an address again
    // by its position.
    if (!address.empty() && std::ranges::count(all, address) == 0) all.push_back(address);
  };
  for (const document::Node* const node : everything(version))
    add(document::webAddressOf(*node).address);
  for (const document::Node* const text : everyText(version)) {
    const text::Story& story = *text->details->story;
    for (int i = 0; i < story.paragraphCount(); ++i) {
      for (const text::Run& run : story.paragraph(i).runs) add(run.format->link);
    }
  }
  return all;
}

std::string captionOf(const std::string& address) {
  if (address == document::lostPage) return loadString(texts::htmlLostPage);
  const auto page = document::pageIn(address);
  if (!page) return address;
  const WVGDoc* const document = GetActiveVGDoc();
  const auto pages = document ? document->version().pages() : std::vector<const document::Node*>();
  const std::string number = std::to_string(*page);
  // Pages count from 1, the vector from 0: page 2 is pages[1]. The size is checked first, as an
  // address may name a page beyond the last. Such a page, one without a name, or any page while no
  // document is active is shown by its number alone.
  const bool hasName =
      std::size_t(*page) <= pages.size() && !pages[std::size_t(*page) - 1]->name().empty();
  return hasName ? filled(loadString(texts::htmlNamedPage),
                          {number, pages[std::size_t(*page) - 1]->name()})
                 : filled(loadString(texts::htmlLinkedPage), {number});
}

std::string addressFrom(const std::string& typed) {
  const std::string text(trimmed(typed));
  // Compared before the pages, so this text wins even over a page of the same name.
  if (text == loadString(texts::htmlLostPage)) return std::string(document::lostPage);
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document) return text;
  int number = 0;
  // By its number, its name or both, as the user has it before him.
  for (const document::Node* const page : document->version().pages()) {
    // The first match in page order wins. Empty text is kept from matching below, as it would
    // equal the name of a page that has none.
    const std::string address = document::pageAddress(++number);
    for (const std::string& known :
         {captionOf(address), page->name(),
          filled(loadString(texts::htmlLinkedPage), {std::to_string(number)})})
      if (!text.empty() && equalsIgnoringCase(known, text)) return address;
  }
  return text;
}

}  // namespace web
