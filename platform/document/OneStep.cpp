#include "document/OneStep.h"

#include "document/OpenSteps.h"
#include "document/Trial.h"

namespace document {

Result allOrNothing(ZAdadTransDoc& document, const std::function<Result()>& operations) {
  Trial trial(document);
  OpenSteps::begin(document);
  Result result;
  try {
    result = operations();
  } catch (...) {
    trial.takeBack();
    throw;
  }
  // Taking it back closes the step too.
  if (!result) return result;
  OpenSteps::end(document);
  trial.keep();
  return result;
}

}  // namespace document
