/*
 * Finds the length of one drawing unit from $INSUNITS, if it holds a number of the table, and
 * otherwise from $MEASUREMENT, which chooses between inches and millimetres.
 */
#include "filters/foreign/dxf/Units.h"

namespace foreign::dxf {

double unitOf(const File& file) {
  constexpr std::pair<int, double> millimetres[] = {
      {1, 25.4}, {2, 304.8},  {4, 1},      {5, 10},     {6, 1000},
      {7, 1e6},  {9, 0.0254}, {10, 914.4}, {13, 0.001}, {14, 100}};
  for (const auto& [number, length] : millimetres) {
    if (number == entryOf(file.variables, "$INSUNITS").whole(70))
      return length * unitsPerMillimetre;
  }
  // Without the variable 1 is assumed, and so millimetres.
  return entryOf(file.variables, "$MEASUREMENT").whole(70, 1) == 0 ? unitsPerInch
                                                                   : unitsPerMillimetre;
}

}  // namespace foreign::dxf
