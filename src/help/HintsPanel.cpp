/*
 * Shows the section of the manual that fits the present work and follows the links in it.
 * followWork() reaches the panel through `current` and has it refreshed while it is visible.
 * Refresh() remembers the place in shown_, from which OnLink() later finds the pages.
 */
#include "module/help/HintsPanel.h"

#include "base/Strings.h"
#include "framework/Manual.h"
#include "module/app/WVGApp.h"
#include "names/dialogs/Hints.h"
#include "names/texts/help.h"
#include "names/texts/start.h"
#include "windows/controls/CHypertext.h"

namespace {

using dialogs::Hints::hint;

// The panel made last, not owned here; null when that one is gone.
HintsPanel* current = nullptr;

}  // namespace

HintsPanel::HintsPanel() : WDrawDockPPage(dialogs::hints) {
  current = this;
}

HintsPanel::~HintsPanel() {
  // An older panel that dies after a newer one was made must not take away the newer one's entry.
  if (current == this) current = nullptr;
}

void HintsPanel::followWork() {
  if (current && current->IsWindowVisible()) current->Refresh();
}

const MessageMap& HintsPanel::GetMessageMap() const {
  static const auto map = MessageMapOf<HintsPanel>(WDrawDockPPage::GetMessageMap())
                              .control(HTN_LINK, hint, &HintsPanel::OnLink);
  return map;
}

void HintsPanel::Refresh() {
  const PlaceInManual place = manualOnWork();
  // This is asked again and again, so the text is set only when the place has changed.
  if (shown_ == place) return;
  shown_ = place;
  const manual::Section* const section =
      manual::find(place.page.filename().string(), place.heading);
  GetDlgItem<CHypertext>(hint)->SetMarkdown(section ? "### " + section->heading + "\n\n" +
                                                          section->text + "\n\n[" +
                                                          loadString(texts::helpMore) + "](manual)"
                                                    : loadString(texts::noHelpOnThis));
}

void HintsPanel::OnLink() {
  const std::string& link = GetDlgItem<CHypertext>(hint)->GetClickedLink();
  // Those of the text lead to other pages.
  const std::size_t anchor = link.find('#');
  // "Fill.md#Colours" gives the page "Fill.md" and the heading "Colours"; without a # the whole
  // link is the page. The link "manual" below the text doesn't end in ".md" and opens the place
  // shown. Of a path only the file name counts, looked up beside the present page.
  const std::string page = link.substr(0, anchor);
  g_pVGApp->ShowHelpPlace(
      page.ends_with(".md")
          ? PlaceInManual{shown_->page.parent_path() / std::filesystem::path(page).filename(),
                          anchor == link.npos ? "" : link.substr(anchor + 1)}
          : *shown_);
}
