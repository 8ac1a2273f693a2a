#pragma once

#include "engine/core/MD5.h"
#include "tests/support/Phone.h"
#include "tests/support/WebServer.h"

/// Our server, with a promotion list of the test's own. The phone's downloads go to it.
class cPromotionServer : public cWebServer
{
public:
    cPromotionServer() { cPhone::set("web", getAddress()); }

    /// Serves a banner, and returns its entry for the list. The game's page is "https://games.example/" and `img`.
    std::string offer(const std::string& img, const std::string& bytes, const std::string& moreMembers = "")
    {
        serveFile(img, bytes);
        return R"({"url": "https://games.example/)" + img + R"(", "img": ")" + img + R"(", "md5": ")" +
               MD5().update(bytes.data(), bytes.size()).finalize().hexdigest() + '"' +
               (moreMembers.empty() ? "" : ", " + moreMembers) + "}";
    }

    std::string serveList(const std::vector<std::string>& entries)
    {
        std::string list;
        for (const std::string& entry : entries)
            list += (list.empty() ? "" : ",\n") + entry;
        list = R"({"games": [)" + list + "]}";
        serveFile("inhouseads.json", list);
        return list;
    }

    void serveFile(const std::string& name, const std::string& bytes) { serve("/inhouseads/" + name, bytes); }
};
