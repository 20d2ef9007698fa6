# Sources are found by folder: adding a class touches no list.

# One library from all sources below a folder. Headers that most sources need are precompiled, once for several
# libraries: that halves the time.
function(house_library Name Folder)
    cmake_parse_arguments(PARSE_ARGV 2 ARG "" "PRECOMPILED_BY" "USES;PRECOMPILE")
    file(GLOB_RECURSE Sources CONFIGURE_DEPENDS ${Folder}/*.cpp ${Folder}/*.h)
    if(NOT Sources MATCHES "\\.cpp")
        file(CONFIGURE OUTPUT ${Name}.cpp CONTENT "// No sources yet.\n")
        list(APPEND Sources ${CMAKE_CURRENT_BINARY_DIR}/${Name}.cpp)
    endif()
    add_library(${Name} STATIC ${Sources})
    target_link_libraries(${Name} PUBLIC ${ARG_USES})
    # moc looks only at the headers that it knows, unless it has to start again.
    if(NOT Sources STREQUAL ${Name}_SOURCES)
        file(REMOVE ${CMAKE_CURRENT_BINARY_DIR}/${Name}_autogen/timestamp)
        set(${Name}_SOURCES "${Sources}" CACHE INTERNAL "")
    endif()

    if(ARG_PRECOMPILED_BY)
        target_precompile_headers(${Name} REUSE_FROM ${ARG_PRECOMPILED_BY})
    else()
        target_precompile_headers(${Name} PRIVATE ${ARG_PRECOMPILE})
        # No precompiled header is like another, not even from the same source: ccache compares this instead. The times
        # change with the packages that the headers come from.
        file(TIMESTAMP ${Qt5Core_DIR}/Qt5CoreConfig.cmake QtBase)
        file(TIMESTAMP ${Qt5Quick_DIR}/Qt5QuickConfig.cmake QtDeclarative)
        file(CONFIGURE OUTPUT CMakeFiles/${Name}.dir/cmake_pch.hxx.pch.sum
            CONTENT "${ARG_PRECOMPILE} ${QtBase} ${QtDeclarative}")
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
