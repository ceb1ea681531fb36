# The build makes the bundle Norvale.app in its own folder, ready to run, and beside it the one of the App Store. They
# are the same app to macOS, but in the sandbox it keeps its files in another place.
set(NORVALE_APP "${CMAKE_BINARY_DIR}/Norvale.app")
set(NORVALE_APP_STORE_APP "${CMAKE_BINARY_DIR}/AppStore/Norvale.app")
set(NORVALE_IDENTIFIER com.norvale.Norvale)

# norvale_bundle_program(TARGET IDENTIFIER [APP]): puts a program into Norvale.app, or into another bundle, and signs it
# each time it is linked.
function(norvale_bundle_program target identifier)
  set(app "${NORVALE_APP}")
  if(ARGN)
    set(app "${ARGN}")
  endif()
  target_compile_options(${target} PRIVATE ${NORVALE_WARNINGS})
  set_target_properties(${target} PROPERTIES RUNTIME_OUTPUT_DIRECTORY "${app}/Contents/MacOS")
  norvale_sign(${target} ${identifier})
endfunction()
