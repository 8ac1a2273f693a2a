/*
 * Checks how resource files are searched for, loaded within a time limit and read again, and how
 * XML models become the renderer's text. The first tests write small material files whose one
 * number tells which file was read: writeMaterial stores it, and getValue asks the loaded material
 * for it. The modelText and XmlModel tests turn strings into strings and need no renderer.
 */
#include "engine/render/modelText.h"
#include "tests/engine/render/RenderFixture.h"

class cRenderRootTest : public RenderFixture
{
protected:
    /// A material file that can be told from others by its value.
    static void writeMaterial(const std::string& name, int value)
    {
        writeFile(name, "float4 origin = [" + std::to_string(value) + ", 0, 0, 0]");
    }
    static int getValue(const cRenderResMaterial& material)
    {
        // A material without this uniform gives 0, so the files are numbered from 1.
        float a = 0, b = 0, c = 0, d = 0;
        material.getUniform("origin", &a, &b, &c, &d);
        return int(a);
    }
};

TEST_F(cRenderRootTest, FilesAreFoundUnderTheirNameFirstThenInEachFolder)
{
    // From the last place that is tried to the first: each new file hides those before.
    const char* const places[] = {"root_test/b/leaf.material", "root_test/a/leaf.material",
                                  "root_test/b/twig/leaf.material", "root_test/a/twig/leaf.material",
                                  "twig/leaf.material"};
    // A file left by an earlier run would hide the places tried after it.
    for (const char* place : places)
        std::filesystem::remove(place);
    mRoot->addResourcePath(ResourceTypes::Material, "root_test/b/");
    mRoot->addResourcePath(ResourceTypes::Material, "root_test/a/");
    // Folders are tried in the order they were added, now a before b. The whole name comes first,
    // alone and then in each folder, and after that the bare file name in each folder.
    mRoot->addResourcePath(ResourceTypes::Material, "root_test/b/"); // moves to the end
    for (int i = 0; i < int(std::size(places)); i++)
    {
        writeMaterial(places[i], i + 1);
        // A new part name makes a new resource, so the file is searched for again instead of the
        // loaded one being found.
        cRenderResMaterial material("twig/leaf.material#" + std::to_string(i)); // a part of the same file
        material.loadFromFile();
        EXPECT_EQ(getValue(material), i + 1) << places[i];
    }
    std::filesystem::remove_all("twig");
}

TEST_F(cRenderRootTest, MissingFilesAreReportedOnce)
{
    const cRenderResMaterial material("no/such.material");
    // Making the material doesn't read its file yet; that happens in update.
    EXPECT_TRUE(mRoot->hasUnloadedResource());
    mRoot->update();
    EXPECT_EQ(takeLog(), "Missing File:no/such.material\n");
    mRoot->update();
    EXPECT_FALSE(material.isLoaded());
}

TEST_F(cRenderRootTest, LoadingStopsWhenTheFramesTimeIsOver)
{
    writeMaterial("root_test/some.material", 1);
    std::vector<cRenderResMaterial> waiting;
    // Five names for one file give five resources that wait separately.
    for (int i = 0; i < 5; i++)
        waiting.emplace_back("root_test/some.material#" + std::to_string(i));

    // The budget is over as soon as one resource is loaded, so 4 of 5 remain. Loading at least one
    // keeps a tiny budget from stopping progress for good.
    mRoot->mLoadBudget = 1e-9f;
    mRoot->update();
    EXPECT_EQ(mRoot->getUnloadedResourceCount(), 4) << "at least one is loaded";
    // The answer tells whether nothing is waiting any more; a negative budget sets no limit.
    EXPECT_FALSE(mRoot->loadResources(1e-9f));
    EXPECT_TRUE(mRoot->loadResources(-1.0f));
    EXPECT_EQ(getValue(waiting[4]), 1);
}

TEST_F(cRenderRootTest, ChangedFilesAreLoadedAgain)
{
    writeMaterial("root_test/hot.material", 1);
    mRoot->addResourcePath(ResourceTypes::Material, "root_test/");
    cRenderResMaterial material("hot.material");
    material.loadFromFile();
    writeMaterial("root_test/hot.material", 2);
    // The file already holds 2, but naming another file must not read it again.
    mRoot->reloadResource("root_test/other.material");
    EXPECT_EQ(getValue(material), 1);
    // The path includes the folder, while the material was named without it; the two must still be
    // matched.
    mRoot->reloadResource("root_test/hot.material");
    EXPECT_EQ(getValue(material), 2);
    // The handle stays the same, so those who hold the material see the new value.
    EXPECT_EQ(mRoot->findResource(ResourceTypes::Material, "hot.material").getHandle(), material.getHandle());
}

// --- model files ----------------------------------------------------------------------------------------------------

TEST(modelText, MacrosNameTheFilesOwnPlace)
{
    const std::string text = "$path_and_name$#a $path$/b $path$";
    // The name is cut at its first dot, so "barrel.v2.xml" becomes "barrel", and the folder comes
    // without its last slash.
    EXPECT_EQ(processPathMacro("models/props/barrel.v2.xml", text),
              "models/props/barrel#a models/props/b models/props");
    // Without a folder $path$ is empty, but the slash before the name stays.
    EXPECT_EQ(processPathMacro("barrel.xml", text), "/barrel#a /b ");
}

TEST(modelText, NodesKeepTheirOrderAndNumbersLoseTheirQuotes)
{
    // A value starting with a digit or a minus loses its quotes, while ".5" keeps them. The joint
    // without a name gets an empty one, since the text form has a name after each type.
    EXPECT_EQ(convertXmlModel(R"(<Model name="m" geometry="g"><Mesh name="a" x="-1" y="1.5" z=".5"/>)"
                              R"(<Joint><Mesh name="b"/></Joint></Model>)"),
              "\nModel \"m\" { geometry=\"g\" \nMesh \"a\" { x=-1 y=1.5 z=\".5\" }\n"
              "\nJoint \"\" { \nMesh \"b\" { }\n}\n}\n");
}

TEST(modelText, EveryEmbeddedMaterialIsFound)
{
    std::string xml = R"(<Model><Materials><Material name="a"><Sampler name="s" map="m.png" mipmaps="1" sRGB="yes"/>)"
                      R"(<Uniform name="u" a="1" b="2" c="3" d="4"/></Material><Material name="b" link="x"/>)"
                      R"(<Material name="c"><Shader source="y"/><ShaderFlag name="f"/></Material></Materials></Model>)";
    const std::vector<sEmbeddedMaterial> materials = processEmbeddedMaterials("car", xml);
    // The materials are cut out of the caller's string, leaving the model alone.
    EXPECT_EQ(xml, "<Model></Model>");
    ASSERT_EQ(materials.size(), 3u);
    EXPECT_EQ(materials[0].name, "car#a");
    // "1" becomes true, but "yes" does not and ends as false. The four values of a uniform become
    // one float4.
    EXPECT_EQ(materials[0].text, "Sampler s{ map=\"m.png\" mipmaps=true sRGB=false}\nfloat4 u=[1 2 3 4]\n");
    EXPECT_EQ(materials[1].text, "link=\"x\"\n");
    EXPECT_EQ(materials[2].text, "Shader=\"y\"\nShaderFlag f=true\n");
}

TEST(XmlModel, IsRefusedWhenNestedWithoutEnd)
{
    // 30,000 levels, all properly closed. Going one call deeper for each could use up the stack,
    // so such a model is refused with an empty text.
    std::string xml;
    for (const char* tag : {"<Joint>", "</Joint>"})
        for (int i = 0; i < 30'000; i++)
            xml += tag;
    EXPECT_EQ(convertXmlModel(xml), "");
}
