# The library that knows the structure of PDF files. One header of its version 11.3 makes a vector of a
# class that is not complete yet, which C++20 forbids: a copy comes first that leaves the functions in
# question to the library.
pkg_check_modules(QPDF REQUIRED IMPORTED_TARGET GLOBAL libqpdf)
find_file(header qpdf/JSON.hh REQUIRED NO_CACHE)
file(READ ${header} text)
string(REGEX REPLACE "JSON_array\\(\\) :[^{]*{[^}]*}" "JSON_array();" text "${text}")
string(REPLACE "virtual ~JSON_array() = default;" "virtual ~JSON_array();" text "${text}")
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/include/qpdf-mended/qpdf/JSON.hh CONTENT "${text}" @ONLY)
target_include_directories(PkgConfig::QPDF BEFORE INTERFACE ${CMAKE_BINARY_DIR}/include/qpdf-mended)
