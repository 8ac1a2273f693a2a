# A room is a folder of the house, or a few that call each other: its sources become objects of the one product library.
#
#   room(gui FOLDER engine/gui NEEDS core io h3d LIBRARIES pugixml)
#
# NEEDS names the rooms whose code it may call. Beside the product, every room is linked
# alone against just these ("arrow_<room>"), so a call in a wrong direction does not link.
# The tests of a room run against that library.

set(ALL_ROOMS "" CACHE INTERNAL "")

# The first target of a group compiles the header for all of them, which takes longer than most sources. Their compiler
# options must be the same.
function(precompile_headers TARGET GROUP HEADER)
    get_property(first GLOBAL PROPERTY PRECOMPILED_FOR_${GROUP})
    if(first)
        target_precompile_headers(${TARGET} REUSE_FROM ${first})
    else()
        target_precompile_headers(${TARGET} PRIVATE ${HEADER})
        set_property(GLOBAL PROPERTY PRECOMPILED_FOR_${GROUP} ${TARGET})
    endif()
endfunction()

function(room NAME)
    cmake_parse_arguments(ROOM "" "" "FOLDER;SOURCES;NEEDS;LIBRARIES" ${ARGN})
    foreach(folder ${ROOM_FOLDER})
        file(GLOB found CONFIGURE_DEPENDS ${folder}/*.cpp)
        list(APPEND ROOM_SOURCES ${found})
    endforeach()
    if(NOT ROOM_SOURCES)
        return() # nothing lives there yet
    endif()

    add_library(${NAME} OBJECT ${ROOM_SOURCES})
    target_include_directories(${NAME} PUBLIC ${CMAKE_SOURCE_DIR})
    if(NOT NAME STREQUAL bgfx)
        precompile_headers(${NAME} rooms ${CMAKE_SOURCE_DIR}/cmake/standard_library.h)
    endif()

    add_library(arrow_${NAME} SHARED EXCLUDE_FROM_ALL)
    set_target_properties(arrow_${NAME} PROPERTIES LINKER_LANGUAGE CXX)
    target_link_libraries(arrow_${NAME} PUBLIC ${NAME})
    target_link_options(arrow_${NAME} PRIVATE -Wl,--no-undefined)

    foreach(need ${ROOM_NEEDS})
        if(TARGET ${need})
            target_link_libraries(${NAME} PUBLIC ${need})
            target_link_libraries(arrow_${NAME} PUBLIC arrow_${need})
        endif()
    endforeach()
    target_link_libraries(${NAME} PUBLIC ${ROOM_LIBRARIES})

    set(ALL_ROOMS ${ALL_ROOMS} ${NAME} CACHE INTERNAL "")
endfunction()
