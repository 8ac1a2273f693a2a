/*
 * Reads a level from its chunks and writes it back. Loading first checks that the file is whole;
 * only then does the reader clear the level and take the chunks in the file's order. Nodes get
 * numbers as they are read, and groups and links refer to those numbers, so NODE has to come
 * before both. Saving numbers the nodes as it writes them and leaves out references to nodes
 * without a number. Fields have no names in the file, so reader and writer must agree on their
 * order exactly.
 */
#include "engine/core/cClassInfo.h"
#include "engine/io/cChunkReader.h"
#include "engine/io/cChunkWriter.h"
#include "engine/io/cFileManager.h"
#include "game/level/nodes/cLevel.h"
#include "game/level/nodes/cNodeTemplate.h"
#include "game/level/nodes/cNode_Actor.h"
#include "game/level/nodes/cNode_Group.h"
#include "game/level/nodes/cNode_ScriptLink.h"

#include <algorithm>
#include <unordered_map>

// A level file is a row of chunks (cChunkWriter.h); unknown ones are skipped.
//
//   LVLH  version. Always the first.
//   NODE  next unique id; then runs of (count, template name, that many records) up to a count of 0.
//         A record: unique id, position, packed orientation, scale, property count, (name, value) each.
//   GRUP  runs of (count, template name, that many groups) up to a count of 0. A group: member count, record numbers.
//   LINK  count; each: record numbers of source and target, unique id, event, action, parameter, delay, once.
//   SKYD  offset of the skydome.
//   ENVI  name of the environment.
//   COMP  class name of a component, then its own chunks.
//
// Records are numbered from 0 in the file's order, also those whose template is unknown.

using namespace Zelk;

namespace
{

// Files older than these two versions have no ids in their nodes or links, and `readUID` gives 0
// for them.
constexpr int FIRST_VERSION_WITH_NODE_IDS = 6;
constexpr int FIRST_VERSION_WITH_LINK_IDS = 7;
// Goes into each file that is saved, and tells the reader which fields to expect.
constexpr int VERSION = 7;

/// Scaled so that the sizes of the four numbers add up to 1 and w is positive: then w need not be stored.
vec3 packOrientation(const quat& q)
{
    const float sum = std::abs(q.x) + std::abs(q.y) + std::abs(q.z) + std::abs(q.w);
    // A quaternion and its negative are the same rotation, so the sign may be turned to make w
    // positive. For example (0, 0.6, 0, -0.8) has the sum 1.4 and the divisor -1.4, and is stored
    // as (0, -0.429, 0). Unpacking finds w = 1 - 0.429 = 0.571 and normalizes to (0, -0.6, 0,
    // 0.8).
    const float divisor = q.w < 0.0f ? -sum : sum;
    return {q.x / divisor, q.y / divisor, q.z / divisor};
}

quat unpackOrientation(const vec3& v)
{
    // The sizes add up to 1, which gives w back; normalizing then undoes the scaling. Three zeros,
    // which missing numbers are read as, give the rotation that turns nothing.
    quat q(v.x, v.y, v.z, 1.0f - std::abs(v.x) - std::abs(v.y) - std::abs(v.z));
    q.normalize();
    return q;
}

/// A file may still name a template with a prefix that its package has given up.
const cNodeTemplate* findTemplate(std::string_view name)
{
    const cNodeTemplate* found = cNodeTemplate::get(name);
    // The full name has been tried first, so a template that still has its prefix wins.
    // "pack:crate" is looked up as such and then as "crate".
    const size_t colon = name.find(':');
    return found || colon == name.npos ? found : cNodeTemplate::get(name.substr(colon + 1));
}

/// Whether it ends where a chunk does. Half a level would look like a whole one, and could not be won.
bool isWhole(const cFile& file, const char* path)
{
    // A reader of its own, which walks over the outermost chunks and leaves the level alone.
    cChunkReader reader(file.getData(), file.getSize(), true);
    for (uint32_t size; reader.readChunkBegin(nullptr, &size); reader.readChunkEnd())
        if (size > reader.getChunkRemaining())
            return false; // the reader has said so

    // Bytes left over that don't begin another chunk mean a cut, too: a whole file ends exactly
    // with its last chunk.
    if (reader.getChunkRemaining() == 0)
        return true;
    cLogger::logInternal(eLogSeverity::AssetError, "Level file is cut short:%s", path);
    return false;
}

} // namespace

// --- reading --------------------------------------------------------------------------------------------------------

class cLevel::cReader
{
public:
    cReader(cLevel& level, const cFile& file, const char* path)
        : mLevel(level), mPath(path), mChunks(file.getData(), file.getSize(), true)
    {}

    bool read()
    {
        // Tried before the level is cleared, so a file without a single chunk leaves the level as
        // it was.
        if (!mChunks.readChunkBegin(nullptr, nullptr))
            return false;
        // From here on the old content is gone and the next unique id is 1.
        mLevel.destroy(true);
        mVersion = mChunks.readInt32(0);
        mChunks.readChunkEnd();

        // Ending a chunk moves on to the next one however much of it was read. That lets
        // `readChunk` and its helpers return early, as for groups in a game or a broken component,
        // without upsetting what follows.
        for (uint32_t tag; mChunks.readChunkBegin(&tag, nullptr); mChunks.readChunkEnd())
            readChunk(tag);
        return true;
    }

private:
    void readChunk(uint32_t tag)
    {
        switch (tag)
        {
        case chunkTag("NODE"): return readNodes();
        case chunkTag("GRUP"): return readGroups();
        case chunkTag("LINK"): return readLinks();
        case chunkTag("COMP"): return readComponent();
        // The offset and the environment's name are only noted here. They take effect when
        // `createEnvironment` runs.
        case chunkTag("SKYD"): mLevel.mSkydomeOffset = mChunks.readFloat(0.0f); break;
        case chunkTag("ENVI"): mLevel.mEnvironmentName = mChunks.readString(""); break;
        }
    }

    void readNodes()
    {
        // Without this number in older files, the counter keeps the 1 that clearing gave it.
        if (mVersion >= FIRST_VERSION_WITH_NODE_IDS)
            mLevel.mNextUID = mChunks.readUInt32(0);

        // A count of 0 ends the runs; so does a negative one.
        for (int count; (count = mChunks.readInt32(0)) > 0;)
        {
            const char* name = mChunks.readString("");
            const cNodeTemplate* nodeTemplate = findTemplate(name);
            if (!nodeTemplate)
                cLogger::logInternal(eLogSeverity::AssetError, "invalid node template in file %s name:%s", mPath, name);
            // The records are read even without a template, as they take up numbers and bytes. If
            // the first run has two nodes of an unknown template, records 0 and 1 are null and the
            // next run starts with record 2, as the links expect.
            for (; count > 0 && hasMore(); count--)
                mRecords.push_back(readNode(nodeTemplate));
        }
    }

    cNode* readNode(const cNodeTemplate* nodeTemplate)
    {
        const uint32_t uid = readUID(FIRST_VERSION_WITH_NODE_IDS);
        const vec3 position = readVector();
        const quat orientation = unpackOrientation(readVector());
        const float scale = mChunks.readFloat(0.0f);

        // All fields up to here have been read whether or not a node comes of them; leaving one
        // out would shift everything behind it in the chunk.
        cNode* node = nodeTemplate ? mLevel.addNode(nodeTemplate->mID, uid) : nullptr;
        if (node)
        {
            node->setPosition(position, false);
            node->setOrientation(orientation, false);
            node->setScale(scale, false);
        }
        // Each record has properties, also one that is a mesh or gave no node. The cast is null
        // for those, and their properties are read and dropped.
        readProperties(dynamic_cast<cNode_Actor*>(node));
        return node;
    }

    void readProperties(cNode_Actor* node)
    {
        for (uint32_t count = mChunks.readUInt32(0); count > 0 && hasMore(); count--)
        {
            const char* name = mChunks.readString(nullptr);
            if (!name)
                return; // a text without an end is not passed: we would meet it again and again
            const char* value = mChunks.readString("");
            if (node)
                node->setProperty(name, value);
        }
    }

    void readGroups()
    {
        if (!mLevel.mEditorMode)
            return;
        while (uint32_t count = mChunks.readUInt32(0))
        {
            const char* name = mChunks.readString("");
            // An empty name stands for a group that was not made from a prefab. An unknown name is
            // logged, and its groups are kept without a template.
            const cNodeTemplate* prefab = *name ? findTemplate(name) : nullptr;
            if (*name && !prefab)
                cLogger::logInternal(eLogSeverity::CodeError, "invalid node template name:%s", name);
            for (; count > 0 && hasMore(); count--)
                mLevel.addNode(new cNode_Group(&mLevel, readMembers(), prefab ? prefab->mID : cNode::NO_TEMPLATE));
        }
    }

    std::vector<shared_ptr<cNode>> readMembers()
    {
        std::vector<shared_ptr<cNode>> members;
        for (uint32_t count = mChunks.readUInt32(0); count > 0 && hasMore(); count--)
        {
            // The number is read before it is judged, so one out of range costs a single member
            // and not the group.
            if (const uint32_t record = mChunks.readUInt32(0); record < mRecords.size())
                members.emplace_back(mRecords[record]);
            else
                cLogger::logInternal(eLogSeverity::AssetError, "Invalid node ID in group");
        }
        return members;
    }

    void readLinks()
    {
        for (uint32_t count = mChunks.readUInt32(0); count > 0 && hasMore(); count--)
            readLink();
    }

    void readLink()
    {
        // The two declarators run in order, so the source is read first.
        const uint32_t source = mChunks.readUInt32(0), target = mChunks.readUInt32(0);
        const uint32_t uid = readUID(FIRST_VERSION_WITH_LINK_IDS);
        const char* event = mChunks.readString("");
        const char* action = mChunks.readString("");
        const char* param = mChunks.readString("");
        const float delay = mChunks.readFloat(0.0f);
        const bool once = mChunks.readInt32(0) != 0;

        // Checked only now that the link is read to its end, so that the next one starts at the
        // right place. This test must precede the one below, which uses both numbers as indices.
        if (source >= mRecords.size() || target >= mRecords.size())
            return cLogger::logInternal(eLogSeverity::AssetError, "Invalid node Idx in link");
        // A number can be in range and still lead to null, when that record's template was
        // unknown.
        if (!mRecords[source] || !mRecords[target])
            return cLogger::logInternal(eLogSeverity::AssetError, "Invalid nodes in link");

        // It needs no level yet, as `addNode` sets it.
        auto* link = new cNode_ScriptLink(nullptr, mRecords[source], mRecords[target], uid);
        link->mEvent = event;
        link->mAction = action;
        link->mParam = param;
        link->mDelay = delay;
        link->mOneShot = once;
        // Must come before the wiring, since `handLastLinkTo` takes the last position in the
        // level's list for this link's.
        mLevel.addNode(link);

        handLastLinkTo(mRecords[source]);
        if (target != source) // else it would be wired, and fire, twice
            handLastLinkTo(mRecords[target]);
    }

    void handLastLinkTo(cNode* end)
    {
        // What the actor node keeps is a position in the level's list, not a unique id: after 10
        // nodes, the first link has position 10. Ends that are not actors get nothing.
        if (auto* actorNode = dynamic_cast<cNode_Actor*>(end); actorNode && !mLevel.mEditorMode)
            actorNode->mLinkIDs.push_back(int(mLevel.mNodes.size() - 1));
    }

    void readComponent()
    {
        const char* name = mChunks.readString("");
        const cClassInfo* type = cClassManager::getClassInfo(name);
        if (!type)
            return cLogger::logInternal(eLogSeverity::CodeError, "invalid component class name:%s", name);

        // Owned here until the level takes it, so an object that proves to be no component is
        // deleted on return.
        std::unique_ptr<cObject> object(type->create());
        auto* component = dynamic_cast<cLevelComponent*>(object.get());
        if (!component)
            return cLogger::logInternal(eLogSeverity::CodeError, "object %s is not a subclass of cLevelComponent",
                                        name);

        // Added before it is read, so that it can ask for its level while reading. A second
        // singleton is refused and stays with `object`; it is read as well and then deleted at the
        // end of this function.
        if (mLevel.addComponent(component))
            object.release();
        component->readFromFile(mChunks, mPath);
    }

    /// Counts are not believed beyond the end of their chunk.
    bool hasMore() const { return mChunks.getChunkRemaining() >= sizeof(uint32_t); }
    // To be called just where the id lies in the record. An older file has no bytes there, so
    // nothing may be read.
    uint32_t readUID(int firstVersion) { return mVersion >= firstVersion ? mChunks.readUInt32(0) : 0; }
    // Braces evaluate from left to right, so x, y and z are read in that order; the arguments of
    // an ordinary call would not promise it.
    vec3 readVector() { return {mChunks.readFloat(0.0f), mChunks.readFloat(0.0f), mChunks.readFloat(0.0f)}; }

    cLevel& mLevel;
    const char* const mPath;
    cChunkReader mChunks;
    int mVersion = 0;
    std::vector<cNode*> mRecords; // by their numbers; null for those that gave no node
};

bool cLevel::loadFromFile(const char* path)
{
    const shared_ptr<cFile> file = cSingleton<cFileManager>::mSingleton->load(path);
    if (!file->getData())
    {
        cLogger::logInternal(eLogSeverity::CodeError, "File not found:%s", path);
        return false;
    }
    // The order matters: `read` clears the level, so it may run only when the check has passed.
    return isWhole(*file, path) && cReader(*this, *file, path).read();
}

// --- writing --------------------------------------------------------------------------------------------------------

class cLevel::cWriter
{
public:
    explicit cWriter(const cLevel& level) : mLevel(level) {}

    std::string write(const char* path, bool flag)
    {
        writeChunk(chunkTag("LVLH"), [&] { mChunks.writeInt32(VERSION); });
        // Has to be written before groups and links, because it fills `mRecords`, where those look
        // up their numbers.
        writeChunk(chunkTag("NODE"), [&] { writeNodes(); });
        writeChunk(chunkTag("GRUP"), [&] { writeGroups(); });
        writeChunk(chunkTag("LINK"), [&] { writeLinks(); });
        writeChunk(chunkTag("SKYD"), [&] { mChunks.writeFloat(mLevel.mSkydomeOffset); });
        writeChunk(chunkTag("ENVI"), [&] { mChunks.writeString(mLevel.mEnvironmentName.c_str()); });
        for (const auto& component : mLevel.mComponents)
        {
            // The class name comes first, since the reader needs it to make the object that reads
            // the rest.
            writeChunk(chunkTag("COMP"), [&] {
                mChunks.writeString(component->getClass()->mName.c_str());
                component->saveToFile(mChunks, path, flag);
            });
        }
        // Made with a length, as the binary data has zero bytes that would end a plain C string.
        return {static_cast<const char*>(mChunks.getData()), mChunks.getDataSize()};
    }

private:
    using tNodes = std::vector<const cNode*>;

    void writeChunk(uint32_t tag, const auto& writePayload)
    {
        mChunks.writeChunkBegin(tag);
        writePayload();
        mChunks.writeChunkEnd();
    }

    // Keeps the level's order, on which the order of the runs depends.
    tNodes collect(std::initializer_list<eNodeType::Enum> types) const
    {
        tNodes nodes;
        for (const shared_ptr<cNode>& node : mLevel.mNodes)
            if (std::ranges::count(types, node->getType()))
                nodes.push_back(node.get());
        return nodes;
    }

    /// A run for each template, in the order in which they first occur.
    void writeRuns(tNodes nodes, void (cWriter::*writeOne)(const cNode&))
    {
        // `nodes` is a copy, so sorting it leaves the level's own list alone.
        for (auto run = nodes.begin(); run != nodes.end();)
        {
            const uint32_t id = (*run)->getTemplateID();
            // Brings all nodes of this template to the front and keeps the order within both
            // parts. The templates A B A C B become A A, then B B, then C. The first node always
            // matches its own id, so no run is empty and the loop ends.
            const auto end =
                std::stable_partition(run, nodes.end(), [&](const cNode* node) { return node->getTemplateID() == id; });
            const cNodeTemplate* nodeTemplate = cNodeTemplate::get(id);
            mChunks.writeInt32(int32_t(end - run));
            // The name is empty when there is no template, which is how the reader knows a group
            // without a prefab.
            mChunks.writeString(nodeTemplate ? nodeTemplate->mName.c_str() : "");
            for (; run != end; ++run)
                (this->*writeOne)(**run);
        }
        // The count that ends the runs for the reader.
        mChunks.writeInt32(0);
    }

    void writeNodes()
    {
        // Saved so that ids given out after loading don't repeat those in the file.
        mChunks.writeUInt32(mLevel.mNextUID);
        writeRuns(collect({eNodeType::Mesh, eNodeType::Actor}), &cWriter::writeNode);
    }

    void writeNode(const cNode& node)
    {
        // The map's size before the insertion is the node's number, starting at 0. It follows the
        // order of writing and not that of the level: nodes with the templates A, B, A are
        // numbered 0, 2 and 1.
        mRecords.emplace(&node, uint32_t(mRecords.size()));
        mChunks.writeUInt32(node.getUID());
        writeVector(node.getPosition());
        writeVector(packOrientation(node.getOrientation()));
        mChunks.writeFloat(node.getScale());

        const auto* actorNode = dynamic_cast<const cNode_Actor*>(&node);
        tNodeProperties properties = actorNode ? actorNode->getProperties() : tNodeProperties();
        // This trims a copy, not the node's own properties, and comes before the count is written.
        // Without an actor there is nobody to ask, and all properties are kept.
        if (const cActor* actor = actorNode ? actorNode->getActor() : nullptr) // it knows which ones are out of date
            std::erase_if(properties, [&](const auto& property) { return !actor->getProperty(property.name.c_str()); });

        mChunks.writeUInt32(uint32_t(properties.size()));
        for (const auto& [name, value] : properties)
        {
            mChunks.writeString(name.c_str());
            mChunks.writeString(value.c_str());
        }
    }

    void writeGroups() { writeRuns(collect({eNodeType::Group}), &cWriter::writeGroup); }

    void writeGroup(const cNode& group)
    {
        // Gathered first, because the count goes ahead of the numbers. Members that were not
        // written as nodes have no number and are left out.
        std::vector<uint32_t> members;
        for (const weak_ptr<cNode>& member : static_cast<const cNode_Group&>(group).getMembers())
            if (mRecords.contains(member.get()))
                members.push_back(mRecords.at(member.get()));

        mChunks.writeUInt32(uint32_t(members.size()));
        for (const uint32_t member : members)
            mChunks.writeUInt32(member);
    }

    void writeLinks()
    {
        std::vector<const cNode_ScriptLink*> links;
        for (const cNode* node : collect({eNodeType::ScriptLink}))
        {
            const auto* link = static_cast<const cNode_ScriptLink*>(node);
            // Both ends need a number: `at` below would throw for one without, and the count has
            // to match the links that follow.
            if (mRecords.contains(link->getSource()) && mRecords.contains(link->getTarget()))
                links.push_back(link);
        }

        mChunks.writeUInt32(uint32_t(links.size()));
        for (const cNode_ScriptLink* link : links)
        {
            // The same fields in the same order as in `readLink`; a change here needs its match
            // there, and a new version so that older files can still be read.
            mChunks.writeUInt32(mRecords.at(link->getSource()));
            mChunks.writeUInt32(mRecords.at(link->getTarget()));
            mChunks.writeUInt32(link->getUID());
            mChunks.writeString(link->mEvent.c_str());
            mChunks.writeString(link->mAction.c_str());
            mChunks.writeString(link->mParam.c_str());
            mChunks.writeFloat(link->mDelay);
            mChunks.writeInt32(link->mOneShot);
        }
    }

    // Copies the vector's bytes as they lie in memory, which `readVector` takes back as three
    // floats.
    void writeVector(const vec3& v) { mChunks.writeRaw(&v, sizeof v); }

    const cLevel& mLevel;
    cChunkWriter mChunks;
    std::unordered_map<const cNode*, uint32_t> mRecords; // the numbers of those written
};

std::string cLevel::saveToFile(const char* path, bool flag)
{
    // This changes the level itself and not just the file: its empty groups are gone after saving.
    removeEmptyGroups();
    return cWriter(*this).write(path, flag);
}
