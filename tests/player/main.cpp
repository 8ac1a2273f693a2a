#include "engine/core/random.h"
#include "tests/player/cPlayer.h"
#include "tests/support/Phone.h"

namespace
{

constexpr char USAGE[] =
    "Usage: tests/player/run [--sanitize | --sanitize-threads] [--clumsy] [--seed N] [--data DIR] [--days N]\n"
    "                        [--chapters N] [--pictures DIR] [--trace DIR] [--draw N] [--ledger]\n"
    "                        [story | killemall | survival | freeroam]";

struct sOptions
{
    eSkill skill = eSkill::Good;
    int seed = 1;
    int days = INT_MAX;
    int chapters = INT_MAX;
    int drawInterval = 0;
    bool ledger = false;
    std::filesystem::path data; // empty: a new game, which is not kept
    std::string mode = "story";
};

int toNumber(const std::string& text)
{
    if (text.empty() || text.size() > 9 || !std::ranges::all_of(text, ::isdigit))
        throw sGivingUp(USAGE);
    return std::stoi(text);
}

/// The game's files are found from the build's folder; `run` tells from where the user's paths count.
std::filesystem::path makeFolder(const std::string& path)
{
    const char* origin = getenv("WRECKHAVEN_ORIGIN");
    const std::filesystem::path folder = std::filesystem::absolute(std::filesystem::path(origin ? origin : "") / path);
    std::filesystem::create_directories(folder);
    return folder;
}

sOptions readOptions(int count, char** words)
{
    sOptions options;
    for (int i = 1; i < count; i++)
    {
        const std::string word = words[i];
        const auto value = [&] { return ++i < count ? words[i] : throw sGivingUp(USAGE); };
        if (word == "--clumsy")
            options.skill = eSkill::Clumsy;
        else if (word == "--seed")
            options.seed = toNumber(value());
        else if (word == "--days")
            options.days = toNumber(value());
        else if (word == "--chapters")
            options.chapters = toNumber(value());
        else if (word == "--draw")
            options.drawInterval = toNumber(value());
        else if (word == "--ledger")
            options.ledger = true;
        else if (word == "--data")
            options.data = makeFolder(value());
        else if (word == "--pictures")
            setenv("WRECKHAVEN_PICTURES", makeFolder(value()).c_str(), 1);
        else if (word == "--trace")
            setenv("WRECKHAVEN_TRACE", makeFolder(value()).c_str(), 1);
        else if (word == "story" || word == "killemall" || word == "survival" || word == "freeroam")
            options.mode = word;
        else
            throw sGivingUp(USAGE);
    }
    return options;
}

void play(const sOptions& options, const std::filesystem::path& data)
{
    // The software driver would spend half the time on light that nobody sees. Idle, it never frees what is drawn.
    if (!getenv("WRECKHAVEN_PICTURES") && options.drawInterval == 0)
        setenv("GALLIUM_NOOP", "1", 0);
    startJavaMachine();
    useSaveFolder(data);
    cPhone::set("network", "off"); // answers come in their own time, and no two games would be alike
    Zelk::gFixedSeed = options.seed;

    cPlayer player(options.skill, options.days);
    player.drawEvery(options.drawInterval);
    if (options.ledger)
        player.keepLedger();
    if (options.mode == "killemall")
        player.playKillemall();
    else if (options.mode == "survival")
        player.playSurvival();
    else if (options.mode == "freeroam")
        player.playFreeRoam();
    else
        player.playStory(options.chapters);
    player.quit();
    cPhone::answer(); // the services may still be writing to the folder
}

} // namespace

int main(int count, char** words)
{
    const std::filesystem::path scratch = testing::TempDir() + "player_" + std::to_string(getpid());
    int result = 0;
    try
    {
        const sOptions options = readOptions(count, words);
        play(options, options.data.empty() ? scratch : options.data);
    }
    catch (const std::runtime_error& reason)
    {
        std::puts(reason.what());
        result = 1;
    }
    std::error_code leftOver; // what they write after he has given up
    std::filesystem::remove_all(scratch, leftOver);
    return result;
}
