# corvinaLibrary(folder uses… [PRIVATE uses…]): a static library of all sources below the folder, named after it, and a
# test program for each folder in it that holds *Tests.cpp. A test is named after its folder. *Testing.cpp are helpers of
# tests and part of the library. It is linked as CorvinaStoreUI::name. Targets and functions carry the project's name,
# since a host has some of its own that are called Media or library, and CMake knows all of them everywhere.
function(corvinaLibrary folder)
  cmake_parse_arguments(PARSE_ARGV 1 USES "" "" "PRIVATE")
  get_filename_component(name ${folder} NAME)
  file(GLOB_RECURSE sources RELATIVE ${PROJECT_SOURCE_DIR} CONFIGURE_DEPENDS ${folder}/*.cpp)
  set(tests ${sources})
  list(FILTER tests INCLUDE REGEX "Tests\\.cpp$")
  list(FILTER sources EXCLUDE REGEX "(Tests|/main)\\.cpp$")

  if(NOT FOR_DEVELOPERS)
    list(FILTER sources EXCLUDE REGEX "Testing\\.cpp$")
  endif()

  set(target ${PROJECT_NAME}-${name})
  set(uses ${USES_UNPARSED_ARGUMENTS})
  list(TRANSFORM uses PREPEND ${PROJECT_NAME}::)
  add_library(${target} ${sources})
  add_library(${PROJECT_NAME}::${name} ALIAS ${target})
  target_compile_features(${target} PUBLIC cxx_std_20)
  target_include_directories(${target} PUBLIC $<BUILD_INTERFACE:${PROJECT_SOURCE_DIR}>)
  target_link_libraries(${target} PUBLIC ${uses} PRIVATE ${USES_PRIVATE})
  if(PROJECT_IS_TOP_LEVEL AND NOT folder MATCHES "^Platform/")  # painting and layout, which take the time, lie there
    target_compile_options(${target} PRIVATE "$<$<CONFIG:Release>:-O1;-Wno-maybe-uninitialized>")
  endif()
  # Sources that are compiled together: a new one joins its group and moves no others, and a library that has grown
  # halves its groups, so nothing else can clash.
  set_target_properties(${target} PROPERTIES UNITY_BUILD_MODE GROUP EXPORT_NAME ${name})
  if(NOT FOR_DEVELOPERS)  # a host may link it into a shared object
    set_target_properties(${target} PROPERTIES POSITION_INDEPENDENT_CODE ON)
    target_compile_options(${target} PRIVATE -fno-semantic-interposition)
  endif()
  list(LENGTH sources count)
  set(groups 1)
  while(groups LESS 16 AND count GREATER 40)
    math(EXPR groups "${groups} * 2")
    math(EXPR count "${count} / 2")
  endwhile()
  foreach(source ${sources})
    string(MD5 hash ${source})
    string(SUBSTRING ${hash} 0 1 digit)
    math(EXPR group "0x${digit} * ${groups} / 16")
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${group})
  endforeach()
  corvinaCompileChangedAlone(${name} ${sources} ${tests})

  if(NOT FOR_DEVELOPERS OR NOT BUILD_TESTING)
    return()
  endif()
  set(folders)
  foreach(test ${tests})
    get_filename_component(test_folder ${test} DIRECTORY)
    list(APPEND folders ${test_folder})
  endforeach()
  list(REMOVE_DUPLICATES folders)
  foreach(test_folder ${folders})
    set(own ${tests})
    list(FILTER own INCLUDE REGEX "^${test_folder}/[^/]+$")
    string(REPLACE "/" "." program ${test_folder})
    add_executable(${program}.tests ${own} Tests/Checkers.cpp)
    target_link_libraries(${program}.tests PRIVATE ${target} ${USES_PRIVATE} GTest::gmock_main)
    set_target_properties(${program}.tests PROPERTIES UNITY_BUILD_BATCH_SIZE 0)  # all together
    add_test(NAME ${test_folder} COMMAND ${program}.tests --gtest_brief=1 WORKING_DIRECTORY ${CMAKE_BINARY_DIR})
    # Wherever they run: no proxy for servers of their own, no sound that somebody hears, and nothing that people set for
    # their desktop or for the app.
    set(unwanted QT_SCALE_FACTOR QT_SCREEN_SCALE_FACTORS QT_FONT_DPI QT_USE_PHYSICAL_DPI LOG_DEBUG FEATURE_FLAGS)
    list(TRANSFORM unwanted APPEND "=unset:")
    set_tests_properties(${test_folder} PROPERTIES
      ENVIRONMENT "TZ=UTC;TMPDIR=${CMAKE_BINARY_DIR};no_proxy=127.0.0.1,localhost;PULSE_SERVER=unix:/nowhere"
      ENVIRONMENT_MODIFICATION "${unwanted}"
      FAIL_REGULAR_EXPRESSION "] 0 tests from |QPainter::")
  endforeach()
endfunction()

# A source that has been changed since the build folder was begun leaves its group for good, so that the next change to it
# takes seconds. After a change to many, such as a merge, all begin together again.
function(corvinaCompileChangedAlone name)
  set(begun ${CMAKE_BINARY_DIR}/CMakeFiles/${name}.begun)
  set(changed)
  foreach(source ${ARGN})
    if(${PROJECT_SOURCE_DIR}/${source} IS_NEWER_THAN ${begun})
      list(APPEND changed ${source})
    endif()
  endforeach()
  list(LENGTH changed count)
  if(count GREATER 30 OR NOT EXISTS ${begun})
    file(TOUCH ${begun})
  elseif(changed)
    set_source_files_properties(${changed} PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON)
  endif()
endfunction()

# Compiles the files of a folder into a source, so that a program finds them wherever it is. The source includes
# resources.inc, which has a line for each: {"name", {"bytes", size}},
function(corvinaEmbed source folder)
  file(GLOB files CONFIGURE_DEPENDS ${folder}/*)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${files})
  set(table)
  foreach(file ${files})
    get_filename_component(name ${file} NAME)
    file(SIZE ${file} size)
    file(READ ${file} bytes HEX)
    string(REGEX REPLACE "(..)" "\\\\x\\1" bytes "${bytes}")
    string(APPEND table "{\"${name}\", {\"${bytes}\", ${size}}},\n")
  endforeach()
  set(generated ${CMAKE_CURRENT_BINARY_DIR}/resources)
  file(CONFIGURE OUTPUT ${generated}/resources.inc CONTENT "${table}" @ONLY)  # written only when it changes
  set_source_files_properties(${source} PROPERTIES INCLUDE_DIRECTORIES ${generated} SKIP_UNITY_BUILD_INCLUSION ON)
endfunction()
