# Fails when a file includes a header of a higher layer, or of the sandbox or the tools.
# cmake -DSOURCE=<folder that holds the layers> -P check_layers.cmake
cmake_minimum_required(VERSION 3.25)
include(${CMAKE_CURRENT_LIST_DIR}/layers.cmake)

set(allowed "")
foreach(layer ${ORSOL_LAYERS})
    list(APPEND allowed ${layer})
    list(JOIN allowed "|" pattern)
    file(GLOB_RECURSE files ${SOURCE}/${layer}/*.h ${SOURCE}/${layer}/*.cpp)
    foreach(file ${files})
        file(STRINGS ${file} includes REGEX "^#include \"")
        foreach(line ${includes})
            if(NOT line MATCHES "^#include \"(${pattern})/")
                message(SEND_ERROR "${file}: ${line} is against the layer order")
            endif()
        endforeach()
    endforeach()
endforeach()
