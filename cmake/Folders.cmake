# The folders of src in their order.
if(WIN32)
  set(platform shlwapi shell32 ole32 uuid version)
endif()
add_folder(rtl ${platform})
add_folder(shared rtl)
add_folder(sourcemodel shared)
add_folder(engine shared)
