# Every folder below src/ is one module: an object library that names the modules it may include.
# They are object libraries because component types register themselves: a linker would drop code that nobody calls.

# With ALONE, nothing is built: the compiler only checks each source and each header by itself, which shows what the file
# forgot to include.
option(ALONE "Only check that every source and header compiles alone" OFF)
if(ALONE)
    set(CMAKE_CXX_COMPILE_OBJECT
        "<CMAKE_CXX_COMPILER> -Xclang -fsyntax-only <DEFINES> <INCLUDES> <FLAGS> -o <OBJECT> -c <SOURCE>" "touch <OBJECT>")
    set(CMAKE_CXX_LINK_EXECUTABLE "touch <TARGET>")
endif()

find_program(CCACHE ccache)
if(CCACHE AND NOT ALONE)
    # ccache must ignore the date of a precompiled header, but notice changed comments in it; CCACHE_DEPEND makes it do
    # so. Checkouts in different folders don't share results, because precompiled headers contain their folder's name.
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_DEPEND=1
        CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()
find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

# Warnings end the build of those who change the game, not of players, whose compiler may be newer and warn of more.
option(STRICT "Warnings are errors" OFF)

add_library(options INTERFACE)
target_include_directories(options INTERFACE ${PROJECT_SOURCE_DIR}/src)
target_compile_options(options INTERFACE -Wall -Wextra -Wconversion -Wno-sign-conversion
    -Wno-missing-field-initializers -Woverloaded-virtual $<$<BOOL:${STRICT}>:-Werror> -ffp-contract=off
    "SHELL:-Xclang -fno-pch-timestamp") # for ccache

# Compiles the sources of a folder together, which takes a third of the time. Static names must therefore be unique in their
# folder. Large folders have several groups, chosen by the hash of the file's name: when a folder grows, a group may be split,
# but no file gets new neighbours.
# join_sources(core core/Server.h) puts the sources that include this header into a group of their own, so that a change of
# the header compiles only these.
function(join_sources target)
    get_target_property(sources ${target} SOURCES)
    if(ALONE)
        return()
    endif()
    set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
    foreach(source ${sources})
        get_filename_component(folder ${source} DIRECTORY)
        string(MAKE_C_IDENTIFIER "in_${folder}" folder)
        list(APPEND ${folder} ${source})
        list(APPEND folders ${folder})
    endforeach()
    list(REMOVE_DUPLICATES folders)
    foreach(folder ${folders})
        list(LENGTH ${folder} size)
        set(groups 1)
        while(size GREATER 16)
            math(EXPR groups "${groups} * 2")
            math(EXPR size "${size} / 2")
        endwhile()
        foreach(source ${${folder}})
            get_filename_component(name ${source} NAME)
            string(MD5 hash ${name})
            string(SUBSTRING ${hash} 0 2 hash)
            math(EXPR group "0x${hash} % ${groups}")
            set(group ${folder}_${group})
            if(ARGN)
                file(STRINGS ${source} uses REGEX "^#include \"${ARGN}\"")
                if(uses)
                    set(group apart)
                endif()
            endif()
            set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${group})
        endforeach()
    endforeach()
endfunction()

# Headers that nearly every source includes are compiled once, because they take most of a small source's time. The game's
# folders add the base class of all components, and use less optimization: they compile faster and don't run slower.
file(WRITE ${PROJECT_BINARY_DIR}/empty.cpp "")
set(STANDARD_HEADERS <algorithm> <array> <cmath> <coroutine> <functional> <map> <memory> <string> <string_view> <vector>)
function(precompile name)
    cmake_parse_arguments(P "" "" "HEADERS;OPTIONS" ${ARGN})
    add_library(${name} OBJECT ${PROJECT_BINARY_DIR}/empty.cpp)
    target_link_libraries(${name} PUBLIC options)
    target_compile_options(${name} PUBLIC ${P_OPTIONS})
    target_precompile_headers(${name} PRIVATE ${STANDARD_HEADERS} ${P_HEADERS})
endfunction()
precompile(precompiled)
precompile(precompiled_game HEADERS ${PROJECT_SOURCE_DIR}/src/engine/net/NetComponent.h OPTIONS -O1)

# A forbidden include ends the build before anything is compiled.
set(INCLUDE_RULES ${PROJECT_BINARY_DIR}/include_rules.txt)
file(WRITE ${INCLUDE_RULES} "")
function(allow_includes folder)
    list(JOIN ARGN " " others)
    file(APPEND ${INCLUDE_RULES} "${folder} ${others}\n")
endfunction()
add_custom_target(check_includes COMMAND ${PROJECT_SOURCE_DIR}/cmake/check_includes.sh ${INCLUDE_RULES}
    WORKING_DIRECTORY ${PROJECT_SOURCE_DIR}/src COMMENT "Checking who includes whom" VERBATIM)
add_dependencies(options check_includes)

# module(engine/sound NEEDS engine/math LIBRARIES PkgConfig::SDL2)
# declares the folder src/engine/sound, whose sources may include headers of engine/math.
# With DEEP, the module is one of the game's folders, and its subfolders belong to it.
function(module path)
    cmake_parse_arguments(M "DEEP" "" "NEEDS;LIBRARIES" ${ARGN})
    string(REPLACE "/" "_" name ${path})
    if(M_DEEP)
        file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/${path}/*.cpp)
        set_property(GLOBAL APPEND PROPERTY GAME_FOLDERS ${path})
        set(headers precompiled_game)
        set(flags -O1)
        set(hub core/Server.h)
    else()
        file(GLOB sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/${path}/*.cpp)
        set_property(GLOBAL APPEND PROPERTY ENGINE_FOLDERS ${path})
        set(headers precompiled)
    endif()
    add_library(${name} OBJECT ${sources})
    target_link_libraries(${name} PUBLIC options ${M_LIBRARIES})
    target_compile_options(${name} PRIVATE ${flags})
    target_precompile_headers(${name} REUSE_FROM ${headers})
    join_sources(${name} ${hub})
    foreach(need ${M_NEEDS})
        string(REPLACE "/" "_" need ${need})
        target_link_libraries(${name} PUBLIC ${need})
        list(APPEND needs ${need})
    endforeach()
    set_property(TARGET ${name} PROPERTY MODULE_NEEDS "${needs}")
    allow_includes(${path} ${path} ${M_NEEDS})
endfunction()

# tier(texts audio) declares folders of the game that may include each other, the tiers declared before, and the engine.
function(tier)
    get_property(engine GLOBAL PROPERTY ENGINE_FOLDERS)
    get_property(below GLOBAL PROPERTY GAME_FOLDERS)
    foreach(folder ${ARGN})
        module(${folder} DEEP NEEDS ${engine})
        allow_includes(${folder} ${ARGN} ${below})
    endforeach()
endfunction()

# Links a program to the named modules and to all modules that these need. One of the game's folders brings all the others.
function(use_modules program)
    set(todo ${ARGN})
    get_property(game GLOBAL PROPERTY GAME_FOLDERS)
    set(done "")
    while(todo)
        list(POP_FRONT todo path)
        string(REPLACE "/" "_" name ${path})
        if(NOT name IN_LIST done)
            list(APPEND done ${name})
            get_target_property(needs ${name} MODULE_NEEDS)
            if(needs)
                list(APPEND todo ${needs})
            endif()
            if(path IN_LIST game)
                list(APPEND todo ${game})
            endif()
        endif()
    endwhile()
    target_link_libraries(${program} PRIVATE ${done})
endfunction()

# Compiles each header of src/ and tests/ alone, to check that it includes everything it needs.
function(check_headers)
    file(GLOB_RECURSE headers CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR} src/*.h tests/*.h)
    foreach(header ${headers})
        set(source ${PROJECT_BINARY_DIR}/headers/${header}.cpp)
        file(CONFIGURE OUTPUT ${source} CONTENT "#include \"${PROJECT_SOURCE_DIR}/${header}\"\n")
        list(APPEND sources ${source})
    endforeach()
    add_library(headers OBJECT ${sources})
    target_link_libraries(headers PRIVATE options support)
    target_precompile_headers(headers REUSE_FROM precompiled)
endfunction()
