# What only Windows has: the library, and the stand-in for its host.
if(WIN32)
  add_folder(com ui oleaut32)
  add_folder(host com commands)
  add_subdirectory(src/host/library)
  if(TESTS)
    add_subdirectory(devhost)
  endif()
endif()
