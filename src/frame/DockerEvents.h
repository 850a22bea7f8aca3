// What the panels of the main window hear of the news, by the numbers that each of them knows. A
// panel without numbers of its own hears that something has changed; when it looks again is up to
// framework/WDrawDockPPage.h.
#pragma once

#include "document/CTransactionMgr.h"
#include "framework/WDrawDockPPage.h"

class WVGDoc;

namespace dockerIds {

constexpr GUID objectManager = "73675757-b6d9-44fb-87b8-f86089d94e87"_guid;
constexpr GUID animation = "790c0c2e-3f99-4790-b1a5-7ff694e4fca3"_guid;
constexpr GUID properties = "102052d9-0a87-481a-af3b-00f1bce81f9f"_guid;
constexpr GUID undoHistory = "07fb80fc-12a5-42b7-97d3-6703f7e8413d"_guid;
constexpr GUID objectData = "799476ff-2b80-43cb-b51a-a31ac9141618"_guid;
constexpr GUID colour = "454fda4e-4634-4079-8534-17797a64dfae"_guid;
constexpr GUID pen = "d1eead96-426e-4c4e-b1a8-9c78455fde0e"_guid;
constexpr GUID lens = "e6873daf-b5b9-4957-bb78-3335fc8c6054"_guid;
constexpr GUID insertCharacter = "1dde065a-3708-449a-bc03-ad94d6376249"_guid;
constexpr GUID objectStyles = "de0902fb-6f00-4253-8569-daea2f12efb1"_guid;
constexpr GUID colourStyles = "75358182-4a76-4b46-8ebc-4e396e75aab3"_guid;
constexpr GUID transformations = "259815bc-41a3-4e1f-9b0c-772a958243dd"_guid;
constexpr GUID savedViews = "18d6991b-8ef8-4b48-be1a-d55f769648a9"_guid;
constexpr GUID scriptManager = "30afc88c-1e67-4b21-9893-73cbb3895bd3"_guid;

}  // namespace dockerIds

/// Brings a part of the properties into sight.
constexpr UINT WM_SHOWPROPERTIES = 0x4035;
enum class PropertiesCode { fill = 0, outline = 1, shape = 2 };

/// The colour panel shows the colour that lParam carries.
constexpr UINT WM_SHOWCOLOUR = 0x4036;

/// For fonts that have come or gone.
void NotifyFontsChanged();
/// What its pages show belongs to another drawing: values that were not applied go.
void NotifyPropertiesDocker();
/// The main window closes.
void NotifyDockersAppClosing();

/// From now on the panels hear the news, as long as the answer is kept.
[[nodiscard]] std::vector<Subscription> followNewsInDockers();
