set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)

# Relative paths let every checkout of the project share one compiler cache.
set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_INODECACHE=1
    CCACHE_DEPEND=1 CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime)
# It leaves a path with a space as it is, and what it kept would tie the other checkouts to this one's files.
if(CMAKE_SOURCE_DIR MATCHES " ")
    list(APPEND CMAKE_CXX_COMPILER_LAUNCHER CCACHE_READONLY=1)
endif()
list(APPEND CMAKE_CXX_COMPILER_LAUNCHER ccache)

# Warnings are errors with g++ 12, by which .ci/run builds. What a newer compiler adds must not stop a player's build.
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
    set(as_errors -Werror)
endif()
add_compile_options(-pipe -pthread -g1 -ffp-contract=off -Wall -Wextra ${as_errors} -Wno-missing-field-initializers)
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU)
    # g++ 12 raises these inside the standard library's own string and vector code.
    add_compile_options(-fpch-preprocess
        -Wno-restrict -Wno-maybe-uninitialized -Wno-array-bounds -Wno-stringop-overflow -Wno-stringop-overread)
else()
    # clang 19 raises this inside that library's stable sort.
    add_compile_options(-Wno-deprecated-declarations)
endif()
add_compile_definitions(_GLIBCXX_ASSERTIONS GLM_FORCE_CTOR_INIT FMT_SHARED)
add_link_options(-pthread -fuse-ld=mold)
include_directories(${CMAKE_SOURCE_DIR}/src ${CMAKE_SOURCE_DIR})

# HOT code runs for every object in every frame. COOL code (screens, requests) and tests are built for build speed.
set(ORSOL_FLAGS_HOT -O2)
set(ORSOL_FLAGS_COOL -Og)
set(ORSOL_FLAGS_TEST -O0)
if(ORSOL_SANITIZE)
    set(ORSOL_FLAGS_HOT -O1)
    set(ORSOL_FLAGS_COOL -O0)
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
    add_link_options(-fsanitize=address,undefined)
endif()

file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/empty.cpp CONTENT "")
# CMake would name the precompiled header by its absolute path, both to use it and to make it. The compiler cache
# hashes that path, and the header's previous version too, so it is named here instead.
set(CMAKE_CXX_COMPILE_OPTIONS_USE_PCH -Winvalid-pch)
set(CMAKE_CXX_COMPILE_OPTIONS_CREATE_PCH -x c++-header)
foreach(speed HOT COOL TEST)
    set(headers engine/precompiled.h)
    if(speed STREQUAL TEST)
        list(APPEND headers gtest/gtest.h gmock/gmock.h)
    endif()
    add_library(pch_${speed} OBJECT EXCLUDE_FROM_ALL ${CMAKE_BINARY_DIR}/empty.cpp)
    target_compile_options(pch_${speed} PRIVATE ${ORSOL_FLAGS_${speed}})
    foreach(header ${headers})
        target_precompile_headers(pch_${speed} PRIVATE <${header}>)
        target_compile_options(pch_${speed} PRIVATE "SHELL:-include ${header}")
    endforeach()
endforeach()
target_link_libraries(pch_TEST PRIVATE GTest::gmock)

function(orsol_compile target speed)
    target_compile_options(${target} PRIVATE ${ORSOL_FLAGS_${speed}} -include CMakeFiles/pch_${speed}.dir/cmake_pch.hxx)
    target_precompile_headers(${target} REUSE_FROM pch_${speed})
endfunction()

# The .cpp files below a folder, without its main.cpp.
function(orsol_sources result folder)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
    list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
    set(${result} ${CMAKE_BINARY_DIR}/empty.cpp ${sources} PARENT_SCOPE)
endfunction()

# orsol_library(NAME FOLDER SPEED [ON our libraries...] [USES third-party libraries...])
# Every object file is linked, referenced or not, because components and commands register themselves.
function(orsol_library name folder speed)
    cmake_parse_arguments(ARG "" "" "ON;USES" ${ARGN})
    orsol_sources(sources ${folder})
    add_library(${name}_objects OBJECT ${sources})
    orsol_compile(${name}_objects ${speed})
    target_link_libraries(${name}_objects PRIVATE ${ARG_USES})
    add_library(${name} INTERFACE)
    target_link_libraries(${name} INTERFACE $<TARGET_OBJECTS:${name}_objects> ${name}_objects ${ARG_ON})
endfunction()

# orsol_program(NAME MAIN libraries...)
function(orsol_program name main)
    add_executable(${name} ${CMAKE_SOURCE_DIR}/${main})
    orsol_compile(${name} COOL)
    target_link_libraries(${name} PRIVATE ${ARGN} CLI11::CLI11)
endfunction()
