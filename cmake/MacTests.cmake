# norvale_mac_tests(NAME [USERS user…] [USES module…] [INSTALLS app…] [MACS number] [APP_STORE])
#
# Makes the program NAMEMacTests from the files of Tests/NAME/Mac. For each of the users, 501 (the person at the Mac, the
# default) and 0 (the system), ctest runs it inside a private Mac of its own with a fresh disk: there is a home folder,
# launchd runs, and the system's tools are at their real paths. With APP_STORE they are in a sandbox, like an app from the
# App Store. INSTALLS names bundles that lie in /Applications. Tests that take long are shared out among several MACS.
# Where a private Mac can't run, the tests are skipped.
function(norvale_mac_tests name)
  cmake_parse_arguments(tests APP_STORE "MACS" "USERS;USES;INSTALLS" ${ARGN})
  if("${tests_USERS}" STREQUAL "") # "0" alone counts as false
    set(tests_USERS 501)
  endif()
  set(program ${name}MacTests)
  file(GLOB sources CONFIGURE_DEPENDS "${CMAKE_SOURCE_DIR}/Tests/${name}/Mac/*.cpp")
  if(NOT sources)
    message(WARNING "Tests/${name}/Mac has no tests yet")
    return()
  endif()
  add_executable(${program} ${sources})
  target_compile_options(${program} PRIVATE ${NORVALE_WARNINGS})
  target_include_directories(${program} PRIVATE "${CMAKE_SOURCE_DIR}/Tests")
  target_link_libraries(${program} PRIVATE ${tests_USES} GTest::gmock GTest::gtest_main)
  add_dependencies(${program} mac-system)
  set(options)
  if(tests_APP_STORE)
    set(options --app-store)
  endif()
  foreach(app IN LISTS tests_INSTALLS)
    list(APPEND options --install "${app}")
  endforeach()
  if(NOT tests_MACS)
    set(tests_MACS 1)
  endif()
  math(EXPR last "${tests_MACS} - 1")
  foreach(user IN LISTS tests_USERS)
    foreach(share RANGE ${last})
      set(test ${name}.mac.${user})
      if(last)
        string(APPEND test ".${share}")
      endif()
      add_test(NAME ${test}
               COMMAND "${CMAKE_SOURCE_DIR}/Platform/Mac/mac" --fresh --user ${user} ${options}
                       --programs $<TARGET_FILE_DIR:${program}>
                       /usr/libexec/mac/programs/$<TARGET_FILE_NAME:${program}> --gtest_brief=1)
      set_tests_properties(${test} PROPERTIES
        TIMEOUT 600 SKIP_RETURN_CODE 77
        ENVIRONMENT "MAC_SYSTEM=${CMAKE_BINARY_DIR}/system;QT_QPA_PLATFORM=offscreen;GTEST_TOTAL_SHARDS=${tests_MACS};GTEST_SHARD_INDEX=${share}")
    endforeach()
  endforeach()
endfunction()
