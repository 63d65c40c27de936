# One program of all benchmarks in the folder; each file is named after what it measures.
function(benchmarks folder library)
  file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  if(sources)
    add_executable(benchmarks ${sources})
    target_link_libraries(benchmarks PRIVATE ${PROJECT_NAME}::${library} benchmark::benchmark_main)
    set_target_properties(benchmarks PROPERTIES UNITY_BUILD OFF)  # each measures pages of its own by the same names
  endif()
endfunction()

# Each file of the folder is a program of that name.
function(tools folder library)
  file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  foreach(source ${sources})
    get_filename_component(name ${source} NAME_WE)
    add_executable(${name} ${source} ${PROJECT_SOURCE_DIR}/Tests/Checkers.cpp)
    target_link_libraries(${name} PRIVATE ${PROJECT_NAME}::${library})
  endforeach()
endfunction()
