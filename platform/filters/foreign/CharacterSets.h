// The character sets that fonts have in old files of Windows.
#pragma once

#include <algorithm>
#include <iterator>
#include <utility>

namespace foreign {

/// By the number of a set. Those that aren't listed are Western European.
inline const char* encodingOf(int characterSet) {
  constexpr std::pair<int, const char*> sets[] = {
      {2, "iso-8859-1"},     {128, "windows-932"},  {129, "windows-949"},  {134, "windows-936"},
      {136, "windows-950"},  {161, "windows-1253"}, {162, "windows-1254"}, {163, "windows-1258"},
      {177, "windows-1255"}, {178, "windows-1256"}, {186, "windows-1257"}, {204, "windows-1251"},
      {222, "windows-874"},  {238, "windows-1250"}};
  const auto set = std::ranges::find(sets, characterSet, &std::pair<int, const char*>::first);
  return set == std::end(sets) ? "windows-1252" : set->second;
}

}  // namespace foreign
