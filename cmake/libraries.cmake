find_package(PkgConfig REQUIRED)
foreach(package sdl2 SDL2_mixer glesv2 freetype2 pugixml libzip libcurl openssl zlib sqlite3 fmt libjpeg libpng
        librsvg-2.0 gumbo cpp-httplib)
    # An upgrade of the system may have removed what was found before. Asking each time would take seconds.
    foreach(folder ${${package}_INCLUDE_DIRS})
        if(NOT EXISTS ${folder})
            unset(__pkg_config_checked_${package} CACHE)
        endif()
    endforeach()
    pkg_check_modules(${package} REQUIRED QUIET IMPORTED_TARGET GLOBAL ${package})
endforeach()
foreach(package glm simdjson nlohmann_json CLI11 GTest benchmark)
    find_package(${package} REQUIRED)
endforeach()
foreach(library tinygltf litehtml)
    find_library(${library}_LIBRARY ${library} REQUIRED)
endforeach()

# Its feature macros are implied by g++'s own, and repeating them would invalidate the precompiled header.
set_target_properties(PkgConfig::SDL2_mixer PROPERTIES INTERFACE_COMPILE_OPTIONS "")
