#include "module/states/StateIds.h"

#include "tools/base/IDrawState.h"

namespace {

struct Id {
  int number;
  std::uint8_t distinct;
};

constexpr Id alike[] = {
    {1, 0xE2},   {2, 0xDB},   {3, 0xBC},   {4, 0xB7},   {5, 0xB8},   {6, 0xB6},   {7, 0xBE},
    {10, 0xE7},  {11, 0xCF},  {12, 0xD8},  {13, 0xF7},  {14, 0xB3},  {15, 0xB4},  {16, 0xB5},
    {17, 0xEE},  {18, 0xEF},  {19, 0xAC},  {20, 0xF1},  {22, 0xC0},  {23, 0xA2},  {24, 0xDA},
    {25, 0xC2},  {26, 0xC1},  {27, 0xE5},  {28, 0xCE},  {29, 0xC3},  {31, 0xDF},  {32, 0xE0},
    {33, 0xE1},  {34, 0xA5},  {35, 0xA7},  {36, 0xA6},  {37, 0xED},  {38, 0xE4},  {39, 0xE3},
    {42, 0xC5},  {43, 0xC7},  {45, 0xD7},  {46, 0xD6},  {48, 0xEA},  {51, 0xF2},  {54, 0xAF},
    {55, 0xB1},  {56, 0xB0},  {57, 0xEC},  {58, 0xAD},  {59, 0xAA},  {60, 0xBB},  {62, 0xBD},
    {63, 0xB9},  {64, 0xD4},  {65, 0xA3},  {66, 0xF6},  {67, 0xDD},  {68, 0xC4},  {69, 0xDE},
    {70, 0xE6},  {71, 0xC9},  {72, 0xF3},  {73, 0xC6},  {74, 0xA4},  {75, 0xCB},  {76, 0xCA},
    {77, 0xCC},  {78, 0xCD},  {79, 0xB2},  {80, 0xBF},  {81, 0xD5},  {100, 0xE8}, {101, 0xE9},
    {102, 0xF0}, {103, 0xBA}, {104, 0xF5}, {106, 0xEB}, {108, 0xD3}, {109, 0xD2}, {110, 0xAE},
    {111, 0xD0}, {112, 0xD1}, {113, 0xAB}, {114, 0xF4}, {115, 0xA8}, {116, 0xA9}, {117, 0xDC},
    {118, 0xD9}, {119, 0xC8},
};

}  // namespace

std::unordered_map<int, GUID> stateIds() {
  std::unordered_map<int, GUID> ids{
      {120, "88b40185-1463-11d4-b6c3-009027912773"_guid},
      {121, "6d964003-19ed-11d4-b6f6-009027586c74"_guid},
      {122, "cda96ff1-22a9-11d4-b6eb-009027912a42"_guid},
      {123, "c2cbdd22-1528-11d4-b70f-009027575a11"_guid},
  };
  for (const Id& id : alike) ids.emplace(id.number, stateClass(id.distinct));
  return ids;
}
