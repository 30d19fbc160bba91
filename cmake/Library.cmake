# What only Windows has: the library, and the stand-in for its host.
if(WIN32)
  add_subdirectory(src/host/library)
  if(TESTS)
    add_custom_target(clients)   # the programs that use the library as its hosts do; their tests have the same label
    add_subdirectory(devhost)
  endif()
endif()
