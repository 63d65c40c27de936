include(CMakeFindDependencyMacro)
find_dependency(Qt6 COMPONENTS Gui DBus)
find_dependency(ICU COMPONENTS i18n uc)
include(${CMAKE_CURRENT_LIST_DIR}/CorvinaStoreUITargets.cmake)
