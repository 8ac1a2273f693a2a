# bgfx, bx and bimg, compiled from the sources that cargo fetched.

execute_process(
    COMMAND cargo metadata --format-version 1 --locked --offline
            --manifest-path ${CMAKE_SOURCE_DIR}/tools/renderer-sources/Cargo.toml
    OUTPUT_VARIABLE metadata ERROR_VARIABLE cargo_error RESULT_VARIABLE cargo_result)
if(NOT cargo_result EQUAL 0)
    message(FATAL_ERROR "The renderer's sources are missing; tools/setup fetches them.\n${cargo_error}")
endif()
string(REGEX MATCH "\"manifest_path\":\"([^\"]*/bgfx-sys-[^/\"]*)/Cargo.toml\"" _ "${metadata}")
set(renderer_sources ${CMAKE_MATCH_1})

# At each start bgfx has the driver make mipmaps in all its formats, only to note which can. Nobody asks, and a software
# driver spends most of the start on it. So the sources are compiled from here, where that one line is changed.
file(READ ${renderer_sources}/bgfx/src/renderer_gl.cpp renderer)
string(REPLACE "isTextureFormatValid(fmt, false, true)" "false" renderer "${renderer}")
file(CONFIGURE OUTPUT generated/bgfx/renderer_gl.cpp CONTENT "${renderer}" @ONLY)
configure_file(${renderer_sources}/bgfx/src/amalgamated.cpp generated/bgfx/amalgamated.cpp COPYONLY)

room(bgfx SOURCES
    ${renderer_sources}/bx/src/amalgamated.cpp
    ${renderer_sources}/bimg/src/image.cpp
    ${renderer_sources}/bimg/src/image_gnf.cpp
    ${CMAKE_BINARY_DIR}/generated/bgfx/amalgamated.cpp
    LIBRARIES EGL GLESv2 ${CMAKE_DL_LIBS} Threads::Threads)

target_include_directories(bgfx SYSTEM
    PUBLIC
        ${renderer_sources}/bx/include
        ${renderer_sources}/bimg/include
        ${renderer_sources}/bgfx/include
    PRIVATE
        ${renderer_sources}/bx/include/compat/linux
        ${renderer_sources}/bx/3rdparty
        ${renderer_sources}/bimg/3rdparty
        ${renderer_sources}/bimg/3rdparty/astc-encoder/include
        ${renderer_sources}/bgfx/src
        ${renderer_sources}/bgfx/3rdparty
        ${renderer_sources}/bgfx/3rdparty/khronos)
target_compile_definitions(bgfx PRIVATE
    BGFX_CONFIG_RENDERER_OPENGLES=30
    BGFX_CONFIG_MULTITHREADED=0 # with its own render thread bgfx hangs after a lost context
    BGFX_GL_CONFIG_TEXTURE_READ_BACK_EMULATION=1 # OpenGL ES has no other way to read a texture
    BIMG_DECODE_ASTC=0
    __STDC_FORMAT_MACROS)
target_compile_options(bgfx PRIVATE -w -fno-sanitize=undefined) # its habits are not ours to change
