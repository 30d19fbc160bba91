# What only Windows has: the library, and the stand-in for its host.
if(WIN32)
  add_subdirectory(src/host/library)
  if(TESTS)
    add_subdirectory(devhost)
  endif()
endif()
