// What bars, panels, menus and macros set for objects on the web, and what the user has set before.
#pragma once

#include "document/operations/WebAddresses.h"
#include "document/operations/WebObjects.h"
#include "module/app/RecentFiles.h"

class WVGDoc;

namespace web {

/// They are operations like others; what is no empty text is offered again.
Result applyAddress(const document::Subject& objects, const URLINFO& url);
Result applyAlternativeText(const document::Subject& objects, const std::string& text);
Result applyTargetFrame(const document::Subject& objects, const IDrawTargetFrameUpdateData& change);

/// What the user has chosen for new links while nothing was selected.
URLINFO usualLink();
/// Of the selected objects.
Result changeLinks(WVGDoc& document, const Each<URLINFO>& each);

/// Letters of the text that is being edited have links of their own.
bool areLettersSelected(const WVGDoc& document);
bool canLinkSelection(const WVGDoc& document);
/// Leads these letters there, or else the selected objects.
Result linkSelection(WVGDoc& document, const std::string& address);

enum class Recent { addresses, targetFrames, alternativeTexts, sounds, servers, folders };
std::vector<std::string> recentTexts(Recent list);
void addRecentText(Recent list, const std::string& text);
/// That of the page, the windows and frames that every browser knows, and those that the user has
/// named.
std::vector<std::string> targetFrames();
/// One of them as the user reads it, and back.
std::string captionOfFrame(const std::string& frame);
std::string frameFrom(const std::string& typed);

/// Takes the name of an object away, and with it all links that lead there.
Result removeAnchor(WVGDoc& document, const WNodeHandle& object);

/// A place to which links of the drawing can lead.
struct LinkPlace {
  std::string address;
  /// As the user reads it: "Page 2".
  std::string caption;
};
/// All objects with names, then all pages.
std::vector<LinkPlace> placesIn(const WVGDoc& document);
/// Addresses that objects and letters of the drawing lead to, each once.
std::vector<std::string> addressesIn(const document::Version& version);

/// An address as the user reads it, and back.
std::string captionOf(const std::string& address);
std::string addressFrom(const std::string& typed);

}  // namespace web
