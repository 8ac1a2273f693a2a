# A room is a folder of the house with all that lies below it, but for the rooms that were named before. Its sources
# become objects of the one product library.
#
#   room(gui FOLDER engine/gui NEEDS core io h3d LIBRARIES pugixml)
#
# NEEDS names the rooms whose code it may call. Beside the product, every room is linked
# alone against just these ("arrow_<room>"), so a call in a wrong direction does not link.
# The tests of a room run against that library.

set(ALL_ROOMS "" CACHE INTERNAL "")
set(DIRECT_CALLS -Wl,-Bsymbolic-functions) # within a library, and not through the table that lets others step in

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

# The sources in and below a folder that nobody has claimed yet.
function(claim_sources RESULT FOLDER)
    file(GLOB_RECURSE found CONFIGURE_DEPENDS ${FOLDER}/*.cpp)
    get_property(claimed GLOBAL PROPERTY CLAIMED_SOURCES)
    list(REMOVE_ITEM found "" ${claimed})
    set_property(GLOBAL APPEND PROPERTY CLAIMED_SOURCES ${found})
    set(${RESULT} ${found} PARENT_SCOPE)
endfunction()

# A test or a measurement in a folder that nobody names would silently never run.
function(require_all_claimed)
    claim_sources(forgotten ${CMAKE_CURRENT_SOURCE_DIR})
    if(forgotten)
        message(FATAL_ERROR "Nothing builds these; name their folder in ${CMAKE_CURRENT_LIST_FILE}: ${forgotten}")
    endif()
endfunction()

function(room NAME)
    cmake_parse_arguments(ROOM "" "FOLDER" "SOURCES;NEEDS;LIBRARIES" ${ARGN})
    if(ROOM_FOLDER)
        list(JOIN ROOM_NEEDS " " needs)
        set_property(GLOBAL APPEND PROPERTY ROOM_PLAN "${NAME} ${ROOM_FOLDER} ${needs}") # for the check of includes
        claim_sources(ROOM_SOURCES ${ROOM_FOLDER})
    endif()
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
    target_link_options(arrow_${NAME} PRIVATE -Wl,--no-undefined ${DIRECT_CALLS})

    foreach(need ${ROOM_NEEDS})
        if(TARGET ${need})
            target_link_libraries(${NAME} PUBLIC ${need})
            target_link_libraries(arrow_${NAME} PUBLIC arrow_${need})
        endif()
    endforeach()
    target_link_libraries(${NAME} PUBLIC ${ROOM_LIBRARIES})

    set(ALL_ROOMS ${ALL_ROOMS} ${NAME} CACHE INTERNAL "")
endfunction()
