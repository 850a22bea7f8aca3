// The functions of the most used containers, optimised. Tests are compiled without that, and the
// linker keeps the first of equal functions for the whole program: it would work with slow ones.

#include <cstdint>
#include <string>
#include <vector>

template class std::basic_string<char>;
template class std::vector<std::uint8_t>;
template class std::vector<std::uint32_t>;
template class std::vector<double>;
