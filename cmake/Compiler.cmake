if((CMAKE_CXX_COMPILER_ID STREQUAL Clang AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 16)
   OR (CMAKE_CXX_COMPILER_ID STREQUAL GNU AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 12))
  message(FATAL_ERROR "${PROJECT_NAME} needs g++ 12 or clang 16, or newer. ${CMAKE_BINARY_DIR} keeps its compiler: "
                      "remove it before you choose another.")
endif()

add_compile_definitions(QT_NO_KEYWORDS)
if(CMAKE_UNITY_BUILD)  # sources that are compiled together are included, and what they keep for themselves is no header's
  add_compile_options(-Wno-subobject-linkage)
endif()

if(NOT PROJECT_IS_TOP_LEVEL)  # the host's project says how it is compiled, but what it forbids itself is allowed here
  add_compile_options(-w -UQT_NO_CAST_FROM_ASCII -UQT_RESTRICTED_CAST_FROM_ASCII -UQT_NO_CAST_TO_ASCII
                      -UQT_NO_CAST_FROM_BYTEARRAY -UQT_NO_URL_CAST_FROM_STRING)
  set_property(DIRECTORY PROPERTY SYSTEM ON)  # nor is it warned of what stands in headers
  return()
endif()

# A compiler takes up to 1.5 GB. More of them than the memory holds only wait for the disk.
cmake_host_system_information(RESULT memory QUERY TOTAL_PHYSICAL_MEMORY)
math(EXPR compilers "${memory} / 1500")
if(compilers EQUAL 0)
  set(compilers 1)
endif()
set_property(GLOBAL APPEND PROPERTY JOB_POOLS ${PROJECT_NAME}=${compilers})
set(CMAKE_JOB_POOL_COMPILE ${PROJECT_NAME})
set(CMAKE_JOB_POOL_LINK ${PROJECT_NAME})

# g++ 12 sees overlapping copies in optimised string additions where there are none. What newer compilers warn of keeps
# nobody from building: only .ci/run takes warnings for errors.
add_compile_options(-Wall -Wextra -Wno-overloaded-virtual -Wno-restrict)
if(CMAKE_CXX_COMPILER_ID MATCHES Clang)  # it doesn't know all that g++ is told
  add_compile_options(-Wno-unknown-pragmas -Wno-unknown-warning-option -Wno-unused-command-line-argument)
endif()

# g++ needs a tenth less time if it doesn't begin to tidy its memory before 500 MB.
add_compile_options("SHELL:--param ggc-min-heapsize=500000")

if(SANITIZE)
  # A third less work for the compiler than with -O1, and the tests run as fast. With -O0 some take three times as long.
  add_compile_options(-Og)

  # The address checker finds what the four left out would, which alone double the time that a file takes.
  add_compile_options(-fsanitize=address,undefined -fno-sanitize=null,alignment,object-size,vptr
                      -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)

  # Kernels that shift programs by up to 32 bits may put one where the address checker keeps its own memory.
  add_link_options($<$<STREQUAL:$<TARGET_PROPERTY:TYPE>,EXECUTABLE>:-no-pie>)

  # Programs start with the __wrap_main of this file, which calls theirs.
  add_link_options(LINKER:--wrap=main)
  set_source_files_properties(Tests/Checkers.cpp PROPERTIES COMPILE_DEFINITIONS WRAPS_MAIN)
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# The cache is shared by all working copies of a machine, so paths are taken relative to this one. In a path with a blank
# it would write dependencies that break the other copies.
find_program(CCACHE ccache)
if(CCACHE AND NOT PROJECT_SOURCE_DIR MATCHES " ")
  set(CMAKE_CXX_COMPILER_LAUNCHER
      env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()
