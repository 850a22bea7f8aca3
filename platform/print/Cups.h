// The library that speaks to printers: those of its functions that are used here, under their
// names. It is loaded when it is first wanted, and stays. With all that it needs itself, it would
// make each start longer.
#pragma once

#include <cups/cups.h>
#include <cups/pwg.h>

namespace print {

/// False where it is not installed: then nothing else of this may be called. For any thread.
bool hasCups();

/// Null where there is none of this name.
void* findInCups(const char* name);

template <class Function>
class FromCups;

template <class Returned, class... Arguments>
class FromCups<Returned(Arguments...)> {
 public:
  explicit constexpr FromCups(const char* name) : name_(name) {}
  Returned operator()(Arguments... arguments) const {
    return reinterpret_cast<Returned (*)(Arguments...)>(findInCups(name_))(arguments...);
  }

 private:
  const char* name_;
};

#define FROM_CUPS(name) inline constexpr FromCups<decltype(::name)> name(#name)
FROM_CUPS(cupsAddOption);
FROM_CUPS(cupsCancelJob);
FROM_CUPS(cupsCheckDestSupported);
FROM_CUPS(cupsCopyDestInfo);
FROM_CUPS(cupsCreateJob);
FROM_CUPS(cupsFindDestSupported);
FROM_CUPS(cupsFinishDocument);
FROM_CUPS(cupsFreeDestInfo);
FROM_CUPS(cupsFreeDests);
FROM_CUPS(cupsFreeOptions);
FROM_CUPS(cupsGetDestMediaByIndex);
FROM_CUPS(cupsGetDestMediaCount);
FROM_CUPS(cupsGetDestMediaDefault);
FROM_CUPS(cupsGetDests);
FROM_CUPS(cupsGetNamedDest);
FROM_CUPS(cupsGetOption);
FROM_CUPS(cupsLastErrorString);
FROM_CUPS(cupsStartDocument);
FROM_CUPS(cupsWriteRequestData);
FROM_CUPS(ippGetCount);
FROM_CUPS(ippGetString);
FROM_CUPS(pwgMediaForPWG);
FROM_CUPS(pwgMediaForSize);
#undef FROM_CUPS

}  // namespace print
