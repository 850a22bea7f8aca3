// Writing aids: spelling, synonyms, words found and replaced in all texts, and all texts in a file
// for others to work on.

#include "module/app/Moments.h"
#include "module/writing/Writing.h"
#include "spelling/UserWords.h"

namespace writing {

void install() {
  addCommands<WVGDoc>(&addSpellingCommands);
  addCommands<WVGDoc>(&addFindTextCommands);
  addCommands<WVGDoc>(&addMergeCommands);
  addCommands<WVGApp>(&addSpellingOptionsCommand);
  registerSpellingPage();
  markSpelling();
  onMoment(Moment::started, [] { spelling::UserWords::instance().forget(); });
}

}  // namespace writing
