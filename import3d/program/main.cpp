// Turns 3D models into line drawings: import3d -f part.step -h -v Top > part.svg
// Without -h a window comes first, in which the model can be turned.
#include <signal.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <cerrno>
#include <charconv>
#include <cstdio>
#include <cstring>
#include <optional>
#include <string>

#include "TurnWindow.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "document/DrawingProfilePreset.h"
#include "import3d/Apart.h"
#include "import3d/Request.h"

namespace {

// What the switches ask for. Without them the front is shown in the window first, and the drawing
// goes to standard output.
struct Order {
  import3d::Request request;
  /// An open file that the drawing goes to.
  int target = STDOUT_FILENO;
  bool isTurned = true;
  /// The window that the one for turning belongs to.
  std::uint64_t owner = 0;
};

/// The switches, or what is wrong with them.
Outcome<Order> orderOf(const std::vector<std::string>& arguments) {
  Order order;
  import3d::Side side = import3d::Side::front;
  std::optional<CDrawingProfile> profile;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const std::string& word = arguments[i];
    const bool takesValue = word == "-f" || word == "-p" || word == "-v" || word == "-s" ||
                            word == "-d" || word == "-w";
    // Checked before the index moves on, so that a switch at the very end does not read beyond the
    // arguments.
    if (takesValue && i + 1 == arguments.size()) return Result::failure(loadString("model.usage"));
    const std::string value = takesValue ? arguments[++i] : std::string();
    if (word == "-f") {
      // The switch may be given several times, and the files keep their order.
      order.request.files.emplace_back(value);
    } else if (word == "-inch") {
      order.request.unit = import3d::Unit::inches;
    } else if (word == "-mm") {
      order.request.unit = import3d::Unit::millimetres;
    } else if (word == "-p") {
      const auto preset = LoadDrawingProfilePreset(value);
      if (!preset) return preset.result();
      // The profile and the side are only remembered here. The view needs both and is made after
      // the loop, so -p and -v can come in either order.
      profile = CDrawingProfile(*preset);
    } else if (word == "-v") {
      const auto named = import3d::sideNamed(value);
      if (!named) return Result::failure(filled(loadString("model.unknown-view"), {value}));
      side = *named;
    } else if (word == "-s") {
      double& scale = order.request.scale;
      const auto read = std::from_chars(value.data(), value.data() + value.size(), scale);
      // Written as a negation so that "nan", which from_chars accepts, is refused along with zero
      // and negative numbers.
      if (read.ec != std::errc() || !(scale > 0)) return Result::failure(loadString("model.usage"));
    } else if (word == "-d") {
      std::from_chars(value.data(), value.data() + value.size(), order.target);
    } else if (word == "-w") {
      std::from_chars(value.data(), value.data() + value.size(), order.owner);
    } else if (word == "-h") {
      order.isTurned = false;
    } else {
      return Result::failure(loadString("model.usage"));
    }
  }
  if (order.request.files.empty()) return Result::failure(loadString("model.usage"));
  order.request.view = profile ? import3d::View::along(*profile, side) : import3d::View::flat(side);
  return order;
}

/// Asks the user how to draw the model. None when there shall be no drawing.
Outcome<std::optional<TurnedModel>> turned(const import3d::Request& request, std::uint64_t owner) {
  // The choice travels as plain bytes and is put together again with memcpy, which is allowed for
  // such types only. A member that owns memory, such as a string, would break this.
  static_assert(std::is_trivially_copyable_v<TurnedModel>);
  const auto bytes = import3d::workApart([&]() -> Outcome<std::string> {
    const auto model = import3d::Preview::open(request);
    if (!model) return model.result();
    const auto chosen = turnModel(*model, request.view, owner);
    // An empty string stands for a user who gave up. It differs in size from any choice, which is
    // how it is recognised below.
    return chosen ? std::string(reinterpret_cast<const char*>(&*chosen), sizeof(TurnedModel))
                  : std::string();
  });
  // There are two results, one inside the other. If the work apart itself failed there is no
  // reason from within, so a general one is given; otherwise the reason from opening the model is
  // passed on.
  if (!bytes) return Result::failure(loadString("model.failed"));
  if (!*bytes) return bytes->result();
  if ((*bytes)->size() != sizeof(TurnedModel)) return std::optional<TurnedModel>();
  TurnedModel chosen;
  std::memcpy(&chosen, (*bytes)->data(), sizeof(TurnedModel));
  return std::optional(chosen);
}

// One call may take just a part: if a pipe takes 65536 of 100000 bytes, the loop goes on with the
// remaining 34464.
Result writeTo(int file, std::string_view bytes) {
  while (!bytes.empty()) {
    const auto written = write(file, bytes.data(), bytes.size());
    // A signal came before anything was written, so the same bytes are tried again.
    if (written < 0 && errno == EINTR) continue;
    // Zero counts as a failure too, since the loop would otherwise never end.
    if (written <= 0) return Result::failure(loadString("model.not-written"), errno);
    bytes.remove_prefix(static_cast<std::size_t>(written));
  }
  return {};
}

Result carryOut(Order order) {
  // Nobody would take the drawing when the program with that window has crashed.
  if (order.owner != 0) prctl(PR_SET_PDEATHSIG, SIGKILL);
  if (order.isTurned) {
    const auto chosen = turned(order.request, order.owner);
    // Either asking failed or the user wants no drawing. In both cases nothing is converted, and
    // the target stays untouched.
    if (!chosen || !*chosen) return chosen.result();
    // The view from the switches was where the window began; the user's choice now replaces it.
    order.request.view = (*chosen)->view;
    order.request.keepsSolidsWhole = (*chosen)->keepsSolidsWhole;
  }
  return convert(order.request,
                 [&](std::string_view bytes) { return writeTo(order.target, bytes); });
}

}  // namespace

// Reasons go to standard error, as standard output may be carrying the drawing. The first argument
// is the program's own name and is skipped.
int main(int count, char** arguments) {
  const auto order = orderOf({arguments + 1, arguments + count});
  const Result result = order ? carryOut(*order) : order.result();
  if (result) return EXIT_SUCCESS;
  std::fprintf(stderr, "%s\n", result.reason().c_str());
  return EXIT_FAILURE;
}
