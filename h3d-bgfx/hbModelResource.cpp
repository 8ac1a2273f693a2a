/*
 * Turns the text of a model resource into a tree of nodes and answers the host's queries about the
 * meshes in it. The load method splits the text into Model and Materials sections; ModelParser
 * builds the tree by recursive descent, while parseMaterials hands embedded materials to the
 * resource manager. Both read from one tokenizer, so whatever one leaves unread the other meets
 * next. Queries address a mesh by its position in a depth-first walk, repeated for each call, so
 * an index holds only while the tree stays the same.
 */
#include "h3d-bgfx/hbModel.h"
#include "h3d-bgfx/hbModules.h"
#include "h3d-bgfx/hbShader.h"
#include "h3d-bgfx/hbTokenizer.h"

#include <variant>

namespace h3dBgfx
{

namespace
{

constexpr int MAX_DEPTH = 200; // of nodes within nodes; each takes room on the stack

// The manager gives out a handle, which is resolved at once to the typed object. T has to be the
// class registered for the type number.
template <class T>
T* addResource(int type, const std::string& name)
{
    ResourceManager& manager = *Modules::_resourceManager;
    return manager.resolveHandle<T>(manager.addResource(type, name, 0, false), type);
}

// Appends a parent before its children, and siblings in stored order; this order defines the mesh
// index the host uses. Joints are not collected but are still descended into, since meshes may
// hang below them.
void collectMeshes(ModelNodeBaseTpl& node, std::vector<MeshNodeTpl*>& meshes)
{
    if (node.type == SceneNodeTypes::Mesh)
        meshes.push_back(static_cast<MeshNodeTpl*>(&node));
    for (const auto& child : node.children)
        collectMeshes(*child, meshes);
}

} // namespace

/// Reads the nodes of a model text. A node's statements fill variables by name; what it lacks is decided afterwards.
class ModelParser
{
public:
    ModelParser(Tokenizer& tokens, const std::string& name) : _tokens(tokens), _name(name) {}

    /// Null without a geometry.
    std::unique_ptr<ModelNodeTpl> parseModel()
    {
        auto model = std::make_unique<ModelNodeTpl>(_tokens.getToken());
        std::string geometry;
        // The table points at a local and into the new node. The parser writes through these
        // pointers before parseBody returns, so none outlives its target.
        parseBody(*model, "model in",
                  {{"geometry", &geometry},
                   {"softwareSkinning", &model->softwareSkinning},
                   {"lodDist1", &model->lodDists[0]},
                   {"lodDist2", &model->lodDists[1]},
                   {"lodDist3", &model->lodDists[2]},
                   {"lodDist4", &model->lodDists[3]}});
        // After giving up on the nesting, the tree is incomplete, so it is dropped even when a
        // geometry was named.
        if (geometry.empty() || _tooDeep)
            return nullptr;
        model->geometry = addResource<GeometryResource>(ResourceTypes::Geometry, geometry);
        return model;
    }

private:
    using Variable = std::variant<std::string*, bool*, int*, uint32_t*, float*>;
    // The pointer type held by the variant selects the read overload, so an attribute needs no
    // separate type tag.
    struct Attribute
    {
        const char* key;
        Variable variable;
    };

    /// Null without a material.
    std::unique_ptr<ModelNodeBaseTpl> parseMesh()
    {
        auto mesh = std::make_unique<MeshNodeTpl>(_tokens.getToken());
        std::string material;
        int primitiveType = 0;
        parseBody(*mesh, "mesh in",
                  {{"material", &material},
                   {"primType", &primitiveType},
                   {"batchStart", &mesh->batchStart},
                   {"batchCount", &mesh->batchCount},
                   {"vertRStart", &mesh->vertRStart},
                   {"vertREnd", &mesh->vertREnd},
                   {"lodLevel", &mesh->lodLevel}});
        if (material.empty())
            return nullptr;
        // A leading '#' marks a material embedded in this model. With the model "a.model", "#skin"
        // becomes "a.model#skin", the same name parseMaterials builds. The first character exists
        // because an empty name was turned away above.
        const bool isOwn = material[0] == '#';
        mesh->material = addResource<MaterialResource>(ResourceTypes::Material, isOwn ? _name + material : material);
        // State 0 is bgfx's default, a triangle list; every other number in the text selects
        // lines.
        mesh->primitiveState = primitiveType == 0 ? 0 : BGFX_STATE_PT_LINES;
        return mesh;
    }

    /// Null without any attribute.
    std::unique_ptr<ModelNodeBaseTpl> parseJoint()
    {
        auto joint = std::make_unique<JointNodeTpl>(_tokens.getToken());
        // Child nodes do not count as attributes, so a joint that holds nothing but meshes is
        // dropped together with them.
        const bool hasAttributes = parseBody(*joint, "joint", {{"jointIndex", &joint->jointIndex}});
        return hasAttributes ? std::move(joint) : nullptr;
    }

    /// Attributes and child nodes up to the closing brace. Tells whether there was an attribute.
    bool parseBody(ModelNodeBaseTpl& node, const char* description, std::vector<Attribute> attributes)
    {
        // The transform is common to all node types. It is appended to the caller's own list,
        // which is why the vector is taken by value.
        attributes.insert(attributes.end(), {{"tx", &node.translation.x},
                                             {"ty", &node.translation.y},
                                             {"tz", &node.translation.z},
                                             {"rx", &node.rotation.x},
                                             {"ry", &node.rotation.y},
                                             {"rz", &node.rotation.z},
                                             {"sx", &node.scale.x},
                                             {"sy", &node.scale.y},
                                             {"sz", &node.scale.z}});
        bool hasAttributes = false;
        // The model itself counts as depth 1, so 200 levels pass and entering the 201st gives up.
        if (++_depth > MAX_DEPTH)
            giveUp();
        _tokens.checkToken("{");
        // The flag is tested first, so that after giving up every enclosing body ends quietly
        // instead of reporting a missing brace.
        while (!_tooDeep && !_tokens.checkToken("}"))
        {
            if (_tokens.checkToken("Mesh"))
            {
                addChild(node, parseMesh());
            }
            else if (_tokens.checkToken("Joint"))
            {
                addChild(node, parseJoint());
            }
            else if (parseAttribute(attributes))
            {
                hasAttributes = true;
            }
            else
            {
                if (_tokens.atEnd())
                    Modules::_engineLog->writeError("Model parsing expected '}'");
                Modules::_engineLog->writeError("Invalid token %s while parsing %s %s", _tokens.current(), description,
                                                _name.c_str());
                // Only this body ends here. The enclosing one carries on with the token that
                // stopped it, and what was read so far is kept.
                break;
            }
        }
        _depth--;
        return hasAttributes;
    }

    // Consuming the rest of the text also ends the loop in ModelResource::load, which would
    // otherwise try to read the remaining tokens as new sections.
    void giveUp()
    {
        Modules::_engineLog->writeError("Nodes are nested too deeply in %s", _name.c_str());
        _tooDeep = true;
        while (!_tokens.atEnd())
            _tokens.getNextToken();
    }

    static void addChild(ModelNodeBaseTpl& node, std::unique_ptr<ModelNodeBaseTpl> child)
    {
        // A child rejected by its parser is null; everything parsed below it has gone with it.
        if (child)
            node.children.push_back(std::move(child));
    }

    bool parseAttribute(const std::vector<Attribute>& attributes)
    {
        for (const Attribute& attribute : attributes)
        {
            if (_tokens.checkToken(attribute.key) && _tokens.checkToken("="))
            {
                // The pointer's static type is known inside the lambda, so overload resolution
                // picks the matching conversion.
                std::visit([this](auto* variable) { read(*variable); }, attribute.variable);
                return true;
            }
        }
        return false;
    }

    void read(std::string& text) { text = _tokens.getToken(); }
    void read(bool& value) { value = _tokens.getBool(); }
    void read(int& number) { number = _tokens.getInt(); }
    // Negative numbers wrap: -1 is stored as 4294967295, and getParamI's cast turns it back into
    // -1.
    void read(uint32_t& number) { number = uint32_t(_tokens.getInt()); }
    void read(float& number) { number = _tokens.getFloat(); }

    Tokenizer& _tokens;
    const std::string& _name; // of the model resource
    int _depth = 0;
    bool _tooDeep = false;
};

std::unique_ptr<Resource> ModelResource::clone()
{
    auto copy = std::make_unique<ModelResource>(getName(), getFlags());
    // The copy never goes through load, so the loaded state is carried over by hand.
    copy->setFlag(ResourceFlags::Loaded, isLoaded());
    copy->_root = _root ? std::make_unique<ModelNodeTpl>(*_root) : nullptr;
    return copy;
}

bool ModelResource::load(const char* data, int size)
{
    if (!Resource::load(data, size))
        return false;
    // The data comes with a length, while the tokenizer takes a C string; the copy supplies the
    // terminating zero and must outlive the tokenizer.
    const std::string text(data, size_t(size));
    Tokenizer tokens(text.c_str());
    while (!tokens.atEnd())
    {
        if (tokens.checkToken("Model"))
        {
            // A model without geometry leaves the previous root in place. Of several valid Model
            // sections the last one wins.
            if (auto root = ModelParser(tokens, getName()).parseModel())
                _root = std::move(root);
        }
        else if (tokens.checkToken("Materials"))
        {
            parseMaterials(tokens);
        }
        else
        {
            Modules::_engineLog->writeError("Invalid token %s while parsing %s", tokens.current(), getName().c_str());
            // Reading stops at the first unknown token, but the load still counts as successful
            // with what was parsed before it.
            break;
        }
    }
    return true;
}

void ModelResource::parseMaterials(Tokenizer& tokens)
{
    tokens.checkToken("{");
    while (tokens.checkToken("Material"))
    {
        const std::string name = getName() + "#" + tokens.getToken();
        auto* material = addResource<MaterialResource>(ResourceTypes::Material, name);
        tokens.checkToken("{");
        // A material that is already loaded keeps its content, and its block in this text is
        // skipped instead.
        if (!material->isLoaded())
        {
            material->load(tokens);
            continue;
        }
        // The opening brace is already consumed, hence depth 1. For "a { b } }" the depth goes 1,
        // 2, 2, 1, 0; the loop's step then moves past the last brace before the condition ends it.
        // The end of the text stops an unbalanced block.
        for (int depth = 1; depth > 0 && !tokens.atEnd(); tokens.getNextToken())
            depth += tokens.checkToken("{", true) ? 1 : tokens.checkToken("}", true) ? -1 : 0;
    }
    tokens.checkToken("}");
}

int ModelResource::getElemCount(int elem)
{
    switch (elem)
    {
    case H3DModelRes::ModelElem: return 1;
    case H3DModelRes::MeshElem: return int(getMeshes().size());
    default: return Resource::getElemCount(elem);
    }
}

// Shared by the getter and the setter, so both accept the same parameters. The method is const,
// yet the result is writable, because constness does not reach through the pointer to the root.
uint32_t* ModelResource::findMeshNumber(int param, int index) const
{
    const std::vector<MeshNodeTpl*> meshes = getMeshes();
    // The cast turns a negative index into a huge one, so a single comparison covers both ends.
    if (size_t(index) >= meshes.size())
        return nullptr;
    switch (param)
    {
    case H3DModelRes::BatchStartI: return &meshes[index]->batchStart;
    case H3DModelRes::BatchCountI: return &meshes[index]->batchCount;
    case H3DModelRes::VertRStartI: return &meshes[index]->vertRStart;
    case H3DModelRes::VertREndI: return &meshes[index]->vertREnd;
    default: return nullptr;
    }
}

int ModelResource::getParamI(int param, int index)
{
    if (param == H3DModelRes::GeoResI)
        return _root ? _root->geometry.getHandle() : 0;
    // With an index out of range this falls through: findMeshNumber yields null as well, and the
    // base class answers.
    if (param == H3DModelRes::MatResI && size_t(index) < getMeshes().size())
        return getMeshes()[index]->material.getHandle();
    const uint32_t* number = findMeshNumber(param, index);
    return number ? int(*number) : Resource::getParamI(param, index);
}

void ModelResource::setParamI(int param, int index, int value)
{
    if (param == H3DModelRes::GeoResI)
    {
        // Resolving with the Geometry type guards against a handle of another kind being stored. A
        // model without a root has nowhere to keep it and raises the same error.
        auto* geometry = Modules::_resourceManager->resolveHandle<GeometryResource>(value, ResourceTypes::Geometry);
        if (geometry && _root)
            _root->geometry = geometry;
        else
            Modules::setError("Invalid handle in h3dSetReseParamI for H3DModelRes::GeoResI");
    }
    else if (uint32_t* number = findMeshNumber(param, index))
    {
        *number = uint32_t(value);
    }
    else
    {
        Resource::setParamI(param, index, value);
    }
}

void ModelResource::preloadShaderCombination(uint64_t flagsToAdd, uint64_t flagsToRemove) const
{
    // Removal wins over addition: own flags 0011, add 0100 and remove 0001 give 0110. Meshes
    // without a material or shader are passed over.
    for (const MeshNodeTpl* mesh : getMeshes())
        if (ShaderResource* shader = mesh->material ? mesh->material->getShader() : nullptr)
            shader->preLoadCombination((mesh->material->getShaderFlags() | flagsToAdd) & ~flagsToRemove);
}

// The pointers lead into the tree and become invalid when load replaces the root.
std::vector<MeshNodeTpl*> ModelResource::getMeshes() const
{
    std::vector<MeshNodeTpl*> meshes;
    if (_root)
        collectMeshes(*_root, meshes);
    return meshes;
}

} // namespace h3dBgfx
