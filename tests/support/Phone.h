#pragma once

#include "engine/core/cTaskManager.h"
#include "tests/support/JavaMachine.h"

#include <filesystem>
#include <fstream>

/// A new phone for a test: the shell's services as they first are (online, in the US, the player "local" signed in, no
/// browser), with nothing in the folder of the saved game. Make it before the engine.
class cPhone
{
public:
    cPhone()
    {
        startJavaMachine();
        call("reset");
        Zelk::cTaskManager::runMainThreadTasks(); // what was still under way to the last test
        std::filesystem::remove_all(getFolder());
        useSaveFolder(getFolder());
    }

    /// One for the process, because the engine asks only once where its cache is.
    static std::filesystem::path getFolder() { return testing::TempDir() + "phone"; }

    /// As the options of `tools/run` do: `set("network", "off")`.
    static void set(const char* name, const std::string& value)
    {
        cJavaStatic("com/utils/Phone", "set", "(Ljava/lang/String;Ljava/lang/String;)V").callVoid(name, value.c_str());
    }

    /// The services give the answers that are due, and the main thread takes them. Downloads take their own time.
    static void answer()
    {
        call("settle");
        Zelk::cTaskManager::runMainThreadTasks();
    }

    /// What the services were asked to do since the last call, a line for each.
    static std::string takeJournal()
    {
        const std::string lines = read("services.log");
        call("clearJournal");
        return lines;
    }

    /// A file below the folder, like "cloud/local/UserData".
    static std::string read(const std::string& name)
    {
        std::ifstream file(getFolder() / name, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

private:
    static void call(const char* method) { cJavaStatic("com/utils/Phone", method, "()V").callVoid(); }
};
