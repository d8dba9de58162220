# room(NAME USES OTHER... [ALL_OF OTHER...]): the library of all sources below src/NAME, found by
# itself. Of the rooms after ALL_OF even files that nobody refers to are part of the program: each
# screen puts itself into the module table, each feature of the server into its answers.
# Who includes whom is checked at every build (check-rooms.cmake).
file(WRITE ${CMAKE_BINARY_DIR}/rooms.txt "")

# precompile(TARGET BY HEADER): one precompiled header for many targets. The target BY makes it.
function(precompile target by header)
  if(NOT target STREQUAL by)
    target_precompile_headers(${target} REUSE_FROM ${by})
    return()
  endif()
  target_precompile_headers(${target} PRIVATE ${header})
  # Tells the compiler cache that precompiled headers of equal origin are equal.
  file(SHA256 ${CMAKE_SOURCE_DIR}/cmake/standard.h standard)
  file(SHA256 ${header} sum)
  file(WRITE ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${target}.dir/cmake_pch.hxx.gch.sum
       "${standard} ${sum} ${CMAKE_CXX_COMPILER_VERSION} ${KITE_CHECKED} ${KITE_SANITIZE}")
endfunction()

function(room name)
  cmake_parse_arguments(ROOM "" "" "USES;ALL_OF" ${ARGN})
  string(REPLACE "/" "_" target ${name})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/src/app/main\\.cpp$")
  if(sources)
    add_library(${target} STATIC ${sources})
    set(scope PUBLIC)
    precompile(${target} engine ${CMAKE_SOURCE_DIR}/cmake/standard.h)
  else()
    add_library(${target} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(${target} ${scope} ${CMAKE_SOURCE_DIR}/src)
  foreach(used ${ROOM_USES})
    if(used STREQUAL "LIBRARIES")
      target_link_libraries(${target} ${scope} PkgConfig::LIBRARIES Threads::Threads)
    else()
      string(REPLACE "/" "_" used ${used})
      target_link_libraries(${target} ${scope} ${used})
    endif()
  endforeach()
  foreach(used ${ROOM_ALL_OF})
    string(REPLACE "/" "_" used ${used})
    target_link_libraries(${target} ${scope} $<LINK_LIBRARY:WHOLE_ARCHIVE,${used}>)
  endforeach()
  string(REPLACE ";" "," uses "${ROOM_USES};${ROOM_ALL_OF}")
  file(APPEND ${CMAKE_BINARY_DIR}/rooms.txt "${name}=${uses}\n")
endfunction()

add_custom_target(check-rooms ALL
  COMMAND ${CMAKE_COMMAND} -DROOMS=${CMAKE_BINARY_DIR}/rooms.txt -DSOURCE=${CMAKE_SOURCE_DIR}/src
          -P ${CMAKE_SOURCE_DIR}/cmake/check-rooms.cmake)
