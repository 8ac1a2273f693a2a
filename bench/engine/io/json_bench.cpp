/*
 * Builds one large JSON text and measures parsing it with json_parse and with RapidJSON's in-situ
 * parser. Copying the text is timed in both, as is freeing the parsed document. After parsing,
 * each looks up "actors" to see that there is a result.
 */
#include "engine/io/json.h"

#include <benchmark/benchmark.h>

// Has to stand before the RapidJSON header, which defines its own assertion only if there is none
// yet.
#define RAPIDJSON_ASSERT(condition) static_cast<void>(0) // as in a shipped program
#include <rapidjson/document.h>

#include <string>

// A document of 5 MB and 100,000 nodes. Both readers work in place, so each round begins with a fresh copy.

static const std::string& getDocument()
{
    static const std::string document = [] {
        std::string text = "{\n\t\"actors\" : [\n";
        // Each actor is an object with four values, five nodes, so 20,000 of them make 100,000.
        // The escaped quotes in the names give the parsers something to unescape.
        for (int i = 0; i < 20000; ++i)
        {
            const std::string number = std::to_string(i);
            text += "\t\t{\n\t\t\t\"class\" : \"cActorVehicle\",\n\t\t\t\"name\" : \"a vehicle with \\\"words\\\" on "
                    "it and a number "
                    "that tells it from the others: " +
                    number + "\",\n\t\t\t\"position\" : " + number +
                    ".25,\n\t\t\t\"mesh\" : \"models/vehicles/wreck/wreck_" + number + ".scene.xml\"\n\t\t},\n";
        }
        // The null closes the list after the last actor's comma.
        return text + "\t\tnull\n\t]\n}\n";
    }();
    return document;
}

static void JsonDocument(benchmark::State& state)
{
    for (auto _ : state)
    {
        std::string text = getDocument();
        block_allocator arena(1024);
        const json_node root =
            json_parse(text.data(), static_cast<uint32_t>(text.size()), nullptr, nullptr, nullptr, arena);
        if (!root.child("actors"))
            state.SkipWithError("not parsed");
    }
    state.counters["bytes"] = static_cast<double>(getDocument().size());
}
BENCHMARK(JsonDocument)->Unit(benchmark::kMillisecond);

static void JsonDocument_Reference(benchmark::State& state)
{
    for (auto _ : state)
    {
        std::string text = getDocument();
        // Its strings point into the text, so the text is declared first and outlives it.
        rapidjson::Document document;
        document.ParseInsitu(text.data());
        if (!document.HasMember("actors"))
            state.SkipWithError("not parsed");
    }
}
BENCHMARK(JsonDocument_Reference)->Unit(benchmark::kMillisecond);
