// Runs macros and keeps what they print.
#pragma once

#include <string>

#include "macros/Project.h"

namespace macros {

struct Runs {
  std::string printed;
  Runtime runtime{{.print = [this](const std::string& text) { printed += text; }}};
  Project project{runtime};

  /// What the procedure Main prints, or what is wrong: "11 Main:3".
  std::string operator()(const std::vector<Source>& sources) {
    printed.clear();
    if (const auto fault = project.compile(sources))
      return fault->module + ":" + std::to_string(fault->at.line) + " " + fault->text;
    const auto outcome = project.run(sources.front().name, "Main");
    if (outcome.fault) {
      const Fault& fault = *outcome.fault;
      printed += std::to_string(fault.number) + " " + fault.procedure + ":" +
                 std::to_string(fault.at.line);
    }
    return printed;
  }
  std::string operator()(const std::string& text) {
    return (*this)({{.name = "Module1", .text = text}});
  }
  /// The statements of a procedure; the first stands in line 1.
  std::string statements(const std::string& lines) {
    return (*this)("Sub Main(): " + lines + "\nEnd Sub\n");
  }
};

}  // namespace macros
