add_compile_definitions(QT_NO_KEYWORDS)
if(CMAKE_UNITY_BUILD)  # sources that are compiled together are included, and what they keep for themselves is no header's
  add_compile_options(-Wno-subobject-linkage)
endif()
if(NOT PROJECT_IS_TOP_LEVEL)  # the host's project says how it is compiled, but what it forbids itself is allowed here
  add_compile_options(-UQT_NO_CAST_FROM_ASCII -UQT_RESTRICTED_CAST_FROM_ASCII -UQT_NO_CAST_TO_ASCII
                      -UQT_NO_CAST_FROM_BYTEARRAY -UQT_NO_URL_CAST_FROM_STRING)
  return()
endif()

# g++ 12 sees overlapping copies in optimised string additions where there are none.
add_compile_options(-Wall -Wextra -Werror -Wno-overloaded-virtual -Wno-restrict)

# g++ needs a tenth less time if it doesn't begin to tidy its memory before 500 MB.
add_compile_options("SHELL:--param ggc-min-heapsize=500000")

if(SANITIZE)
  # A third less work for the compiler than with -O1, and the tests run as fast. With -O0 some take three times as long.
  add_compile_options(-Og)

  # The address checker finds what the four left out would, which alone double the time that a file takes.
  add_compile_options(-fsanitize=address,undefined -fno-sanitize=null,alignment,object-size,vptr
                      -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# The cache is shared by all working copies of a machine, so paths are taken relative to this one.
find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER
      env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()
