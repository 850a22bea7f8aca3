# Compiler switches that hold for the whole program.

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/ccache)
endif()

add_compile_options(-Wall -Wextra -Wimplicit-fallthrough)
# GCC 12 sees overlaps and overflows in joined strings where there are none.
add_compile_options(-Wno-restrict -Wno-stringop-overflow -Wno-array-bounds)
if(CCACHE)
  add_compile_options(-fpch-preprocess)
endif()

# Floating point must give the same pixels and the same coordinates on every machine.
add_compile_options(-ffp-contract=off)

if(SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-omit-frame-pointer -O1)
  add_link_options(-fsanitize=address,undefined)
endif()
