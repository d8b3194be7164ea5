# Writes a depfile that names the files of the generator which a content step is made of. By the compiler's own reckoning
# these are its source file, all that it includes, and each source file that implements one of those headers: the first
# of them that it includes.
cmake_minimum_required(VERSION 3.25)

# Names are relative until the end, because the project's folder may have a space in its own.
file(GLOB sources RELATIVE ${ROOT} ${GENERATOR}/*.cpp)
file(RELATIVE_PATH step ${ROOT} ${STEP})
list(FILTER sources EXCLUDE REGEX "(_step|main)\\.cpp$")
execute_process(
    COMMAND ${COMPILER} -std=c++20 -MM -MG -nostdinc -nostdinc++ -Isrc -I. ${step} ${sources}
    WORKING_DIRECTORY ${ROOT} OUTPUT_VARIABLE rules COMMAND_ERROR_IS_FATAL ANY)
string(REPLACE "\\\n" "" rules "${rules}")
string(REGEX MATCHALL "[^\n]+" rules "${rules}")
foreach(rule IN LISTS rules)
    string(REGEX MATCHALL "[^ ]*/content/generator/[^ ]+" files "${rule}")
    list(POP_FRONT files source first)
    set(includes_${source} ${first} ${files})
    list(APPEND implements_${first} ${source})
endforeach()

set(found "")
set(open ${step})
while(open)
    list(POP_FRONT open file)
    if(NOT file IN_LIST found)
        list(APPEND found ${file})
        list(APPEND open ${includes_${file}} ${implements_${file}})
    endif()
endwhile()
string(REPLACE " " "\\ " root "${ROOT}")
list(TRANSFORM found PREPEND "${root}/")
list(JOIN found " " found)
file(WRITE ${DEPFILE} "${OUTPUT}: ${found}\n")
