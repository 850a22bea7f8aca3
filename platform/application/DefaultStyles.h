// The styles that new drawings begin with.
#pragma once

#include <memory>

#include "base/Result.h"
#include "text/Attributes.h"

class WStyleList;
namespace styles {
class ColourStyles;
}

struct DefaultStyles {
  /// Never null.
  std::shared_ptr<const WStyleList> styles;
  std::shared_ptr<const styles::ColourStyles> colours;
};

/// Texts are spelled and divided, and their numbers aligned, as the user's language wants it.
TXT_Attributes inLanguageOfUser();

/// The user's. While he has saved none, or they cannot be read, those that come with the program:
/// `usual` and the lines of technical drawings.
DefaultStyles defaultStyles(const WStyleList& usual);
Result saveDefaultStyles(const WStyleList& styles, const styles::ColourStyles& colours);
/// Those that come with the program hold again. The user's are kept beside, as ".old".
void resetDefaultStyles();
