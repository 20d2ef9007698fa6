# Sources are found by folder: adding a class touches no list.

# One library from all sources below a folder. Its users can include what lies below that folder and what it uses,
# and nothing else. No headers are precompiled: a file compiles a quarter faster with them, but then no clone can use what
# another has compiled.
function(house_library Name Folder)
    cmake_parse_arguments(PARSE_ARGV 2 ARG "" "" "USES")
    file(GLOB_RECURSE Sources CONFIGURE_DEPENDS ${Folder}/*.cpp ${Folder}/*.h)
    if(NOT Sources MATCHES "\\.cpp")
        file(CONFIGURE OUTPUT ${Name}.cpp CONTENT "// No sources yet.\n")
        list(APPEND Sources ${CMAKE_CURRENT_BINARY_DIR}/${Name}.cpp)
    endif()
    add_library(${Name} STATIC ${Sources})
    target_include_directories(${Name} PUBLIC ${Folder})
    target_link_libraries(${Name} PUBLIC ${ARG_USES})
    # moc looks only at the headers that it knows, unless it has to start again.
    if(NOT Sources STREQUAL ${Name}_SOURCES)
        file(REMOVE ${CMAKE_CURRENT_BINARY_DIR}/${Name}_autogen/timestamp)
        set(${Name}_SOURCES "${Sources}" CACHE INTERNAL "")
    endif()
endfunction()

# A program for the library that its source's folder is named after, else for the whole application.
function(house_program Name Source)
    cmake_path(GET Source PARENT_PATH Folder)
    cmake_path(GET Folder FILENAME Library)
    if(NOT TARGET ${Library})
        set(Library app)
    endif()
    add_executable(${Name} ${Source} ${ARGN})
    target_link_libraries(${Name} PRIVATE ${Library})
endfunction()
