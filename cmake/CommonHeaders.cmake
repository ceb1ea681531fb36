# Compiles CommonHeaders.h once, for all modules and all build folders with the same options. Reading the standard
# library would otherwise be nearly half of what a file takes to compile.
option(NORVALE_COMMON_HEADERS "Use the precompiled common headers; off shows which files lack an include" ON)
if(NOT NORVALE_COMMON_HEADERS OR NOT CMAKE_CXX_COMPILER_ID STREQUAL "Clang")
  return()
endif()

string(TOUPPER "${CMAKE_BUILD_TYPE}" build_type)
separate_arguments(flags UNIX_COMMAND "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${build_type}} -std=c++2b -fPIC")
list(APPEND flags -fpch-instantiate-templates -Xclang -fno-pch-timestamp)
file(STRINGS "${CMAKE_SOURCE_DIR}/cmake/CommonHeaders.h" headers REGEX "^#include")
# Made of the system's headers alone, it names no place of this project and is the same to the byte everywhere: the
# folder may be moved, and a copy of it finds in ccache what was compiled before.
list(TRANSFORM headers REPLACE ".*<(.*)>.*" "-include;\\1")
set(compile ${CMAKE_CXX_COMPILER} ${flags} ${headers} -x c++-header /usr/include/stdc-predef.h)

# An update of the system changes headers or the compiler, and clang then refuses what it compiled before. So the file
# is named after all that is in it, and every build looks whether that has changed. A package's headers keep their old
# dates, but the folders that they are put into get new ones.
execute_process(COMMAND ${CMAKE_CXX_COMPILER} --version OUTPUT_VARIABLE contents COMMAND_ERROR_IS_FATAL ANY)
execute_process(COMMAND ${compile} -M OUTPUT_VARIABLE files COMMAND_ERROR_IS_FATAL ANY)
string(REGEX MATCHALL "/[^ \n]+" files "${files}")
foreach(file IN LISTS files)
  file(SHA1 "${file}" hash)
  string(APPEND contents "${hash}")
  cmake_path(GET file PARENT_PATH folder)
  list(APPEND folders "${folder}")
endforeach()
list(REMOVE_DUPLICATES folders)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS cmake/CommonHeaders.h ${files} ${folders})
string(SHA1 key "${flags} ${headers} ${contents}")
string(SUBSTRING "${key}" 0 12 key)
set(common_headers "${CMAKE_SOURCE_DIR}/build/headers/${key}.pch")

if(NOT EXISTS "${common_headers}")
  file(MAKE_DIRECTORY "${CMAKE_SOURCE_DIR}/build/headers")
  string(RANDOM LENGTH 8 name)
  execute_process(COMMAND ${compile} -o "${common_headers}.${name}" COMMAND_ERROR_IS_FATAL ANY)
  file(RENAME "${common_headers}.${name}" "${common_headers}")
endif()
add_compile_options("$<$<COMPILE_LANGUAGE:CXX>:-fPIC;SHELL:-include-pch \"${common_headers}\">")
