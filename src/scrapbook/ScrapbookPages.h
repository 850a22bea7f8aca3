// The panel in which pictures are looked for: in folders, by words, or on the web. Features put its
// pages there, from their install():
//
//   scrapbook::registerPage(scrapbook::Page::search, [] { return std::make_unique<SearchPage>();
//   });
//
// The button and the command of a page are there as soon as the page is. It is made when the user
// first wants it. One that is a WDrawDockPPage hears what panels hear. A page that shows files in a
// list has a FolderView (FolderView.h) in it, whose folder is its own.
#pragma once

#include <functional>
#include <memory>

#include "com/Guid.h"
#include "windows/dialogs/CDialog.h"

namespace scrapbook {

constexpr GUID panel = "ec067306-5f03-4e1f-9c76-c3bffd4739c3"_guid;

enum class Page { browse = 0, web = 1, search = 2 };

using MakePage = std::function<std::unique_ptr<CDialog>()>;
void registerPage(Page page, MakePage make);

/// Sent to a page that the user has called by its command: he goes on with the keyboard there.
constexpr UINT takeFocus = 6026;

/// Opens the panel there. Null for a page that nobody has registered.
CDialog* showPage(Page page);

}  // namespace scrapbook
