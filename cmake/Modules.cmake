# norvale_module(NAME [USES module ...] [LINKS library ...] [HIDES library ...])
#
# Makes the static library NAME from the *.cpp files of the calling folder and of the folders in it. Its headers are
# included as <NAME/Header.h>, whatever folder they lie in, and only by modules that name it in USES, directly or through
# a module they use. Inside the module, "Header.h" is enough. So it is with the headers of what it LINKS, but those of
# what it HIDES are only for itself and its tests.
# The files of Tests/NAME become the program NAMETests, which ctest runs as one test.
function(norvale_module name)
  cmake_parse_arguments(module "" "" "USES;LINKS;HIDES" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS "${CMAKE_CURRENT_SOURCE_DIR}/*.cpp")
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$") # a program beside the library
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS "${CMAKE_CURRENT_SOURCE_DIR}/*.h")
  if(sources)
    add_library(${name} STATIC ${sources} ${headers})
    set(scope PUBLIC)
    target_compile_options(${name} PRIVATE ${NORVALE_WARNINGS})
  else()
    add_library(${name} INTERFACE)
    set(scope INTERFACE)
  endif()
  norvale_share_headers(${name} ${scope} ${headers})
  target_link_libraries(${name} ${scope} ${module_USES} ${module_LINKS})
  if(module_HIDES)
    target_link_libraries(${name} PRIVATE ${module_HIDES})
  endif()
  norvale_tests(${name} ${module_HIDES})
endfunction()

# The module's headers appear side by side in a folder of its name, in an include folder of its own.
function(norvale_share_headers name scope)
  set(shared "${CMAKE_BINARY_DIR}/include/${name}")
  file(REMOVE_RECURSE "${shared}")
  file(MAKE_DIRECTORY "${shared}/${name}")
  foreach(header IN LISTS ARGN)
    get_filename_component(file "${header}" NAME)
    if(EXISTS "${shared}/${name}/${file}")
      message(FATAL_ERROR "${name} has two headers named ${file}")
    endif()
    file(CREATE_LINK "${header}" "${shared}/${name}/${file}" SYMBOLIC)
  endforeach()
  target_include_directories(${name} ${scope} "${shared}")
  if(NOT scope STREQUAL INTERFACE)
    target_include_directories(${name} PRIVATE "${shared}/${name}")
  endif()
endfunction()

# norvale_tests(NAME [module ...]): the test program of one module; further modules are what only its tests use.
function(norvale_tests name)
  file(GLOB tests CONFIGURE_DEPENDS "${CMAKE_SOURCE_DIR}/Tests/${name}/*.cpp")
  if(NOT tests OR TARGET ${name}Tests)
    return()
  endif()
  add_executable(${name}Tests ${tests})
  target_compile_options(${name}Tests PRIVATE ${NORVALE_WARNINGS})
  target_include_directories(${name}Tests PRIVATE "${CMAKE_SOURCE_DIR}/Tests")
  target_link_libraries(${name}Tests PRIVATE ${name} ${ARGN} GTest::gmock GTest::gtest_main)
  if(CMAKE_CURRENT_SOURCE_DIR MATCHES "/Sources/[^/]+$")
    target_link_libraries(${name}Tests PRIVATE AppTexts)
  endif()
  add_test(NAME ${name} COMMAND ${name}Tests --gtest_brief=1)
  set_tests_properties(${name} PROPERTIES TIMEOUT 300 ENVIRONMENT "QT_QPA_PLATFORM=offscreen")
endfunction()

# A new case doesn't compile until every `switch` over it answers.
set(NORVALE_WARNINGS -Wall -Wextra -Wshadow -Wno-missing-field-initializers -Wno-missing-designated-field-initializers
    -Wno-deprecated-declarations -Werror=switch -Werror=return-type)
