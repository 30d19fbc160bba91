# The folders of src in their order: each is a library that may use those above it (tests/CheckIncludes.cmake).
set(folders_in_order
  rtl          # text, files, properties by name, settings, services
  shared       # the product's own basics
  ui           # controls, forms, layout, actions
  sourcemodel  # code items, languages, tokenizers, parsers, module cache
  controls     # the product's own controls, which know languages and item kinds
  engine       # editing a module's text against its model
  session      # the front module, the caret's entity, the user's options
  refactoring  # the commands on entities, one editor for each language; snippets and macros
  wizards      # templates and text tools
  dialogs      # an entity as a form
  commands     # the table, and what it asks of windows
  indexer      # tool windows
  explorer
  options      # the options dialog and its pages
  product      # everything in the order of its start
)
if(WIN32)
  list(APPEND folders_in_order com host)
endif()

# To read the standard library's headers takes longer than all else in many sources, so they are read once. The headers
# of the house are left out: a change of one would compile everything anew.
set(standard_headers <algorithm> <array> <chrono> <deque> <filesystem> <functional> <map> <memory> <mutex> <optional>
  <set> <span> <string> <utility> <variant> <vector>)

# A folder's sources for Windows stand in a folder "win" or are named "*Win.cpp"; its "*Native.cpp" take their place
# elsewhere. What stands in a folder "library" is only for the DLL.
set(above)
foreach(folder ${folders_in_order})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/library/")
  if(WIN32)
    list(FILTER sources EXCLUDE REGEX "Native\\.cpp$")
  else()
    list(FILTER sources EXCLUDE REGEX "/win/|Win\\.cpp$")
  endif()
  if(sources)
    add_library(${folder} STATIC ${sources})
    if(NOT folder MATCHES "^(com|host)$")   # windows.h has macros that other sources can't stand
      set(alone ${sources})
      list(FILTER alone INCLUDE REGEX "/win/|Win\\.cpp$")
      set_source_files_properties(${alone} PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON)
    endif()
    if(folder STREQUAL options)   # each page calls its table "Rows"
      set_target_properties(options PROPERTIES UNITY_BUILD OFF)
    endif()
    target_link_libraries(${folder} PUBLIC ${above})
    if(folder STREQUAL rtl)
      target_precompile_headers(rtl PRIVATE ${standard_headers})
    else()
      target_precompile_headers(${folder} REUSE_FROM rtl)
    endif()
    set(above ${folder})
    list(APPEND folders ${folder})
  endif()
endforeach()

add_subdirectory(src/ui/pictures)
target_link_libraries(ui PUBLIC pictures)

# The system's own headers must not get in the way of another compiler: it sees this folder of them alone.
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/boost)
file(CREATE_LINK /usr/include/boost ${CMAKE_BINARY_DIR}/boost/boost SYMBOLIC)
target_include_directories(wizards SYSTEM PRIVATE ${CMAKE_BINARY_DIR}/boost)

# Checks spelling. The set-up fetches its source, which has a style of its own: our warnings and checks are not for it.
set(HUNSPELL /usr/local/src/hunspell-trixie)
if(NOT EXISTS ${HUNSPELL}/license.hunspell)
  message(FATAL_ERROR "The source of hunspell is not in ${HUNSPELL}: scripts/setup fetches it.")
endif()
file(GLOB sources ${HUNSPELL}/src/hunspell/*.cxx)
add_library(hunspell STATIC ${sources})
target_compile_definitions(hunspell PUBLIC HUNSPELL_STATIC)
target_compile_options(hunspell PRIVATE -w -O2 -fno-sanitize=all)
target_include_directories(hunspell SYSTEM INTERFACE ${HUNSPELL}/src)
# Its own way to open a file knows no name beyond the code page; ours is in shared/spelling.
set_source_files_properties(${HUNSPELL}/src/hunspell/csutil.cxx PROPERTIES COMPILE_DEFINITIONS myopen=open_by_ansi_name)
target_link_libraries(shared PRIVATE hunspell)

if(WIN32)
  target_link_libraries(rtl PUBLIC shlwapi shell32 ole32 oleaut32 uuid version comctl32 uxtheme gdi32 comdlg32 winspool oleacc)
endif()

# The files in the folders "defaults" are built into the program (shared/files/DefaultFiles.h).
file(GLOB defaults CONFIGURE_DEPENDS src/*/defaults/*)
add_custom_command(OUTPUT generated/DefaultFiles.cpp DEPENDS ${defaults} cmake/DefaultFiles.cmake
  COMMAND ${CMAKE_COMMAND} -D SOURCE=${CMAKE_SOURCE_DIR}/src -P ${CMAKE_SOURCE_DIR}/cmake/DefaultFiles.cmake
  WORKING_DIRECTORY ${CMAKE_BINARY_DIR}/generated VERBATIM)
target_sources(shared PRIVATE ${CMAKE_BINARY_DIR}/generated/DefaultFiles.cpp)
