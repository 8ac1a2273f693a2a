/*
 * Has Java draw a text and unpacks the byte array that comes back: a header with the size, then
 * the pixels. Without an answer the picture stays empty.
 */
#include "platform/director/systemText.h"

#include "platform/jni/JniBridge.h"

namespace
{

constexpr jsize HEADER_SIZE = 8; // width and height, each of four bytes with the highest first

} // namespace

sSystemText drawSystemText(const char* text, int size)
{
    static cJavaInstance java;
    static const bool bound = java.bind("com/utils/SystemText");
    // Looked up once. If binding failed the method is null, and callObject then gives null too.
    static const jmethodID draw = bound ? java.getMethod("draw", "(Ljava/lang/String;I)[B") : nullptr;

    sSystemText picture;
    const auto answer = static_cast<jbyteArray>(java.callObject(draw, text, size));
    if (!answer)
        return picture;
    JNIEnv* env = getJNIEnv();
    uint8_t header[HEADER_SIZE];
    env->GetByteArrayRegion(answer, 0, HEADER_SIZE, reinterpret_cast<jbyte*>(header));
    const auto read = [&header](int at) {
        // The bytes 0, 0, 1, 44 give 1 * 256 + 44 = 300.
        return header[at] << 24 | header[at + 1] << 16 | header[at + 2] << 8 | header[at + 3];
    };
    picture.width = read(0);
    picture.height = read(4);
    // Everything after the header is pixels, so the array's length decides the size, not width
    // times height.
    picture.rgba.resize(size_t(env->GetArrayLength(answer) - HEADER_SIZE));
    env->GetByteArrayRegion(answer, HEADER_SIZE, jsize(picture.rgba.size()),
                            reinterpret_cast<jbyte*>(picture.rgba.data()));
    env->DeleteLocalRef(answer);
    return picture;
}
