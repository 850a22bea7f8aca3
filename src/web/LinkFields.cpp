// Where objects lead to on the web, and what is said of them there.

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/KeyFrames.h"
#include "document/PageData.h"
#include "document/TextFrames.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/PropertyPages.h"
#include "module/selection/text/TextAttributes.h"
#include "module/web/ClickAreas.h"
#include "module/web/LinkProperties.h"
#include "module/web/Web.h"
#include "names/commands.h"
#include "names/texts/web.h"
#include "panels/ColourNames.h"
#include "panels/ColourPopUp.h"
#include "panels/Swatch.h"
#include "tools/base/Creation.h"
#include "windows/CWinApp.h"
#include "windows/menus/CMenu.h"

namespace web {

namespace {

using document::Node;
using framework::Choice;
using framework::ChoiceField;
using framework::TextField;

// Null stands for both cases, no document and a selection that can't have web properties, so
// callers need one test.
const WVGDoc* validDocument() {
  const WVGDoc* const document = GetActiveVGDoc();
  return document && document->GetSelectionInfo().IsValidForInternetProperties() ? document
                                                                                 : nullptr;
}

/// Of the first selected object; what is changed goes to all.
template <class Read>
auto shownOf(Read read) {
  using Value = decltype(read(std::declval<const Node&>()));
  // Without a suitable selection the result is a default value of the type that read gives: an
  // empty text, no colour, or false. Callers can't tell this from an object that has nothing set.
  const WVGDoc* const document = validDocument();
  return document && !document->selection().isEmpty()
             ? read(*document->version().find(document->selection().first()))
             : Value();
}

std::string addressOf(const Node& node) {
  return document::webAddressOf(node).address;
}
std::string frameOf(const Node& node) {
  return document::targetFrameOf(node).frame;
}
std::string commentOf(const Node& node) {
  return document::targetFrameOf(node).comment;
}

std::string shownAddress() {
  // Selected letters come first: their link belongs to the text attributes and not to the object.
  // For anything else the address of the first object is shown.
  WVGDoc* const document = GetActiveVGDoc();
  if (document && areLettersSelected(*document))
    return GetCurrentTextAttributes(*document).character.link;
  return shownOf(&addressOf);
}
std::string shownFrame() {
  return shownOf(&frameOf);
}
std::string shownComment() {
  return shownOf(&commentOf);
}
std::string shownWords() {
  return shownOf(&document::alternativeTextOf);
}

/// Whether a selected object says something else.
bool differs(std::string (*read)(const Node&), const std::string& wanted) {
  // Compares all selected objects, not just the first that is shown. If two of three already have
  // the wanted text, the answer is still true and the change is made for all. With nothing
  // selected it is false.
  const WVGDoc* const document = validDocument();
  return document && std::ranges::any_of(document->selection().ids(), [&](document::NodeId id) {
           return read(*document->version().find(id)) != wanted;
         });
}

Result setAddress(const std::string& typed) {
  // The typed text is brought into its final form before the comparison, so another spelling of
  // the same address makes no change.
  const std::string address = addressFrom(typed);
  WVGDoc* const document = GetActiveVGDocIfIdle();
  const bool isChange = document && (areLettersSelected(*document) ? address != shownAddress()
                                                                   : differs(&addressOf, address));
  // An empty result, without a call to linkSelection(), when nothing would change. Leaving the
  // field untouched therefore does nothing to the drawing.
  return isChange ? linkSelection(*document, address) : Result();
}

/// On what is selected, if anything differs.
Result apply(std::string (*read)(const Node&), const std::string& wanted,
             const std::function<Result(WVGDoc&)>& change) {
  // Frame, comment and alternative text all come through here. The change is called before this
  // returns, so callers may capture their texts by reference.
  WVGDoc* const document = GetActiveVGDocIfIdle();
  return document && differs(read, wanted) ? change(*document) : Result();
}

Result setFrame(const std::string& typed) {
  // Converted first, so that what differs() compares is what will be stored.
  const std::string frame = frameFrom(typed);
  return apply(&frameOf, frame,
               [&frame](WVGDoc& document) { return applyTargetFrame(document, {.frame = frame}); });
}
Result setWords(const std::string& words) {
  return apply(&document::alternativeTextOf, words,
               [&words](WVGDoc& document) { return applyAlternativeText(document, words); });
}

/// A list of what was typed before and what is usual; anything else can be typed.
ChoiceField typedField(const char* icon, int width, std::function<std::vector<Choice>()> choices,
                       std::function<std::string()> shown, Result (*take)(const std::string&),
                       std::function<std::string(std::size_t)> valueAt) {
  // Picking and typing both end in take. A picked place is first turned into its value by valueAt,
  // because the list shows captions, which may differ from the values.
  return {.label = {"", icon},
          .width = width,
          .choices = std::move(choices),
          .shown =
              [shown = std::move(shown)] {
                return Choice{captionOf(shown()), ""};
              },
          .choose = [take, valueAt = std::move(valueAt)](
                        std::size_t place) { tools::report(take(valueAt(place))); },
          .type = take};
}

std::vector<Choice> choicesOf(const std::vector<std::string>& texts) {
  std::vector<Choice> all;
  for (const std::string& text : texts) all.push_back({captionOf(text), ""});
  return all;
}

// The order is places of the drawing, addresses used before, then addresses found in the drawing.
// An address that occurs in several of them keeps its first position. Each call builds the list
// anew.
std::vector<std::string> addresses() {
  std::vector<std::string> all;
  const auto add = [&all](const std::string& address) {
    if (std::ranges::count(all, address) == 0) all.push_back(address);
  };
  // The places of the drawing keep theirs in the list, however often they are used.
  const WVGDoc* const document = GetActiveVGDoc();
  // The projection hands add the address of each place and not the place itself.
  if (document) std::ranges::for_each(placesIn(*document), add, &LinkPlace::address);
  std::ranges::for_each(recentTexts(Recent::addresses), add);
  // Without a document, what was typed before is still offered.
  if (!document) return all;
  for (const std::string& address : addressesIn(document->version()))
    if (!address.starts_with(document::bookmarkSign)) add(address);
  return all;
}

std::vector<Choice> frameChoices() {
  std::vector<Choice> all;
  for (const std::string& frame : targetFrames()) all.push_back({captionOfFrame(frame), ""});
  return all;
}

std::vector<std::string> words() {
  return recentTexts(Recent::alternativeTexts);
}

// The source of the texts is a template argument, so both lambdas can call it without capturing
// anything. It is called once to show the list and again to find the chosen text, so the place
// fits as long as the list is the same both times.
template <std::vector<std::string> (*texts)()>
ChoiceField listField(const char* icon, int width, std::string (*shown)(),
                      Result (*take)(const std::string&)) {
  return typedField(
      icon, width, [] { return choicesOf(texts()); }, shown, take,
      [](std::size_t place) { return texts()[place]; });
}

std::string anchorName() {
  // Needs exactly one selected object; with several the name is empty.
  const WVGDoc* const document = validDocument();
  const Node* const object = document ? document->GetSelectionInfo().single() : nullptr;
  // Of an object that changes in the course of an animation the first key frame has it.
  const Node* const named =
      object ? document->version().find(mainKeyFrame(document->version(), *object)) : nullptr;
  return named ? document::bookmarkOf(*named) : std::string();
}

void setAnchorName(const std::string& typed) {
  const std::string name(trimmed(typed));
  WVGDoc* const document = GetActiveVGDocIfIdle();
  // The name is compared without the blanks around it, so adding a blank changes nothing. An
  // emptied field differs from the old name and goes through as well.
  if (document && validDocument() && name != anchorName())
    tools::report(LogAnchorNameUpdate(*document, name));
}

bool touchesPaper(const WVGDoc& document, const Node& object) {
  const document::Version& version = document.version();
  // The page is null for an object that lies on none, and then the active page is used, as it is
  // for the master page.
  const Node* const own = version.pageOf(object);
  // What all pages share is seen on the one at hand.
  const Node& page =
      own && own->id != document::masterPage ? *own : *version.find(version.data().activePage);
  return version.box(object).touches(page.details->page->area());
}

TextField commentField() {
  return {.label = {"", "edit-comment"},
          .width = 160,
          .text = &shownComment,
          .change = [](const std::string& comment) {
            // Hands over a target with just the comment set, as setFrame() does with the frame.
            // Nothing is written if all selected objects already have this comment.
            tools::report(apply(&commentOf, comment, [&comment](WVGDoc& document) {
              return applyTargetFrame(document, {.comment = comment});
            }));
          }};
}

// The area that is clicked. What is chosen while nothing is selected holds for new links.

bool isForNewLinks() {
  // Also true without a document, so the settings can be shown and changed then. Callers that go
  // on when this is false can count on a selection.
  const WVGDoc* const document = GetActiveVGDoc();
  return !document || document->selection().isEmpty();
}

// The member of the link and the two functions of the settings belong together: the first is used
// with a selection, the others without one. The caller has to pass three that mean the same
// colour.
template <colour::Colour URLINFO::*member, colour::Colour (WPrefsApp0::*get)() const,
          bool (WPrefsApp0::*keep)(const colour::Colour&)>
ChoiceField colourField(const char* icon) {
  const auto present = [] {
    if (isForNewLinks()) return (g_pVGApp->GetAppPrefs().*get)();
    return shownOf([](const Node& node) { return document::webAddressOf(node).*member; });
  };
  const auto set = [](const colour::Colour& colour) {
    if (isForNewLinks()) {
      (g_pVGApp->GetAppPrefs().*keep)(colour);
      // Stops here, so that a colour for new links touches no object.
      return;
    }
    // A single member is replaced in each link, so address, region and the other colour stay as
    // they were in every one of them.
    if (WVGDoc* const document = GetActiveVGDocIfIdle())
      tools::report(changeLinks(
          *document,
          Each<URLINFO>([](URLINFO& own, const colour::Colour& to) { own.*member = to; }, colour)));
  };
  return {
      .label = {"", icon},
      .width = 96,
      .choices =
          [] {
            // The list has one entry, the name of the default colour, which stands for none. That
            // is why choose ignores the place and sets an empty colour. Other colours come from
            // the pop-up.
            return std::vector<Choice>{{panels::nameOf({}), ""}};
          },
      .shown =
          [present] {
            const colour::Colour now = present();
            return Choice{panels::nameOf(now), "", swatches::ofFill(fills::Fill(now))};
          },
      .choose = [set](std::size_t) { set({}); },
      .open =
          [present, set](const PixelRect& box) {
            // The pop-up starts with the present colour. An answer without a colour, as when it is
            // closed again, changes nothing.
            const auto answer = panels::popUpColours(*AfxGetMainWnd(), box, {present(), true, ""});
            if (answer.colour) set(*answer.colour);
          }};
}

// Adds commands by number alone. Whether the two regions are enabled and marked is told by
// updateRegion(). The menu opens at the lower left corner of the button.
void showAreaMenu(CWnd& frame, const PixelRect& button) {
  CMenu menu;
  menu.AppendMenu(cmd::linkFollowsShape);
  menu.AppendMenu(cmd::linkCoversRectangle);
  menu.AppendSeparator();
  menu.AppendMenu(cmd::showLinkAreas);
  menu.TrackPopupMenu(frame, {button.left, button.bottom});
}

template <URLINFO::Region region>
void setRegion(WVGDoc& document) {
  // The same question that updateRegion() asks, so the mark in the menu and the choice refer to
  // the same thing, the settings or the selection.
  if (isForNewLinks()) {
    g_pVGApp->GetAppPrefs().SetUrlFollowsShape(region == URLINFO::Region::shape);
    return;
  }
  tools::report(changeLinks(document, Each<URLINFO>([](URLINFO& own) { own.region = region; })));
}

template <URLINFO::Region region>
void updateRegion(WVGDoc&, CCmdUI& ui) {
  // Reads the setting for new links, otherwise the region of the first selected object.
  const bool followsShape = isForNewLinks() ? g_pVGApp->GetAppPrefs().GetUrlFollowsShape()
                                            : shownOf([](const Node& node) {
                                                return document::webAddressOf(node).region;
                                              }) == URLINFO::Region::shape;
  const bool isLink = isForNewLinks() || !shownAddress().empty();
  ui.Enable(isLink);
  // The two commands share this, and at most one is marked. For a link that follows its shape the
  // first compares true with true, the second true with false. If the object has no link, neither
  // is marked.
  ui.SetRadio(isLink && followsShape == (region == URLINFO::Region::shape));
}

/// Of the links' area, also while nothing is selected.
void updateArea(WVGDoc&, CCmdUI& ui) {
  ui.Enable(isForNewLinks() || !shownAddress().empty());
}

// What the bar shows while link areas are marked. The numbers stand in the settings.

constexpr int behaviours[] = {0, 2};

/// Links can't lead into a movie.
bool hasBookmarks() {
  // During an animation the bar therefore offers links alone, and both choices and shown in
  // behaviourField() have to respect that.
  return !g_pVGApp->IsInAnimationMode();
}

// The setting decides which of the two the bar works on. The list is built from the same choiceFor
// as the shown entry, so the sign is the same in both.
ChoiceField behaviourField() {
  // The sign tells what the object has.
  const auto choiceFor = [](bool isLink) {
    // Asks for the address or the name of what is selected now, so the sign changes with the
    // selection.
    const bool has = !(isLink ? shownAddress() : anchorName()).empty();
    return Choice{loadString(isLink ? texts::htmlLinkChoice : texts::htmlAnchorLabel),
                  has ? "dialog-ok-apply" : ""};
  };
  return {.label = {"", ""},
          .width = 110,
          .choices =
              [choiceFor] {
                std::vector<Choice> all{choiceFor(true)};
                // Stays second, because choose takes the place as an index into behaviours.
                if (hasBookmarks()) all.push_back(choiceFor(false));
                return all;
              },
          .shown =
              [choiceFor] {
                // The setting may still say bookmark when an animation is opened. Links are shown
                // then, but the setting is not changed and holds again afterwards.
                return choiceFor(!hasBookmarks() ||
                                 g_pVGApp->GetAppPrefs().GetLastBehaviorUsed() != behaviours[1]);
              },
          .choose =
              [](std::size_t place) {
                // Place 0 keeps 0 and place 1 keeps 2.
                g_pVGApp->GetAppPrefs().SetLastBehaviorUsed(behaviours[place]);
              }};
}

/// Where the links of letters open is told for all of their text.
bool isLink(const Node& node) {
  return !addressOf(node).empty() || !linkedLettersOf(node).empty();
}

// With needsLink the first selected object must also lead somewhere, and no letters may be
// selected. Without it, a selection that can have web properties is enough.
template <bool needsLink>
void updateWithLink(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(document.GetSelectionInfo().IsValidForInternetProperties() &&
            (!needsLink || (!areLettersSelected(document) && shownOf(&isLink))));
}

/// A text is read in place of itself.
void updateWords(WVGDoc& document, CCmdUI& ui) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  // Two cases are excluded: letters being edited, and a single text object. Several selected
  // objects pass, even if texts are among them.
  const bool isOneText = info.single() && document::isText(*info.single());
  ui.Enable(info.IsValidForInternetProperties() && !info.IsEditingText() && !isOneText);
}

}  // namespace

// Puts the fields behind the commands. The link section names the same commands, and
// addLinkCommands() decides when they are enabled, so a new field needs an entry in each of these.
void registerLinkFields(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(cmd::linkAddress,
                       {listField<addresses>("link", 200, &shownAddress, &setAddress)});
  frame.registerFields(cmd::targetFrame,
                       {typedField(
                           "window", 96, &frameChoices,
                           [] { return shownOf(&isLink) ? captionOfFrame(shownFrame()) : ""; },
                           &setFrame, [](std::size_t place) { return targetFrames()[place]; })});
  frame.registerFields(cmd::alternativeText,
                       {listField<words>("insert-image", 160, &shownWords, &setWords)});
  frame.registerFields(
      cmd::anchorName,
      {TextField{
          .label = {"", "anchor"}, .width = 120, .text = &anchorName, .change = &setAnchorName}});
  frame.registerFields(cmd::linkComment, {commentField()});
  frame.registerFields(cmd::linkArea, {framework::DropDown{&showAreaMenu}});
  // Getter and setter must be of the same colour as the member, here the foreground and below the
  // background.
  frame.registerFields(cmd::linkForegroundColour,
                       {colourField<&URLINFO::foreground, &WPrefsApp0::GetUrlForeground,
                                    &WPrefsApp0::SetUrlForeground>("format-text-color")});
  frame.registerFields(cmd::linkBackgroundColour,
                       {colourField<&URLINFO::background, &WPrefsApp0::GetUrlBackground,
                                    &WPrefsApp0::SetUrlBackground>("format-fill-color")});
  frame.registerFields(cmd::linkSoundOrAnchor, {behaviourField()});
}

void registerLinkSection() {
  constexpr int afterTextWrap = propertiesOf::textWrap + 2;
  // The rows name commands, and their fields are those of registerLinkFields(). The section is
  // there whenever validDocument() finds something, and single rows are switched off by their
  // updates. The two regions share one row.
  registerPropertyPage({.number = afterTextWrap,
                        .caption = texts::htmlLinkSection,
                        .suits = [](const WSelectionInfo&) { return validDocument() != nullptr; },
                        .rows = {{cmd::linkAddress, texts::htmlAddressLabel},
                                 {.command = cmd::linkFollowsShape,
                                  .label = texts::htmlAreaLabel,
                                  .more = {cmd::linkCoversRectangle}},
                                 {cmd::linkForegroundColour, texts::htmlForegroundLabel},
                                 {cmd::linkBackgroundColour, texts::htmlBackgroundLabel},
                                 {cmd::targetFrame, texts::htmlFrameLabel},
                                 {cmd::linkComment, texts::htmlCommentLabel},
                                 {cmd::alternativeText, texts::htmlWordsLabel},
                                 {cmd::anchorName, texts::htmlAnchorLabel}}});
}

void addLinkCommands(DocumentCommands& map) {
  using Region = URLINFO::Region;
  // The regions are plain commands, so they have handlers as well as updates. The fields further
  // down write by themselves and need just the updates.
  map.command(cmd::linkFollowsShape, &setRegion<Region::shape>)
      .update(cmd::linkFollowsShape, &updateRegion<Region::shape>)
      .command(cmd::linkCoversRectangle, &setRegion<Region::rectangle>)
      .update(cmd::linkCoversRectangle, &updateRegion<Region::rectangle>);
  map.update(cmd::linkAddress,
             [](WVGDoc& document, CCmdUI& ui) { ui.Enable(canLinkSelection(document)); })
      .update(cmd::alternativeText, &updateWords)
      .update(cmd::targetFrame, &updateWithLink<true>)
      .update(cmd::linkComment, &updateWithLink<true>)
      .update(cmd::linkArea, &updateArea)
      .update(cmd::linkForegroundColour, &updateArea)
      .update(cmd::linkBackgroundColour, &updateArea)
      .update(cmd::linkSoundOrAnchor, &updateWithLink<false>)
      .update(cmd::anchorName, [](WVGDoc& document, CCmdUI& ui) {
        // An object that already has a name stays enabled beside the paper too, so the name can
        // still be changed or removed there.
        const WSelectionInfo& info = document.GetSelectionInfo();
        // What lies beside the paper is on no web page.
        ui.Enable(info.IsValidForInternetProperties() && info.single() &&
                  (!anchorName().empty() || touchesPaper(document, *info.single())));
      });
}

}  // namespace web
