# layer(NAME WITH PRECOMPILED USES OTHER... [ALL_OF OTHER...] [SOURCES GENERATED...]): the library of
# all sources below src/NAME, which are found by themselves, and of generated ones. Of the layers after
# ALL_OF even files that nobody refers to are part of the program: each screen puts itself into the
# module table, each feature of the server into its answers.
# Who includes whom is checked at every build (check-layers.cmake).
file(WRITE ${CMAKE_BINARY_DIR}/layers.txt "")

# precompiled(NAME SPEED LIBRARY...): cmake/precompiled/NAME.h, and the library of its code.
function(precompiled name speed)
  set(target precompiled-${name})
  add_library(${target} STATIC ${CMAKE_SOURCE_DIR}/cmake/precompiled/code.cpp)
  target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR}/cmake)
  target_precompile_headers(${target} PRIVATE <precompiled/${name}.h>)
  set_source_files_properties(${CMAKE_SOURCE_DIR}/cmake/precompiled/code.cpp PROPERTIES
                              COMPILE_OPTIONS "-Xclang;-building-pch-with-obj")
  target_link_libraries(${target} PRIVATE ${ARGN})
  target_compile_options(${target} PRIVATE ${speed})
  # It holds the paths of its checkout, so it is never cached. The files that use it are: the cache
  # knows them by the headers that went into it, and reads this sum in place of it.
  set_target_properties(${target} PROPERTIES CXX_COMPILER_LAUNCHER "${uncached}" SPEED ${speed})
  file(CONFIGURE OUTPUT CMakeFiles/${target}.dir/cmake_pch.hxx.pch.sum CONTENT ${name})
endfunction()

# precompile(TARGET NAME): the target is compiled with that header, and optimized like it.
function(precompile target name)
  get_target_property(speed precompiled-${name} SPEED)
  target_compile_options(${target} PRIVATE ${speed})
  target_precompile_headers(${target} REUSE_FROM precompiled-${name})
  target_link_libraries(${target} PRIVATE precompiled-${name})
endfunction()

# messageLayouts(VARIABLE): a generated source for each header of messages. Without them each file
# that sends or hears a message would compile anew how it travels.
function(messageLayouts variable)
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/src
       ${CMAKE_SOURCE_DIR}/src/kite/message/*.h)
  foreach(header ${headers})
    string(REGEX REPLACE "^kite/message/(.*)\\.h$" "${CMAKE_BINARY_DIR}/layouts/\\1.cpp" source ${header})
    set(script ${CMAKE_SOURCE_DIR}/cmake/message-layouts.cmake)
    add_custom_command(
      OUTPUT ${source} DEPENDS ${CMAKE_SOURCE_DIR}/src/${header} ${script}
      COMMAND ${CMAKE_COMMAND} -DSOURCE=${CMAKE_SOURCE_DIR}/src -DHEADER=${header}
              -DOUTPUT=${source} -P ${script}
      VERBATIM)
    list(APPEND sources ${source})
  endforeach()
  set(${variable} ${sources} PARENT_SCOPE)
endfunction()

function(layer name)
  cmake_parse_arguments(LAYER "" WITH "USES;ALL_OF;SOURCES" ${ARGN})
  string(REPLACE "/" "_" target ${name})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${name}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/src/app/main\\.cpp$")
  list(APPEND sources ${LAYER_SOURCES})
  if(sources)
    add_library(${target} STATIC ${sources})
    set(scope PUBLIC)
    set_property(DIRECTORY APPEND PROPERTY LAYER_OBJECTS $<TARGET_OBJECTS:${target}>)
    precompile(${target} ${LAYER_WITH})
  else()
    add_library(${target} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(${target} ${scope} ${CMAKE_SOURCE_DIR}/src)
  foreach(used ${LAYER_USES})
    if(used STREQUAL "LIBRARIES")
      target_link_libraries(${target} ${scope} PkgConfig::LIBRARIES Threads::Threads)
    else()
      string(REPLACE "/" "_" used ${used})
      target_link_libraries(${target} ${scope} ${used})
    endif()
  endforeach()
  foreach(used ${LAYER_ALL_OF})
    string(REPLACE "/" "_" used ${used})
    target_link_libraries(${target} ${scope} $<LINK_LIBRARY:WHOLE_ARCHIVE,${used}>)
  endforeach()
  string(REPLACE ";" "," uses "${LAYER_USES};${LAYER_ALL_OF}")
  file(APPEND ${CMAKE_BINARY_DIR}/layers.txt "${name}=${uses}\n")
endfunction()

add_custom_target(check-layers ALL
  COMMAND ${CMAKE_COMMAND} -DLAYERS=${CMAKE_BINARY_DIR}/layers.txt -DSOURCE=${CMAKE_SOURCE_DIR}/src
          -P ${CMAKE_SOURCE_DIR}/cmake/check-layers.cmake)
