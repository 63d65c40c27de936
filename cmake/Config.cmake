include(CMakeFindDependencyMacro)
find_dependency(Qt6 COMPONENTS Gui DBus)
find_dependency(kissfft COMPONENTS SHARED)
include(${CMAKE_CURRENT_LIST_DIR}/CorvinaStoreUITargets.cmake)
