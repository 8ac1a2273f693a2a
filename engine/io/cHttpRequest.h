#pragma once

#include "engine/core/FastDelegate.h"

#include <SFML/Network/Http.hpp>

#include <string>
#include <vector>

namespace Zelk
{

namespace eHttpRequestMethod
{
enum Enum
{
    Get = 0,
    Post = 1,
};
}

/// One request of plain HTTP, with parameters in its query and, if wanted, a signature. The game sends none: it
/// downloads through Java. Main thread only.
class cHttpRequest
{
public:
    using tCompletion = fastdelegate::FastDelegate1<cHttpRequest*>;

    void setURL(const char* host, const char* uri, unsigned short port, eHttpRequestMethod::Enum method);
    void setField(const char* name, const char* value); // of the header
    void setBody(const void* bytes, unsigned size);

    /// Only spaces are escaped; the rest is the caller's matter.
    void addParam(const char* name, const char* value);
    const char* getParam(const char* name) const; // the first of that name, or null

    /// Adds the parameter "sgn": the MD5 of the parameters' values, the key and the body's last 64 bytes.
    void addSignature(const char* key);

    /// Puts the parameters behind the URI. Sending does that itself.
    void generateURI();

    /// Waits for the response. The timeout, in seconds, is for the connection to come about.
    void send(float timeout);

    /// Sends on a thread of its own. The request must come from `new` and now belongs to the send, which deletes it
    /// after the completion, which may be empty, has been called in one of the main thread's frames.
    void sendAsync(const tCompletion& completion, float timeout);

    int getResponseStatus() const { return mResponse.getStatus(); } // 1000 and above: no server answered properly
    const char* getResponseBody() const { return mResponse.getBody().c_str(); }
    unsigned getResponseBodySize() const { return unsigned(mResponse.getBody().size()); }

private:
    struct sParam
    {
        std::string name;
        std::string value;
    };

    /// Logs the complaint while the request is the worker's.
    bool isInProgress(const char* complaint) const;
    void pollFinish();

    bool mInProgress = false; // from `sendAsync` on
    sf::Http mClient;
    sf::Http::Request mRequest;
    sf::Http::Response mResponse;
    std::string mBaseURI = "/";
    std::string mBody;
    std::vector<sParam> mParams;
    tCompletion mCompletion;
};

} // namespace Zelk
