// Writing aids: spelling, synonyms, words found and replaced in all texts, and all texts in a file
// for others to work on.

#include "module/app/Moments.h"
#include "module/writing/AutoCorrect.h"
#include "module/writing/Replacements.h"
#include "module/writing/SpellingDialog.h"
#include "module/writing/Writing.h"
#include "spelling/UserWords.h"

namespace writing {

void install() {
  addCommands<WVGDoc>(&addSpellingCommands);
  addCommands<WVGDoc>(&addFindTextCommands);
  addCommands<WVGDoc>(&addMergeCommands);
  addCommands<WVGApp>(&addSpellingOptionsCommand);
  addCommands<WVGDoc>(&addEncodingCommand);
  addCommands<WVGDoc>(&addWebTextCommand);
  addCommands<WVGApp>(&addAutoCorrectCommand);
  registerAutoCorrectPage();
  correctTyping();
  registerSpellingPage();
  registerLineBreakPage();
  markSpelling();
  onEscape([] {
    SpellingDialog* const dialog = SpellingDialog::shown();
    if (dialog) dialog->EndDialog(IDCANCEL);
    return dialog != nullptr;
  });
  onMoment(Moment::started, [] {
    spelling::UserWords::instance().forget();
    forgetReplacements();
  });
}

}  // namespace writing
