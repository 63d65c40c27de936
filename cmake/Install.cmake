# What a host finds with find_package(CorvinaStoreUI): the libraries that are there so far, their headers, and what they
# need themselves.
include(GNUInstallDirs)
get_property(targets DIRECTORY PROPERTY BUILDSYSTEM_TARGETS)
list(FILTER targets EXCLUDE REGEX "\\.tests$")
install(TARGETS ${targets} EXPORT CorvinaStoreUI INCLUDES DESTINATION ${CMAKE_INSTALL_INCLUDEDIR}/CorvinaStoreUI)
install(DIRECTORY Platform AppFamily CorvinaStoreUI DESTINATION ${CMAKE_INSTALL_INCLUDEDIR}/CorvinaStoreUI
  FILES_MATCHING PATTERN "*.h" PATTERN "*Testing.h" EXCLUDE PATTERN Resources EXCLUDE)
install(FILES CorvinaStoreUI/Resources/Strings.json DESTINATION ${CMAKE_INSTALL_DATADIR}/CorvinaStoreUI)  # to replace
set(package ${CMAKE_INSTALL_LIBDIR}/cmake/CorvinaStoreUI)
install(EXPORT CorvinaStoreUI NAMESPACE CorvinaStoreUI:: DESTINATION ${package} FILE CorvinaStoreUITargets.cmake)
# CMake must not find the file in these sources, should the library be installed beside them.
install(FILES cmake/Config.cmake DESTINATION ${package} RENAME CorvinaStoreUIConfig.cmake)
