#include "engine/io/cHttpRequest.h"
#include "engine/io/httpGet.h"

#include "engine/core/cSmartPtr.h"
#include "tests/support/EngineLog.h"
#include "tests/support/Phone.h"
#include "tests/support/WebServer.h"

using namespace Zelk;

namespace
{

class HttpTest : public testing::Test, public cWeakPtrBase
{
protected:
    bool get(const std::string& url, const cWeakPtrBase* owner = nullptr)
    {
        return httpGet(url.c_str(), {this, &HttpTest::onDownloaded}, owner);
    }

    void sendAsync(cHttpRequest* request) { request->sendAsync({this, &HttpTest::onResponse}, 30.0f); }

    bool waitForResults(size_t count)
    {
        return eventually([&] {
            cTaskManager::runMainThreadTasks();
            return mResults.size() >= count;
        });
    }

    void onDownloaded(const char* url, const void* bytes, unsigned size)
    {
        EXPECT_EQ(std::this_thread::get_id(), mMainThread);
        mResults.push_back(bytes ? std::string(static_cast<const char*>(bytes), size) : "failed");
        mLastURL = url;
    }
    void onResponse(cHttpRequest* request)
    {
        onDownloaded("", request->getResponseBody(), request->getResponseBodySize());
    }

    cPhone mPhone;
    cWebServer mServer;
    std::thread::id mMainThread = std::this_thread::get_id();
    std::vector<std::string> mResults;
    std::string mLastURL;
};

TEST_F(HttpTest, OnlyWholeFilesArrive)
{
    const std::string bytes("a\0\xff\r\n\r\nb", 8);
    mServer.serve("/file", bytes);
    mServer.serve("/huge", std::string(9 << 20, 'x'));
    mServer.serveRaw("/cut", "HTTP/1.0 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
    mServer.serveRaw("/moved", "HTTP/1.0 302 Found\r\nLocation: /file\r\n\r\n");
    mServer.serveRaw("/babble", "hello");

    const std::string server = mServer.getAddress();
    const std::pair<std::string, std::string> cases[] = {
        {server + "/file", bytes},        {server + "/missing", "failed"},
        {server + "/huge", "failed"},     {server + "/cut", "failed"},
        {server + "/moved", "failed"},    {server + "/babble", "failed"},
        {"file:///etc/passwd", "failed"}, {"no address \xf0\x9f\x9a\x97", "failed"},
    };
    for (const auto& [url, expected] : cases)
    {
        mResults.clear();
        ASSERT_TRUE(get(url) && waitForResults(1)) << url;
        EXPECT_EQ(mResults[0], expected) << url;
        EXPECT_EQ(mLastURL, url);
    }

    mPhone.set("network", "off");
    ASSERT_TRUE(get(server + "/file") && waitForResults(2));
    EXPECT_EQ(mResults[1], "failed");
}

TEST_F(HttpTest, ThirtyTwoDownloadsRunAtOnce)
{
    cEngineLog log;
    mServer.serve("/file", "x");
    const std::string url = mServer.getAddress() + "/file";
    for (int i = 0; i < 32; i++)
        EXPECT_TRUE(get(url));
    EXPECT_FALSE(get(url));
    EXPECT_NE(log.take().find("Too many concurrent http get"), std::string::npos);

    ASSERT_TRUE(waitForResults(32));
    ASSERT_TRUE(get(url) && waitForResults(33));
    EXPECT_EQ(mResults, std::vector<std::string>(33, "x"));
}

TEST_F(HttpTest, AResultWithoutItsOwnerIsDroppedAndFreesItsSlot)
{
    auto owner = std::make_unique<cWeakPtrBase>();
    const tHttpCallback mustNotCome = [](const char*, const void*, unsigned) { ADD_FAILURE(); };
    const int slot = addHttpCallback("url", mustNotCome, owner.get());
    owner.reset();
    for (const int answered : {-1, 32, slot, slot})
        callHttpCallback(answered, "x", 1);
    EXPECT_EQ(addHttpCallback("url", {}, nullptr), slot);
    callHttpCallback(slot, nullptr, 0);
}

TEST_F(HttpTest, ARequestIsSignedAndSent)
{
    mServer.serve("/api", "thanks");
    const std::string body = "unsigned" + std::string(64, 'b');
    cHttpRequest request;
    request.setURL("127.0.0.1", "/api", mServer.getPort(), eHttpRequestMethod::Post);
    request.setField("x-car", "buggy");
    request.addParam("a", "x y");
    request.addParam("a", "1");
    request.setBody(body.data(), unsigned(body.size()));
    request.addSignature("key");
    EXPECT_STREQ(request.getParam("a"), "x y");
    EXPECT_EQ(request.getParam("b"), nullptr);

    request.send(30.0f);
    EXPECT_EQ(request.getResponseStatus(), 200);
    EXPECT_STREQ(request.getResponseBody(), "thanks");
    const std::string sent = mServer.takeRequests().at(0);
    EXPECT_TRUE(sent.starts_with("POST /api?a=x%20y&a=1&sgn=ae083aac64dd85f34764a1376a811525 ")) << sent;
    EXPECT_NE(sent.find("x-car: buggy\r\n"), std::string::npos);
    EXPECT_TRUE(sent.ends_with("\r\n\r\n" + body));
}

TEST_F(HttpTest, ARequestUnderWayCannotBeChanged)
{
    cEngineLog log;
    mServer.serve("/slow", "at last");
    mServer.hold(true);
    auto* request = new cHttpRequest;
    request->setURL("127.0.0.1", "/slow", mServer.getPort(), eHttpRequestMethod::Get);
    sendAsync(request);
    sendAsync(request);
    EXPECT_NE(log.take().find("Cannot set while request is in progress"), std::string::npos);
    request->addParam("late", "1");
    EXPECT_NE(log.take().find("Cannot add param while request is in progress"), std::string::npos);

    mServer.hold(false);
    ASSERT_TRUE(waitForResults(1));
    EXPECT_EQ(mResults[0], "at last");
    EXPECT_EQ(mServer.takeRequests().size(), 1u);
}

} // namespace
