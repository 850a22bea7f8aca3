#pragma once

#include <functional>
#include <map>
#include <string>

#include "module/docview/WVGDoc.h"
#include "module/links/Links.h"

namespace links {

/// Where a link leads: pages in the browser, files in the desktop's programs for them, objects in
/// the drawing. A drawing may come from anybody, so that no link starts a program.
void openLink(WVGDoc& document, const Link& link);

/// The program opens it itself.
bool isDrawing(const std::string& path);

/// Gives any other file or an address to the desktop, which may take its time; the user goes on
/// meanwhile and hears of a failure, as does `failed`.
void openBesideWork(const std::string& target, std::function<void()> failed = {});

/// Whether desktops would run a file instead of showing it. The user hears of it.
bool isRefusedAsProgram(const std::string& path);

/// While a container is edited nothing but its contents can be shown.
bool canShowObject(const WVGDoc& document, document::NodeId object);
/// Goes to the page of an object, and selects it unless its layer is locked or hidden.
void showObject(WVGDoc& document, document::NodeId object);

/// The objects that links in the drawing can lead to, by their bookmarks.
std::map<std::string, document::NodeId, std::less<>> bookmarksOf(const document::Version& version);
/// What the address of such a link names.
std::string_view bookmarkIn(const std::string& address);

}  // namespace links
