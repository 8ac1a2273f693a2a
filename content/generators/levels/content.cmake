# Templates are made from the finished models, and each level by itself from the templates.

# level_templates(FOLDER CATALOGUE [FILE...])
# The game's templates, and those of more files. CATALOGUE changes only if they do; the stamp is FOLDER.stamp.
function(level_templates FOLDER CATALOGUE)
    set(here ${CMAKE_CURRENT_FUNCTION_LIST_DIR})
    set(models ${CMAKE_BINARY_DIR}/generated/models)
    file(GLOB programs CONFIGURE_DEPENDS ${here}/*.py ${here}/templates/*.py)
    add_custom_command(
        OUTPUT ${FOLDER}.stamp
        BYPRODUCTS ${CATALOGUE}
        COMMAND ${CMAKE_COMMAND} -E rm -rf ${FOLDER}
        COMMAND ${CONTENT_PYTHON} ${here}/make.py templates ${FOLDER} ${CATALOGUE} ${models} ${ARGN}
        COMMAND ${CMAKE_COMMAND} -E touch ${FOLDER}.stamp
        DEPENDS ${programs} ${models}.stamp ${ARGN}
        COMMENT "Making content: templates")
endfunction()

# level(SOURCE NAME CATALOGUE)
# Adds a folder with NAME.lvl and its pictures to `generated_folders`. Files beside SOURCE that begin with _ are shared.
function(level SOURCE NAME CATALOGUE)
    set(here ${CMAKE_CURRENT_FUNCTION_LIST_DIR})
    cmake_path(GET SOURCE PARENT_PATH beside)
    file(GLOB programs CONFIGURE_DEPENDS ${here}/*.py ${beside}/_*.py)
    set(folder ${CMAKE_BINARY_DIR}/generated/maps/${NAME})
    add_custom_command(
        OUTPUT ${folder}.stamp
        COMMAND ${CONTENT_PYTHON} ${here}/make.py level ${folder} ${CATALOGUE} ${SOURCE} ${NAME}
                ${CMAKE_BINARY_DIR}/charts/${NAME}.png
        COMMAND ${CMAKE_COMMAND} -E touch ${folder}.stamp
        DEPENDS ${programs} ${SOURCE} ${CATALOGUE}
        COMMENT "Making content: ${NAME}")
    set(generated_folders ${generated_folders} ${folder} PARENT_SCOPE)
    set(generated_stamps ${generated_stamps} ${folder}.stamp PARENT_SCOPE)
endfunction()

set(templates ${CMAKE_BINARY_DIR}/generated/templates)
level_templates(${templates} ${templates}.json)
list(APPEND generated_folders ${templates})
list(APPEND generated_stamps ${templates}.stamp)

set(radii ${CMAKE_BINARY_DIR}/generated/include/LevelResourceHelperData.h)
add_custom_command(
    OUTPUT ${radii}
    COMMAND ${CONTENT_PYTHON} ${CMAKE_CURRENT_LIST_DIR}/make.py radii ${radii} ${templates}.json
    DEPENDS ${templates}.json ${CMAKE_CURRENT_LIST_DIR}/radii.py
    COMMENT "Making content: radii of the templates")
add_custom_target(template_radii DEPENDS ${radii})
add_dependencies(nodes template_radii)
target_include_directories(nodes PRIVATE ${CMAKE_BINARY_DIR}/generated/include)

file(GLOB_RECURSE maps CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_LIST_DIR}/maps ${CMAKE_CURRENT_LIST_DIR}/maps/*.py)
list(FILTER maps EXCLUDE REGEX "(^|/)_")
foreach(map ${maps})
    cmake_path(REMOVE_EXTENSION map OUTPUT_VARIABLE name)
    level(${CMAKE_CURRENT_LIST_DIR}/maps/${map} levels/${name} ${templates}.json)
endforeach()
