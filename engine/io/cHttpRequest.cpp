/*
 * Collects the address, parameters and body of an HTTP request, then sends it either while the
 * caller waits or on a thread of its own. Both ways build the URI from the parameters just before
 * sending. After an asynchronous send the worker uses the client and writes the response, and the
 * main thread gets the object back only to call the completion and delete it.
 */
#include "engine/io/cHttpRequest.h"

#include "engine/core/MD5.h"
#include "engine/core/cLogger.h"
#include "engine/core/cTaskManager.h"

namespace Zelk
{

static constexpr char CANNOT_SET[] = "Cannot set while request is in progress";
static constexpr size_t SIGNED_BODY_SIZE = 64; // bytes, from the end

void cHttpRequest::setURL(const char* host, const char* uri, unsigned short port, eHttpRequestMethod::Enum method)
{
    if (isInProgress(CANNOT_SET))
        return;
    mBaseURI = uri;
    mRequest.setMethod(method == eHttpRequestMethod::Get ? sf::Http::Request::Get : sf::Http::Request::Post);
    mClient.setHost(host, port);
}

void cHttpRequest::setField(const char* name, const char* value)
{
    mRequest.setField(name, value);
}

void cHttpRequest::setBody(const void* bytes, unsigned size)
{
    mBody.assign(static_cast<const char*>(bytes), size);
    mRequest.setBody(mBody);
}

void cHttpRequest::addParam(const char* name, const char* value)
{
    if (!isInProgress("Cannot add param while request is in progress"))
        mParams.push_back({name, value});
}

const char* cHttpRequest::getParam(const char* name) const
{
    const auto found = std::ranges::find(mParams, name, &sParam::name);
    return found == mParams.end() ? nullptr : found->value.c_str();
}

// Call this after the body and the other parameters are set, since later ones are not covered.
// Values are joined unescaped, in the order they were added. A body of 100 bytes gives those from
// offset 36 on; one of 20 gives all 20.
void cHttpRequest::addSignature(const char* key)
{
    std::string text;
    for (const sParam& param : mParams)
        text += param.value;
    text += key;
    text += mBody.substr(mBody.size() - std::min(mBody.size(), SIGNED_BODY_SIZE));
    addParam("sgn", MD5().update(text.data(), text.size()).finalize().hexdigest().c_str());
}

void cHttpRequest::generateURI()
{
    std::string uri = mBaseURI;
    char separator = '?';
    // The first parameter gets '?' and the later ones '&': a=1 and b="x y" behind "/" give
    // "/?a=1&b=x%20y".
    for (const sParam& param : mParams)
        for (const char letter : std::exchange(separator, '&') + param.name + '=' + param.value)
            uri += letter == ' ' ? "%20" : std::string(1, letter);
    mRequest.setUri(uri);
}

void cHttpRequest::send(float timeout)
{
    if (isInProgress(CANNOT_SET))
        return;
    generateURI();
    mResponse = mClient.sendRequest(mRequest, sf::seconds(timeout));
}

void cHttpRequest::sendAsync(const tCompletion& completion, float timeout)
{
    if (isInProgress(CANNOT_SET))
        return;
    generateURI();
    mInProgress = true;
    mCompletion = completion;
    // The worker sends its own copy of the request, so a field or body set meanwhile does not
    // reach it.
    std::thread([this, request = mRequest, timeout] {
        mResponse = mClient.sendRequest(request, sf::seconds(timeout));
        runOnMainThread([this] { pollFinish(); });
    }).detach();
}

bool cHttpRequest::isInProgress(const char* complaint) const
{
    if (mInProgress)
        cLogger::logInternal(eLogSeverity::CodeError, "%s", complaint);
    return mInProgress;
}

void cHttpRequest::pollFinish()
{
    // The response dies with the request, so a completion must copy what it wants to keep.
    if (mCompletion)
        mCompletion(this);
    delete this;
}

} // namespace Zelk
