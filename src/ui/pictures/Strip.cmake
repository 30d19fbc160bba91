# Puts the symbols of TABLE side by side into strip.svg: in colour, and below that greyed.
# Without SYMBOLS each is a plain mark.
file(STRINGS ${TABLE} lines REGEX "^[^#]")
set(left 0)
foreach(line ${lines})
  string(REGEX MATCH "([a-z-]+) +(#[0-9A-F]+)$" line ${line})
  set(colour ${CMAKE_MATCH_2})
  set(symbol "<rect x='3' y='3' width='10' height='10' rx='2' fill='currentColor'/>")
  if(SYMBOLS)
    file(READ ${SYMBOLS}/${CMAKE_MATCH_1}.svg symbol)
  endif()
  string(APPEND strip "<g color='${colour}' transform='translate(${left} 0)'>${symbol}</g>\n"
                      "<g color='#A8A8A8' transform='translate(${left} 16)'>${symbol}</g>\n")
  math(EXPR left "${left} + 16")
endforeach()
file(WRITE strip.svg "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 ${left} 32' width='${left}' height='32'>\n${strip}</svg>\n")
