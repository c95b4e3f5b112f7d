# folder(NAME DIR... [EXCLUDE REGEX]): every .cpp below DIR as the object library code_NAME, so that registrations at start-up are never dropped.
# A main.cpp belongs to its program alone. A folder without sources makes no target.
function(folder name)
  cmake_parse_arguments(ARG "" "EXCLUDE" "" ${ARGN})
  set(sources)
  foreach(dir IN LISTS ARG_UNPARSED_ARGUMENTS)
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${dir}/*.cpp)
    list(APPEND sources ${found})
  endforeach()
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  if(ARG_EXCLUDE)
    list(FILTER sources EXCLUDE REGEX ${ARG_EXCLUDE})
  endif()
  if(sources)
    if(TENS)
      in_tens(${name})
    endif()
    add_library(code_${name} OBJECT ${sources})
    target_include_directories(code_${name} PUBLIC ${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR})
    add_dependencies(code_${name} floors)
  endif()
endfunction()

# in_tens(NAME): in place of most of the `sources` come files that include up to ten of them (tens.py).
function(in_tens name)
  string(REPLACE "${CMAKE_SOURCE_DIR}/" "" sources "${sources}")  # whatever the folder is called: "c++", "game (1)"
  set(alone)
  foreach(file IN LISTS sources)
    get_source_file_property(definitions ${file} COMPILE_DEFINITIONS)
    get_source_file_property(options ${file} COMPILE_OPTIONS)
    if(definitions OR options)
      list(APPEND alone ${file})
    endif()
  endforeach()
  list(REMOVE_ITEM sources ${alone})
  # Debian's own: it starts some twenty times at each change of a .cpp, and one that stands before it in the path may take half a second.
  execute_process(COMMAND /usr/bin/python3 cmake/tens.py ${CMAKE_BINARY_DIR}/tens/${name} ${sources} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
    OUTPUT_VARIABLE tens COMMAND_ERROR_IS_FATAL ANY)
  string(REGEX MATCHALL "[^\n]+" tens "${tens}")
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${sources})
  set(sources ${tens} ${alone} PARENT_SCOPE)
endfunction()

# program(NAME DIR FOLDERS...): DIR/main.cpp with all objects of the folders.
function(program name dir)
  add_executable(${name} ${CMAKE_SOURCE_DIR}/${dir}/main.cpp)
  target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR})
  foreach(part IN LISTS ARGN)
    if(TARGET code_${part})
      target_link_libraries(${name} PRIVATE code_${part})
    endif()
  endforeach()
endfunction()

# check_floors(): the target `floors`, built before anything else, refuses an include that runs up, and pages that know each other in a circle.
function(check_floors)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS src/floors.txt)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/*.h ${CMAKE_SOURCE_DIR}/src/*.cpp)
  set(checked ${CMAKE_BINARY_DIR}/floors.checked)
  add_custom_command(OUTPUT ${checked} COMMENT "Checking the floors"
    COMMAND ${CMAKE_SOURCE_DIR}/tools/check-floors.sh
    COMMAND ${CMAKE_SOURCE_DIR}/tools/check-circles.py
    COMMAND ${CMAKE_COMMAND} -E touch ${checked}
    DEPENDS ${files} ${CMAKE_SOURCE_DIR}/src/floors.txt ${CMAKE_SOURCE_DIR}/tools/check-floors.sh ${CMAKE_SOURCE_DIR}/tools/check-circles.py VERBATIM)
  add_custom_target(floors DEPENDS ${checked})
endfunction()

# precompiled(NAME [AFTER OTHER] FOLDERS...): these begin with cmake/NAME_headers.h, compiled once for all of them, which itself begins with
# OTHER's. The checksum beside it lets checkouts in other places share the compiler's cache.
function(precompiled name)
  cmake_parse_arguments(ARG "" "AFTER" "" ${ARGN})
  get_directory_property(options COMPILE_OPTIONS)
  get_directory_property(definitions COMPILE_DEFINITIONS)
  list(TRANSFORM definitions PREPEND -D)
  separate_arguments(flags NATIVE_COMMAND "${CMAKE_CXX_FLAGS}")
  set(headers ${CMAKE_SOURCE_DIR}/cmake/${name}_headers.h)
  set(before)
  set(after)
  if(ARG_AFTER)
    set(before -include-pch ${ARG_AFTER}.pch)
    set(after ${ARG_AFTER}.pch)
  endif()
  add_custom_command(OUTPUT ${name}.pch ${name}.pch.sum DEPENDS ${headers} ${after} ${CMAKE_SOURCE_DIR}/cmake/checksum.sh DEPFILE ${name}.pch.d COMMENT "Compiling the headers that many begin with: ${name}"
    COMMAND ${CMAKE_CXX_COMPILER} ${flags} ${options} ${definitions} -std=c++20 -I${CMAKE_SOURCE_DIR}/src -I${CMAKE_SOURCE_DIR} ${before}
      -Xclang -fno-pch-timestamp -fpch-instantiate-templates -MD -MF ${name}.pch.d -MT ${name}.pch -x c++-header ${headers} -o ${name}.pch
    COMMAND ${CMAKE_SOURCE_DIR}/cmake/checksum.sh ${name}.pch.d ${CMAKE_SOURCE_DIR} ${name}.pch.sum ${after}
    VERBATIM)
  add_custom_target(${name}_headers DEPENDS ${name}.pch)
  foreach(folder IN LISTS ARG_UNPARSED_ARGUMENTS)
    if(TARGET code_${folder})
      target_compile_options(code_${folder} PRIVATE "SHELL:-include-pch ${name}.pch")
      get_target_property(sources code_${folder} SOURCES)
      set_property(SOURCE ${sources} APPEND PROPERTY OBJECT_DEPENDS ${CMAKE_CURRENT_BINARY_DIR}/${name}.pch)
      add_dependencies(code_${folder} ${name}_headers)
    endif()
  endforeach()
endfunction()
