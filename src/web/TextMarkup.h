// Text that stays text on a web page, in its fonts, colours and places.
#pragma once

#include <map>
#include <string>

#include "module/web/PageFonts.h"
#include "module/web/PageLinks.h"
#include "styles/WStyleList.h"

namespace web {

/// Whether each line stands where it was typed, without a frame around it.
bool hasOwnLines(const document::Node& text);
/// Whether browsers can show a text as the drawing does: upright in a rectangle, without a fill or
/// an outline that letters don't have there. Around other objects it flows only where its lines can
/// have exact places.
bool canStayText(const document::Node& node, bool isExact);

struct TextPlace {
  const PageLinks& links;
  const WStyleList& styles;
  const colour::Conversion& colours;
  /// Of the page's picture.
  double pixelsPerUnit = 1;
  /// Each line may have a place of its own. Otherwise blanks stand for tabs.
  bool isExact = false;
  /// Attributes of the link around all letters that have none of their own; empty for none.
  std::string link;
  /// Attributes of those links that letters have of their own.
  std::string opening;
  /// Links have a colour of their own on the page, whatever the drawing has.
  bool hasLinkColour = false;
};

/// What the letters of a text style have in common.
struct TextClass {
  std::string name;
  std::vector<std::string> rules;
};

/// What texts need beside themselves, and where they lead.
struct TextNeeds {
  PageFonts fonts;
  std::vector<std::string> links;
  /// For the style sheet, by the names that the drawing has for them.
  std::map<std::string, TextClass> classes = {};
};

/// What a frame shows. The element around it must be as wide as the frame.
std::string textMarkup(const document::Node& text, const TextPlace& place, TextNeeds& needs);

}  // namespace web
