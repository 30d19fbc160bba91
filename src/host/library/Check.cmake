# Checks of what ships that need no Windows: what the library exports and asks of the system, its type library, and the files
# that it opens or that have to come with it.
set(LIBRARY ${SHIPPED}/LWQVSHost.dll)
foreach(file lwqvsjumpstart.html lwq_featurestart.htm lw_regexp_syntax.htm NOTICES.md en_US.aff en_US.dic en_US.txt)
  if(NOT EXISTS ${SHIPPED}/${file})
    message(SEND_ERROR "Does not ship: ${file}")
  endif()
endforeach()
execute_process(COMMAND ${OBJDUMP} -p ${LIBRARY} OUTPUT_VARIABLE dump COMMAND_ERROR_IS_FATAL ANY)

string(REGEX REPLACE ".*\\[Ordinal/Name Pointer\\] Table" "" names "${dump}")
string(REGEX REPLACE "\n\n.*" "" names "${names}")
string(REGEX MATCHALL "\\] [A-Za-z@0-9_]+" names "${names}")
list(TRANSFORM names REPLACE "\\] " "")
set(expected DllCanUnloadNow DllGetClassObject DllRegisterServer DllUnregisterServer)
if(NOT names STREQUAL expected)
  message(SEND_ERROR "Exports ${names} instead of ${expected}")
endif()

# Only what each Windows since XP has.
string(REGEX MATCHALL "DLL Name: [^\n]+" libraries "${dump}")
foreach(library ${libraries})
  if(NOT library MATCHES ": (advapi32|comctl32|comdlg32|gdi32|kernel32|msvcrt|ole32|oleacc|oleaut32|shell32|shlwapi|user32|uxtheme|version|winspool)\\.(dll|drv)$"
     AND NOT library MATCHES ": (ADVAPI32|COMCTL32|COMDLG32|GDI32|KERNEL32|OLEACC|OLEAUT32|SHELL32|SHLWAPI|USER32|UxTheme|VERSION|WINSPOOL)\\.(dll|DLL|DRV)$")
    message(SEND_ERROR "Needs a library that is not on every machine: ${library}")
  endif()
endforeach()
string(REGEX MATCHALL "(GetTickCount64|GetSystemTimePreciseAsFileTime|InitOnceExecuteOnce|[A-Za-z]*ConditionVariable[A-Z]*|[A-Za-z]*SRWLock[A-Za-z]*|CreateSymbolicLink[AW]|GetFinalPathNameByHandle[AW]|InitializeCriticalSectionEx)"
  missing "${dump}")
if(missing)
  message(SEND_ERROR "Needs functions that Windows XP lacks: ${missing}")
endif()

file(READ ${LIBRARY} code HEX)
file(READ ${TYPES} types HEX)
string(FIND "${code}" "${types}" found)
if(found LESS 0)
  message(SEND_ERROR "The type library is not among the resources")
endif()
