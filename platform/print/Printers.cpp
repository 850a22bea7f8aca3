#include "print/Printers.h"

#include <cups/cups.h>

#include <algorithm>

#include "base/Geometry.h"
#include "base/Strings.h"

namespace print {

std::vector<Printer> printers() {
  cups_dest_t* all = nullptr;
  const int count = cupsGetDests(&all);
  std::vector<Printer> found;
  for (int i = 0; i < count; ++i) {
    const cups_dest_t& each = all[i];
    if (each.instance) continue;
    const char* info = cupsGetOption("printer-info", each.num_options, each.options);
    found.push_back({each.name, info && *info ? info : each.name, each.is_default != 0});
  }
  cupsFreeDests(count, all);
  return found;
}

Margins marginsOf(std::int32_t width, std::int32_t height) {
  constexpr int step = unitsPerMillimetre / 100;
  cups_size_t size{};
  size.left = size.top = size.right = size.bottom = 635;
  if (cups_dest_t* printer = cupsGetNamedDest(CUPS_HTTP_DEFAULT, nullptr, nullptr)) {
    if (cups_dinfo_t* about = cupsCopyDestInfo(CUPS_HTTP_DEFAULT, printer)) {
      cups_size_t found{};
      if (cupsGetDestMediaBySize(CUPS_HTTP_DEFAULT, printer, about, std::min(width, height) / step,
                                 std::max(width, height) / step, CUPS_MEDIA_FLAGS_DEFAULT,
                                 &found)) {
        size = found;
      }
      cupsFreeDestInfo(about);
    }
    cupsFreeDests(1, printer);
  }
  const Margins upright{size.left * step, size.top * step, size.right * step, size.bottom * step};
  if (width <= height) return upright;
  return {upright.bottom, upright.left, upright.top, upright.right};
}

Result send(const std::filesystem::path& file, const Order& order) {
  cups_option_t* options = nullptr;
  int count = cupsAddOption("copies", std::to_string(order.copies).c_str(), 0, &options);
  count = cupsAddOption("collate", order.isCollated ? "true" : "false", count, &options);
  // Sheets have the size that was asked for already.
  count = cupsAddOption("print-scaling", "none", count, &options);
  if (order.width > 0) {
    const auto length = [](std::int32_t side) {
      return std::to_string((side + unitsPerMillimetre / 2) / unitsPerMillimetre);
    };
    const std::string media = "Custom." + length(std::min(order.width, order.height)) + 'x' +
                              length(std::max(order.width, order.height)) + "mm";
    count = cupsAddOption("media", media.c_str(), count, &options);
  }
  const int job =
      cupsPrintFile(order.printer.c_str(), file.c_str(), order.title.c_str(), count, options);
  cupsFreeOptions(count, options);
  if (job != 0) return {};
  const char* reason = cupsLastErrorString();
  return Result::failure(reason && *reason ? reason : loadString("print.failed"));
}

}  // namespace print
