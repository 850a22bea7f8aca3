// What plug-ins want to know from the user, as it is kept between their runs: bytes that only they
// understand.
#pragma once

#include <algorithm>
#include <string>

namespace plugins {

/// `Block` is the record of a filter or of a format.
template <class Block>
void putParameters(const std::string& parameters, Block& block) {
  std::copy_n(parameters.data(), std::min(parameters.size(), sizeof(block.parameters)),
              block.parameters);
}
template <class Block>
std::string parametersIn(const Block& block) {
  return {reinterpret_cast<const char*>(block.parameters), sizeof(block.parameters)};
}

/// For settings and macros, without the empty room at the end; and back.
std::string toText(const std::string& parameters);
std::string fromText(const std::string& text);

}  // namespace plugins
