# What authors of plug-ins and components get: headers, samples and a package for find_package().

# Nothing else of the program is in them. What a header includes has to be here too; a test builds all
# samples with them.
set(headers ${CMAKE_SOURCE_DIR}/platform)
foreach(name IN ITEMS Automation Bstr Crossing Dispatch Error Events Guid SafeArray Shared Unknown Variant)
  install(FILES ${headers}/com/${name}.h DESTINATION include/pelitrex/com)
endforeach()
install(DIRECTORY ${headers}/com/plugins DESTINATION include/pelitrex/com)
install(FILES ${headers}/base/Geometry.h ${headers}/base/TextId.h DESTINATION include/pelitrex/base)
install(FILES ${headers}/plugins/ImagePlugin.h DESTINATION include/pelitrex)

set(PLUGIN_HEADERS "\${CMAKE_CURRENT_LIST_DIR}/../../../include/pelitrex")
configure_file(${CMAKE_CURRENT_LIST_DIR}/package/PelitrexConfig.cmake.in
  ${CMAKE_BINARY_DIR}/package/installed/PelitrexConfig.cmake @ONLY)
include(CMakePackageConfigHelpers)
write_basic_package_version_file(${CMAKE_BINARY_DIR}/package/installed/PelitrexConfigVersion.cmake
  COMPATIBILITY SameMajorVersion)
install(FILES ${CMAKE_BINARY_DIR}/package/installed/PelitrexConfig.cmake
  ${CMAKE_BINARY_DIR}/package/installed/PelitrexConfigVersion.cmake DESTINATION lib/cmake/Pelitrex)

# The same for the samples where the program is built.
set(PLUGIN_HEADERS
  "${CMAKE_BINARY_DIR}/include/com ${CMAKE_BINARY_DIR}/include/base ${headers}/plugins")
configure_file(${CMAKE_CURRENT_LIST_DIR}/package/PelitrexConfig.cmake.in
  ${CMAKE_BINARY_DIR}/package/here/PelitrexConfig.cmake @ONLY)
set(Pelitrex_DIR ${CMAKE_BINARY_DIR}/package/here)
