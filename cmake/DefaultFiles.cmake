# Makes DefaultFiles.cpp: the files in the folders "defaults" of SOURCE, by their names, for shared/files/DefaultFiles.h.
file(GLOB files ${SOURCE}/*/defaults/*)
foreach(file ${files})
  file(READ ${file} text)
  cmake_path(GET file FILENAME name)
  string(APPEND table "{L\"${name}\", R\"~~(${text})~~\"},\n")
endforeach()
file(WRITE DefaultFiles.cpp "#include <string_view>
#include <utility>
extern const std::pair<std::wstring_view, std::string_view> DefaultFiles[] = {\n${table}{}};\n")
