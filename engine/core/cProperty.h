#pragma once

#include "engine/core/cObject.h"
#include "engine/core/vecmath.h"

#include <bit>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

namespace Zelk
{

class cActorRef;
struct sActorLink;
namespace eActorEventParamType
{
enum Enum : int;
}

namespace ePropertyType
{
enum Enum
{
    None = 0, // events, actions and links
    String = 1,
    Int = 2,
    Bool = 3,
    Float = 4,
    Float2 = 5,
    Float3 = 6,
    Float4 = 7,
};
}

/// What an editor should know about a property.
class cAttributes
{
public:
    enum eFlags
    {
        ReadOnly = 1,
        EditorFlag2 = 2, // for the level editor alone
        EditorFlag4 = 4, // for the level editor alone
        ActorEvent = 8,
        ActorAction = 16,
        ActorLink = 32,
    };

    cAttributes& addFlags(uint32_t flags) { return mFlags |= flags, *this; }
    cAttributes& setGroup(const char* group) { return mGroup = group, *this; }
    cAttributes& setRange(float min, float max) { return mMin = min, mMax = max, *this; }
    cAttributes& editorEnum(std::initializer_list<std::pair<const char*, int>> choices); // label and value
    cAttributes& editorTemplateSelector(const char* category);

    uint32_t mFlags = 0; // eFlags, and others that only the registering class knows
    const char* mGroup = "";
    std::vector<std::pair<const char*, int>> mEnum;
    float mMin = -100.0f;
    float mMax = 100.0f;
    const char* mTemplateSelector = nullptr; // category of the node templates to choose from
};

/// One named thing of a reflected class that levels, templates and animations reach without knowing the class.
class cProperty
{
public:
    cProperty(const char* name, ePropertyType::Enum type, uint32_t flags) : mName(name), mType(type)
    {
        mAttributes.mFlags = flags;
    }
    virtual ~cProperty() = default;

    /// The value as text, and back. Events, actions and links have none.
    virtual std::string toString(cObject* object) const { return {}; }
    virtual void fromString(cObject* object, const char* text) const {}

    /// Copies the value from another object of the class.
    virtual void set(cObject* object, cObject* source) const {}

    const std::string mName;
    const ePropertyType::Enum mType;
    cAttributes mAttributes;
};

// The text forms that level files and templates store: "7", "true", "1.500000", "1.000000 2.000000 3.000000".
// Whole numbers may also be read as "0x1f". What can't be read is 0.
std::string PropertyToString(int value);
std::string PropertyToString(bool value);
std::string PropertyToString(float value);
std::string PropertyToString(const std::string& value);
std::string PropertyToString(const float2& value);
std::string PropertyToString(const float3& value);
std::string PropertyToString(const float4& value);
void PropertyFromString(const char* text, int& value);
void PropertyFromString(const char* text, bool& value);
void PropertyFromString(const char* text, float& value);
void PropertyFromString(const char* text, std::string& value);
void PropertyFromString(const char* text, float2& value);
void PropertyFromString(const char* text, float3& value);
void PropertyFromString(const char* text, float4& value);

/// Vectors, angles, rotations and colours are stored as the floats they consist of.
template <class T>
using tPropertyFloats = std::conditional_t<sizeof(T) == sizeof(float2), float2,
                                           std::conditional_t<sizeof(T) == sizeof(float3), float3, float4>>;

template <class T>
std::string PropertyToString(const T& value)
{
    return PropertyToString(std::bit_cast<tPropertyFloats<T>>(value));
}

template <class T>
void PropertyFromString(const char* text, T& value)
{
    tPropertyFloats<T> floats;
    PropertyFromString(text, floats);
    value = std::bit_cast<T>(floats);
}

template <class T>
constexpr ePropertyType::Enum getPropertyType()
{
    if constexpr (std::is_same_v<T, std::string>)
        return ePropertyType::String;
    else if constexpr (std::is_same_v<T, int>)
        return ePropertyType::Int;
    else if constexpr (std::is_same_v<T, bool>)
        return ePropertyType::Bool;
    else if constexpr (std::is_same_v<T, float>)
        return ePropertyType::Float;
    else if constexpr (std::is_same_v<tPropertyFloats<T>, float2>)
        return ePropertyType::Float2;
    else if constexpr (std::is_same_v<tPropertyFloats<T>, float3>)
        return ePropertyType::Float3;
    else
        return ePropertyType::Float4;
}

/// What a field or a getter gives, as a property's value: any text is a string, any whole number or enum an int.
template <class T>
auto toPropertyValue(const T& value)
{
    if constexpr (std::is_convertible_v<T, std::string>)
        return std::string(value);
    else if constexpr (std::is_enum_v<T> || (std::is_integral_v<T> && !std::is_same_v<T, bool>))
        return int(value);
    else
        return value;
}

template <class Accessor>
struct sAccessor;
template <class C, class Member>
struct sAccessor<Member C::*>
{
    using tClass = C;
    using tValue = decltype(toPropertyValue(std::invoke(std::declval<Member C::*>(), std::declval<C&>())));
};
template <class Accessor>
using tPropertyValue = typename sAccessor<Accessor>::tValue;

/// A property with a value. It goes through the getter and setter of the class, virtual ones included, or straight to a
/// field. Some classes are registered under a parent they do not derive from: its properties read as 0 there and leave
/// the object alone.
template <class T>
class cProperty_typed : public cProperty
{
public:
    template <class C, class Member>
    cProperty_typed(const char* name, Member C::*accessor) : cProperty(name, getPropertyType<T>(), 0)
    {
        bindGetter(accessor);
        if constexpr (std::is_member_function_pointer_v<Member C::*>)
            mAttributes.addFlags(cAttributes::ReadOnly);
        else
            mSetter = [accessor](cObject* object, const T& value) {
                if (C* target = dynamic_cast<C*>(object))
                    target->*accessor = static_cast<Member>(value);
            };
    }

    template <class Getter, class C, class Argument>
    cProperty_typed(const char* name, Getter getter, void (C::*setter)(Argument))
        : cProperty(name, getPropertyType<T>(), 0)
    {
        bindGetter(getter);
        mSetter = [setter](cObject* object, const T& value) {
            C* target = dynamic_cast<C*>(object);
            if (!target)
                return;
            if constexpr (std::is_same_v<Argument, const char*>)
                (target->*setter)(value.c_str());
            else
                (target->*setter)(static_cast<Argument>(value));
        };
    }

    T get(cObject* object) const { return mGetter(object); }
    void set(cObject* object, const T& value) const
    {
        if (mSetter)
            mSetter(object, value);
    }

    std::string toString(cObject* object) const override { return PropertyToString(get(object)); }
    void fromString(cObject* object, const char* text) const override
    {
        T value;
        PropertyFromString(text, value);
        set(object, value);
    }
    void set(cObject* object, cObject* source) const override { set(object, get(source)); }

private:
    template <class C, class Member>
    void bindGetter(Member C::*accessor)
    {
        mGetter = [accessor](cObject* object) -> T {
            C* target = dynamic_cast<C*>(object);
            return target ? toPropertyValue(std::invoke(accessor, *target)) : T();
        };
    }

    std::function<T(cObject*)> mGetter;
    std::function<void(cObject*, const T&)> mSetter; // empty: read-only
};

/// A `cActorEvent` of an actor class, to which level scripts add links.
class cPropertyActorEvent : public cProperty
{
public:
    template <class C, class Event>
    cPropertyActorEvent(const char* name, Event C::*event)
        : cProperty(name, ePropertyType::None, cAttributes::ActorEvent | cAttributes::EditorFlag2),
          mAdd([event](cObject* object, const sActorLink& link) {
              if (C* target = dynamic_cast<C*>(object))
                  (target->*event).add(link);
          })
    {}

    using cProperty::set;
    void set(cObject* object, const sActorLink& link) const { mAdd(object, link); }

private:
    std::function<void(cObject*, const sActorLink&)> mAdd;
};

/// A member function of an actor class that linked events call. It may do without the parameter.
class cPropertyActorAction : public cProperty
{
public:
    template <class C, class... Parameter>
    cPropertyActorAction(const char* name, void (C::*action)(Parameter...))
        : cProperty(name, ePropertyType::None, cAttributes::ActorAction | cAttributes::EditorFlag2),
          mCall([action](cObject* object, eActorEventParamType::Enum type, const void* parameter) {
              C* target = dynamic_cast<C*>(object);
              if (!target)
                  return;
              if constexpr (sizeof...(Parameter) == 0)
                  (target->*action)();
              else
                  (target->*action)(type, parameter);
          })
    {}

    void call(cObject* object, eActorEventParamType::Enum type, const void* parameter) const
    {
        mCall(object, type, parameter);
    }

private:
    std::function<void(cObject*, eActorEventParamType::Enum, const void*)> mCall;
};

/// A member function of an actor class that takes a reference to another actor from the level script.
class cPropertyActorLink : public cProperty
{
public:
    template <class C, class Reference>
    cPropertyActorLink(const char* name, void (C::*setter)(Reference))
        : cProperty(name, ePropertyType::None, cAttributes::ActorLink | cAttributes::EditorFlag2),
          mSet([setter](cObject* object, const cActorRef& actor) {
              if (C* target = dynamic_cast<C*>(object))
                  (target->*setter)(actor);
          })
    {}

    using cProperty::set;
    void set(cObject* object, const cActorRef& actor) const { mSet(object, actor); }

private:
    std::function<void(cObject*, const cActorRef&)> mSet;
};

} // namespace Zelk
