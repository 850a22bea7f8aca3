#include "module/components/Deeds.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "module/app/Messages.h"
#include "module/app/Moments.h"
#include "module/macros/Guests.h"
#include "names/texts/components.h"

HRESULT components::letDo(const IComponent& component, const std::function<HRESULT()>& deed) {
  std::string reason;
  const HRESULT done = macros::letWork(com::MacrosTurn::Cause::user, [&] {
    try {
      return deed();
    } catch (const std::exception& error) {
      reason = error.what();
      throw;
    }
  });
  if (SUCCEEDED(done) || (done == E_FAIL && reason.empty())) return done;
  const auto tell =
      [text = filled(loadString(texts::componentFailed), {component.GetComponentName(), reason})] {
        ShowWarningText(text);
      };
  // It may have been in the middle of a step.
  com::MacrosTurn::now() ? tell() : whenAtRest(tell);
  return done;
}
