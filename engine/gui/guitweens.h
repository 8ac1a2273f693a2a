#pragma once

#include "engine/core/cProperty.h"
#include "engine/gui/cGuiAction.h"
#include "engine/gui/cWidget.h"

/// Actions that change a property of the widget over their duration:
///
///     widget->runAction(new cGuiLinearTo(0.2f, cWidget::getPropertyOpacity(), 0.0f));

namespace Zelk
{

namespace eGuiEaseFunction
{
enum Enum
{
    Linear = 0,
    EaseIn = 1,  // starts slowly; the rate says how much
    EaseOut = 2, // ends slowly
    EaseInOut = 3,
};
}

/// Bends a fraction of time. 0 stays 0 and 1 stays 1.
float easeFunction(eGuiEaseFunction::Enum mode, float t, float rate);

/// What the tweens have in common: the property and how its way is eased. Derive from it to move one in another way.
template <class T>
class cGuiTween : public cGuiFiniteTimeAction
{
protected:
    using tValue = std::type_identity_t<T>; // the property alone decides the type
    using tProperty = cProperty_typed<T>;

    cGuiTween(float duration, tProperty* property, eGuiEaseFunction::Enum ease, float rate)
        : cGuiFiniteTimeAction(duration), mProperty(property), mEase(ease), mRate(rate)
    {}

    T getValue() const { return mProperty->get(mTarget.get()); }
    void setValue(const T& value) const { mProperty->set(mTarget.get(), value); }
    float getEased(float t) const { return easeFunction(mEase, t, mRate); }

private:
    tProperty* mProperty;
    eGuiEaseFunction::Enum mEase;
    float mRate;
};

/// Between two values.
template <class T>
class cGuiLinearFromTo : public cGuiTween<T>
{
public:
    cGuiLinearFromTo(float duration, cProperty_typed<T>* property, const std::type_identity_t<T>& from,
                     const std::type_identity_t<T>& to, eGuiEaseFunction::Enum ease = eGuiEaseFunction::Linear,
                     float rate = 1.0f)
        : cGuiTween<T>(duration, property, ease, rate), mFrom(from), mTo(to)
    {}

    void update(float t) override { this->setValue(mFrom + (mTo - mFrom) * this->getEased(t)); }

protected:
    T mFrom;
    T mTo;
};

/// From the value that the property has when the tween starts.
template <class T>
class cGuiLinearTo : public cGuiLinearFromTo<T>
{
public:
    cGuiLinearTo(float duration, cProperty_typed<T>* property, const std::type_identity_t<T>& to,
                 eGuiEaseFunction::Enum ease = eGuiEaseFunction::Linear, float rate = 1.0f)
        : cGuiLinearFromTo<T>(duration, property, T(), to, ease, rate)
    {}

    void start() override
    {
        cGuiLinearFromTo<T>::start();
        this->mFrom = this->getValue();
    }
};

/// Adds to whatever the value is, so it goes together with other changes of the same property.
template <class T>
class cGuiLinearBy : public cGuiTween<T>
{
public:
    cGuiLinearBy(float duration, cProperty_typed<T>* property, const std::type_identity_t<T>& by,
                 eGuiEaseFunction::Enum ease = eGuiEaseFunction::Linear, float rate = 1.0f)
        : cGuiTween<T>(duration, property, ease, rate), mBy(by)
    {}

    void start() override
    {
        cGuiTween<T>::start();
        mAdded = 0.0f;
    }

    void update(float t) override
    {
        const float eased = this->getEased(t);
        this->setValue(this->getValue() + mBy * (eased - mAdded));
        mAdded = eased;
    }

private:
    T mBy;
    float mAdded = 0.0f; // fraction of the whole
};

/// Sets a value when its turn comes.
template <class T>
class cGuiSet : public cGuiTween<T>
{
public:
    cGuiSet(cProperty_typed<T>* property, const std::type_identity_t<T>& value, float duration = 0.0f)
        : cGuiTween<T>(duration, property, eGuiEaseFunction::Linear, 1.0f), mValue(value)
    {}

    void update(float t) override { this->setValue(mValue); }

private:
    T mValue;
};

/// Runs another action on eased time.
class cGuiEase : public cGuiFiniteTimeAction
{
public:
    cGuiEase(cGuiFiniteTimeAction* action, eGuiEaseFunction::Enum ease, float rate)
        : cGuiFiniteTimeAction(action->getDuration()), mAction(action), mEase(ease), mRate(rate)
    {}

    void start() override;
    void update(float t) override { mAction->update(easeFunction(mEase, t, mRate)); }

private:
    shared_ptr<cGuiFiniteTimeAction> mAction;
    eGuiEaseFunction::Enum mEase;
    float mRate;
};

class cGuiEaseInOut : public cGuiEase
{
public:
    cGuiEaseInOut(cGuiFiniteTimeAction* action, float rate) : cGuiEase(action, eGuiEaseFunction::EaseInOut, rate) {}
};

} // namespace Zelk
