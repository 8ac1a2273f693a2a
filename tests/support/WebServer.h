/*
 * Answers HTTP requests from a table of prepared responses, so that tests can run real downloads
 * without leaving the machine. One thread accepts a client, reads its request, waits while answers
 * are held, notes the request, sends the response and closes the connection. The test's thread
 * fills the table and takes the notes under the same mutex. The template at the end polls for the
 * results of such threads.
 */
#pragma once

#include <gtest/gtest.h>

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>

/// A real HTTP server on the loopback address. It answers one request after the other, with 404 for unknown paths.
class cWebServer
{
public:
    cWebServer()
    {
        // Port 0 lets the system choose a free one, so several servers can run side by side;
        // getsockname then tells which it was.
        sockaddr_in address = {AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
        socklen_t size = sizeof address;
        EXPECT_EQ(bind(mSocket, reinterpret_cast<sockaddr*>(&address), size), 0);
        getsockname(mSocket, reinterpret_cast<sockaddr*>(&address), &size);
        mPort = ntohs(address.sin_port);
        listen(mSocket, SOMAXCONN);
        mThread = std::thread([this] {
            for (int client; (client = accept(mSocket, nullptr, nullptr)) >= 0; close(client))
                answer(client);
        });
    }
    ~cWebServer()
    {
        // A held answer would never finish and join would hang, so it is released first. shutdown
        // then makes the blocked accept fail, which ends the thread's loop; the socket is closed
        // only after that.
        hold(false);
        shutdown(mSocket, SHUT_RDWR);
        mThread.join();
        close(mSocket);
    }

    uint16_t getPort() const { return mPort; }
    std::string getAddress() const { return "http://127.0.0.1:" + std::to_string(mPort); }

    void serve(const std::string& path, const std::string& body)
    {
        serveRaw(path, "HTTP/1.0 200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body);
    }
    void serveRaw(const std::string& path, const std::string& response)
    {
        const std::lock_guard lock(mMutex);
        mResponses[path] = response;
    }

    /// Meanwhile requests wait for their answers.
    void hold(bool held)
    {
        const std::lock_guard lock(mMutex);
        mHeld = held;
        mReleased.notify_all();
    }

    /// Since the last call, each with its header and body.
    std::vector<std::string> takeRequests()
    {
        const std::lock_guard lock(mMutex);
        return std::exchange(mRequests, {});
    }

private:
    static std::string receive(int client)
    {
        std::string request;
        char byte;
        // Byte by byte, so that reading stops right after the blank line and leaves the body to
        // the count below.
        while (!request.ends_with("\r\n\r\n") && recv(client, &byte, 1, 0) == 1)
            request += byte;
        if (const char* length = strcasestr(request.c_str(), "content-length:"))
            for (int left = std::atoi(std::strchr(length, ':') + 1); left > 0 && recv(client, &byte, 1, 0) == 1; left--)
                request += byte;
        return request;
    }

    void answer(int client)
    {
        const std::string request = receive(client);
        // "GET /a.png?x=1 HTTP/1.1" gives start 4 and the 6 characters "/a.png": the query plays
        // no part in the lookup.
        const size_t start = request.find(' ') + 1;
        const std::string path = request.substr(start, request.find_first_of(" ?", start) - start);

        std::unique_lock lock(mMutex);
        mReleased.wait(lock, [this] { return !mHeld; });
        // Noted only after the wait, so takeRequests does not show a request that is still held.
        mRequests.push_back(request);
        const std::string response = mResponses.contains(path) ? mResponses[path] : "HTTP/1.0 404 Not Found\r\n\r\nNo.";
        lock.unlock();
        send(client, response.data(), response.size(), MSG_NOSIGNAL);
    }

    int mSocket = socket(AF_INET, SOCK_STREAM, 0);
    uint16_t mPort = 0;
    std::thread mThread;

    std::mutex mMutex; // for all below
    std::condition_variable mReleased;
    bool mHeld = false;
    std::map<std::string, std::string> mResponses; // by path
    std::vector<std::string> mRequests;
};

/// For what other threads do: asks again and again. The limit only keeps a broken test from hanging.
template <class Question>
bool eventually(Question isDone)
{
    const auto limit = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!isDone())
    {
        if (std::chrono::steady_clock::now() > limit)
            return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}
