#include "module/albums/CompactPath.h"

#include "base/Text.h"

namespace albums {

std::string CompactPath(const std::string& path, std::size_t maximum) {
  const std::u32string all = toUtf32(path), dots = U"...";
  if (maximum < 4) return {};
  if (all.size() < maximum) return path;
  const std::size_t slash = all.rfind(U'/');
  const std::u32string last = slash == all.npos ? all : all.substr(slash);
  if (last.size() + 4 > maximum) return toUtf8(dots + last.substr(last.size() - (maximum - 4)));
  const std::u32string head = all.substr(0, all.find(U'/') + 1);
  if (head.size() + last.size() + 4 >= maximum) return toUtf8(dots + last);
  std::size_t start = all.find(U'/', all.size() - (maximum - head.size() - 4));
  return toUtf8(head + dots + all.substr(std::min(start, slash)));
}

}  // namespace albums
