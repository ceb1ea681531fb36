# The build makes the bundle Norvale.app in its own folder, ready to run.
set(NORVALE_APP "${CMAKE_BINARY_DIR}/Norvale.app")
set(NORVALE_IDENTIFIER com.norvale.Norvale)

# norvale_bundle_program(TARGET IDENTIFIER): puts a program into Norvale.app and signs it each time it is linked.
function(norvale_bundle_program target identifier)
  target_compile_options(${target} PRIVATE ${NORVALE_WARNINGS})
  set_target_properties(${target} PROPERTIES RUNTIME_OUTPUT_DIRECTORY "${NORVALE_APP}/Contents/MacOS")
  norvale_sign(${target} ${identifier})
endfunction()
