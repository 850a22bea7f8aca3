# Compiler switches that hold for the whole program.

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/ccache ${CMAKE_SOURCE_DIR})
endif()

add_compile_options(-Wall -Wextra -Wimplicit-fallthrough)
# What nobody calls is left out, and libraries that only this needs: each makes every start longer.
add_link_options(-fuse-ld=lld LINKER:--gc-sections,--as-needed)
# The standard library's stable_sort uses what it has declared to be outdated.
add_compile_options(-Wno-deprecated-declarations)
# What is not named in {.name = …} has its usual value.
add_compile_options(-Wno-missing-designated-field-initializers)

# A precompiled header serves as long as what it includes says the same, whenever that was written.
add_compile_options("SHELL:-Xclang -fno-pch-timestamp")

# Floating point must give the same pixels and the same coordinates on every machine.
add_compile_options(-ffp-contract=off)

if(SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined
                      -fno-omit-frame-pointer -O2)
  add_link_options(-fsanitize=address,undefined)
  add_compile_definitions(SANITIZED)
endif()
